import { afterEach, beforeEach, vi } from 'vitest';
import { stubStorage } from '../core/store/storageForTests';

/** Starts each test of a file at this time, with an empty local storage. Returns a getter of the storage's content. */
export function startEachTestAt(time: string): () => Map<string, string> {
  let storage = new Map<string, string>();
  beforeEach(() => {
    vi.useFakeTimers({ now: Date.parse(time) });
    storage = stubStorage();
    const page = new EventTarget();
    for (const method of ['addEventListener', 'removeEventListener', 'dispatchEvent'] as const)
      vi.stubGlobal(method, page[method].bind(page));
  });
  afterEach(async () => {
    vi.useRealTimers();
    await vi.dynamicImportSettled(); // a module that the test began to load needs the stubs until it is loaded
    vi.unstubAllGlobals();
  });
  return () => storage;
}

/**
 * Sends the `storage` event that a browser sends to its other windows when a key has changed. In a test, each program
 * that was started and not closed acts as such a window.
 */
export function notifyOtherWindows(...keys: string[]) {
  for (const key of keys)
    dispatchEvent(Object.assign(new Event('storage'), { key, newValue: localStorage.getItem(key) }));
}

/** Loads the program's shared stores anew, as after a restart: they begin with what local storage holds. */
export async function startProgram() {
  vi.resetModules();
  const { soundingAlarm, useAlarms } = await import('../core/alarm/alarms');
  const { useBoat } = await import('../core/session/useBoat');
  const { undoLast } = await import('../core/kit/undo');
  const { useProblems } = await import('../core/store/problems');
  return {
    /** The id of the alarm that sounds now. */
    sounds: () => soundingAlarm(useAlarms.getState())?.id ?? null,
    /** Reports a position measured now. */
    boatAt: (lat: number, lng: number, accuracyM: number | null = null) =>
      useBoat.setState({ newest: { lat, lng, at: Date.now(), source: 'instruments', accuracyM } }),
    /** Reports a position measured now, and the speed over ground in knots. */
    boatGoes(speed: number, lat: number, lng: number) {
      const position = { lat, lng, at: Date.now(), source: 'instruments', accuracyM: null } as const;
      useBoat.setState({ position, newest: position, speed });
    },
    demonstrate: (isSimulated: boolean) => useBoat.setState({ isSimulated }),
    undoLast,
    problems: () => useProblems.getState().problems.map(({ id }) => id),
  };
}
