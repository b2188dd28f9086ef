import { create } from 'zustand';
import { type LogEntry, onLogbookChange, readLogbookBackwards } from './logbook';

interface Logbook {
  /** The newest first; null until the first of them are read. */
  entries: readonly LogEntry[] | null;
  /** Older ones are still being read. */
  isReading: boolean;
  hasFailed: boolean;
  load(): Promise<void>;
  /** Shows none until the next change, while all of them are being written. */
  suspend(): void;
}

/** All entries, for the views that show them. */
export const useLogbook = create<Logbook>()((set, get) => {
  /** Only the newest read counts. */
  let reading = 0;
  onLogbookChange((added) => {
    const { entries, isReading, hasFailed, load } = get();
    if (entries && added) set({ entries: [added, ...entries] });
    else if (entries || isReading || hasFailed) void load();
  });
  return {
    entries: null,
    isReading: false,
    hasFailed: false,
    suspend() {
      reading++;
      set({ entries: null, isReading: true, hasFailed: false });
    },
    async load() {
      const own = ++reading;
      set({ isReading: true, hasFailed: false });
      let isFirst = true;
      try {
        for await (const portion of readLogbookBackwards()) {
          if (own !== reading) return;
          const known = isFirst ? [] : (get().entries ?? []);
          set({ entries: [...known, ...portion] });
          isFirst = false;
        }
        set({ isReading: false });
      } catch (error) {
        console.error('[logbook]', error);
        if (own === reading) set({ entries: null, isReading: false, hasFailed: true });
      }
    },
  };
});
