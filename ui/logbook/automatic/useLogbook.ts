import { create } from 'zustand';
import { type LogEntry, onLogbookChange, readLogbook } from './logbook';

interface Logbook {
  /** The oldest first; null until they are read. */
  entries: readonly LogEntry[] | null;
  hasFailed: boolean;
  load(): Promise<void>;
}

/** All entries, for the views that show them. */
export const useLogbook = create<Logbook>()((set, get) => {
  onLogbookChange((added) => {
    const { entries, load } = get();
    if (entries && added) set({ entries: [...entries, added] });
    else if (entries) void load();
  });
  return {
    entries: null,
    hasFailed: false,
    async load() {
      const entries = await readLogbook().catch((error) => {
        console.error('[logbook]', error);
        return null;
      });
      set({ entries, hasFailed: entries === null });
    },
  };
});
