import { create } from 'zustand';
import type { OfficialLogSession } from './officialLog';
import { loadOfficialLogSessions } from './officialLogStore';

interface OfficialLog {
  /** Newest first; null until loaded. */
  sessions: readonly OfficialLogSession[] | null;
  hasFailed: boolean;
  /** Loads the voyages. Must be called again after each change. */
  load(): Promise<void>;
}

/** The voyages of the official logbook, for views. */
export const useOfficialLog = create<OfficialLog>()((set) => ({
  sessions: null,
  hasFailed: false,
  async load() {
    const sessions = await loadOfficialLogSessions().catch((error) => {
      console.error('[official-log]', error);
      return null;
    });
    set({ sessions, hasFailed: sessions === null });
  },
}));
