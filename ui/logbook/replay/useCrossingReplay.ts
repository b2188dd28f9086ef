/*
 * Holds the state of a replay in a store and moves it along with an interval timer. Changes of
 * playback go through one function, which stores the change and then rebuilds the timer from the
 * stored state. The ticks advance the index until the last entry. Loading and closing a crossing
 * also switch the chart's overlay.
 */
import { create } from 'zustand';
import { setOverlay } from '../../core/session/overlays';
import { showWay } from '../../core/session/useFlyTo';
import { showTab } from '../../core/session/useSidebar';
import type { LogEntry } from '../automatic/logbook';

/** Speeds of the replay, in entries per second. */
export const REPLAY_SPEEDS = [1, 2, 4, 8, 16, 32] as const;
export const REPLAY_COLOR_MODES = ['wind', 'speed', 'pressure'] as const;
/**
 * A new mode also needs a colour scale in replayDrawing, whose record is keyed by this type.
 */
export type ReplayColorMode = (typeof REPLAY_COLOR_MODES)[number];

interface Switches {
  showPlanned: boolean;
  showWindArrows: boolean;
  showWeatherField: boolean;
  showXTECorridor: boolean;
  followBoat: boolean;
}

interface CrossingReplay extends Switches {
  /** The entries of the replayed crossing, oldest first; empty if none is replayed. */
  entries: readonly LogEntry[];
  currentIndex: number;
  playing: boolean;
  speed: number;
  colorMode: ReplayColorMode;
  /** Loads a crossing and pauses at its first entry. */
  start(entries: readonly LogEntry[]): void;
  /** Continues the replay; at the last entry it restarts. */
  play(): void;
  pause(): void;
  setSpeed(speed: number): void;
  seekTo(index: number): void;
  toggle(name: keyof Switches): void;
  close(): void;
}

/** Plays a logged crossing back on the chart. */
export const useCrossingReplay = create<CrossingReplay>()((set, get) => {
  let timer: ReturnType<typeof setInterval> | undefined;
  // The change is stored first because the new delay is read back from the state. Clearing the old
  // timer keeps two from running at once. At speed 4 a step comes every 250 ms.
  function changePlayback(change: Partial<Pick<CrossingReplay, 'playing' | 'speed'>>) {
    set(change);
    clearInterval(timer);
    const { playing, speed } = get();
    if (playing) timer = setInterval(step, 1000 / speed);
  }
  function step() {
    const { currentIndex, entries } = get();
    if (currentIndex >= entries.length - 1) changePlayback({ playing: false });
    else set({ currentIndex: currentIndex + 1 });
  }
  return {
    entries: [],
    currentIndex: 0,
    playing: false,
    speed: 1,
    colorMode: 'wind',
    showPlanned: true,
    showWindArrows: true,
    showWeatherField: false,
    showXTECorridor: false,
    followBoat: true,
    start(entries) {
      // Stops the timer before the entries are swapped, so that no tick of the old replay moves
      // the new one. Speed, colour mode and switches carry over.
      changePlayback({ playing: false });
      set({ entries, currentIndex: 0 });
      setOverlay('showCrossingReplay', true);
      showTab('logbook');
      showWay(entries);
    },
    play() {
      const { currentIndex, entries } = get();
      if (entries.length === 0) return;
      if (currentIndex >= entries.length - 1) set({ currentIndex: 0 });
      changePlayback({ playing: true });
    },
    pause: () => changePlayback({ playing: false }),
    setSpeed: (speed) => changePlayback({ speed }),
    // With 5 entries, 9 becomes 4 and -3 becomes 0. With none, the inner minimum is -1 and the
    // outer maximum lifts it to 0. The timer isn't touched, so a running replay goes on from the
    // new index.
    seekTo: (index) =>
      set(({ entries }) => ({ currentIndex: Math.max(0, Math.min(entries.length - 1, index)) })),
    toggle: (name) => set((state) => ({ [name]: !state[name] })),
    close() {
      changePlayback({ playing: false });
      set({ entries: [], currentIndex: 0 });
      setOverlay('showCrossingReplay', false);
    },
  };
});
