import { afterEach, beforeEach, vi } from 'vitest';
import { stubStorage } from '../core/store/storageForTests';

/** Each test begins at that time with an empty store. The answer gives what is kept in it. */
export function eachBeginsAt(time: string): () => Map<string, string> {
  let kept = new Map<string, string>();
  beforeEach(() => {
    vi.useFakeTimers({ now: Date.parse(time) });
    kept = stubStorage();
  });
  afterEach(async () => {
    vi.useRealTimers();
    await vi.dynamicImportSettled(); // what a test begins to load outlasts it
    vi.unstubAllGlobals();
  });
  return () => kept;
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
