import { afterEach, beforeEach, vi } from 'vitest';
import { stubStorage } from '../core/store/storageForTests';

/** Starts each test at that time with an empty store. Returns the store's content. */
export function eachBeginsAt(time: string): () => Map<string, string> {
  let kept = new Map<string, string>();
  beforeEach(() => {
    vi.useFakeTimers({ now: Date.parse(time) });
    kept = stubStorage();
    const page = new EventTarget();
    for (const method of ['addEventListener', 'removeEventListener', 'dispatchEvent'] as const)
      vi.stubGlobal(method, page[method].bind(page));
  });
  afterEach(async () => {
    vi.useRealTimers();
    await vi.dynamicImportSettled(); // what a test begins to load outlasts it
    vi.unstubAllGlobals();
  });
  return () => kept;
}

/** A program that was started before, and not closed, is another window. All hear of a change to these keys. */
export function otherWindowsHear(...keys: string[]) {
  for (const key of keys)
    dispatchEvent(Object.assign(new Event('storage'), { key, newValue: localStorage.getItem(key) }));
}

/** Starts the program's shared stores anew, on what the small store holds. */
export async function startProgram() {
  vi.resetModules();
  const { soundingAlarm, useAlarms } = await import('../core/alarm/alarms');
  const { useBoat } = await import('../core/session/useBoat');
  const { undoLast } = await import('../core/kit/undo');
  const { useProblems } = await import('../core/store/problems');
  return {
    sounds: () => soundingAlarm(useAlarms.getState())?.id ?? null,
    /** The boat tells a position that was measured now. */
    boatAt: (lat: number, lng: number, accuracyM: number | null = null) =>
      useBoat.setState({ newest: { lat, lng, at: Date.now(), source: 'instruments', accuracyM } }),
    /** It tells its speed over ground too. */
    boatGoes(speed: number, lat: number, lng: number) {
      const position = { lat, lng, at: Date.now(), source: 'instruments', accuracyM: null } as const;
      useBoat.setState({ position, newest: position, speed });
    },
    demonstrate: (isSimulated: boolean) => useBoat.setState({ isSimulated }),
    undoLast,
    problems: () => useProblems.getState().problems.map(({ id }) => id),
  };
}
