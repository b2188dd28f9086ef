import { create } from 'zustand';
import type { OfficialLogSession } from './officialLog';
import { loadOfficialLogSessions } from './officialLogStore';

interface OfficialLog {
  /** The newest first; null until they are read. */
  sessions: readonly OfficialLogSession[] | null;
  hasFailed: boolean;
  /** After each change too. */
  load(): Promise<void>;
}

/** All davivus, for the views that show them. */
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
