import { create } from 'zustand';
import { type LogEntry, onLogbookChange, readLogbookBackwards } from './logbook';

interface Logbook {
  /** Newest first; null until the first chunk is read. */
  entries: readonly LogEntry[] | null;
  /** Whether older entries are still being read. */
  isReading: boolean;
  hasFailed: boolean;
  load(): Promise<void>;
  /** Hides the entries until the next change, while all of them are being deleted or restored. */
  suspend(): void;
}

/** The entries of the logbook, for views. */
export const useLogbook = create<Logbook>()((set, get) => {
  /** Counter of the calls that read the logbook. A call stops as soon as there is a newer one. */
  let latestRead = 0;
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
      latestRead++;
      set({ entries: null, isReading: true, hasFailed: false });
    },
    async load() {
      const thisRead = ++latestRead;
      set({ isReading: true, hasFailed: false });
      let isFirst = true;
      try {
        for await (const chunk of readLogbookBackwards()) {
          if (thisRead !== latestRead) return;
          const shownEntries = isFirst ? [] : (get().entries ?? []);
          set({ entries: [...shownEntries, ...chunk] });
          isFirst = false;
        }
        set({ isReading: false });
      } catch (error) {
        console.error('[logbook]', error);
        if (thisRead === latestRead) set({ entries: null, isReading: false, hasFailed: true });
      }
    },
  };
});
