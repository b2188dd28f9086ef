import { createStore } from 'zustand';
import type { ContentLanguage } from '../../core/i18n/language';
import { errorMessage } from '../../core/i18n/textError';
import type { Message } from '../../core/i18n/texts';
import { oneAtATime } from '../../core/oneAtATime';
import type { OceanZone } from '../../geo/climate/oceanZones';
import { type OfflineZoneSummary, streamZoneIntel } from './zoneIntel';
import type { ZoneIntelData } from './zoneIntelPrompt';

export type ZoneIntelPhase = 'idle' | 'gathering' | 'checking' | 'analyzing' | 'done' | 'error';

export interface ZoneIntelState {
  phase: ZoneIntelPhase;
  data: ZoneIntelData | null;
  /** The language model's text so far. */
  llmText: string;
  /** The briefing without a language model, when none answers. */
  offline: OfflineZoneSummary | null;
  error: Message | null;
}

interface ZoneIntelStore extends ZoneIntelState {
  /** Starts a briefing and cancels the previous one. */
  analyze(zone: OceanZone, month: number, language: ContentLanguage): Promise<void>;
  clear(): void;
}

const NOTHING: ZoneIntelState = { phase: 'idle', data: null, llmText: '', offline: null, error: null };

/** Creates the store of a panel with the briefing on an ocean zone. */
export function createZoneIntel() {
  return createStore<ZoneIntelStore>()((set) => {
    /** Aborts the previous briefing. Returns the signal for the next one. */
    const cancelPrevious = oneAtATime();
    return {
      ...NOTHING,
      async analyze(zone, month, language) {
        const signal = cancelPrevious();
        set({ ...NOTHING, phase: 'gathering' });
        try {
          for await (const event of streamZoneIntel(zone, month, language, signal)) {
            if (signal.aborted) return;
            if (event.type === 'status') set({ phase: event.data });
            if (event.type === 'data') set({ data: event.data });
            if (event.type === 'text') set((s) => ({ llmText: s.llmText + event.data }));
            if (event.type === 'offline') set({ offline: event.data });
          }
          set({ phase: 'done' });
        } catch (error) {
          if (signal.aborted) return;
          set({ phase: 'error', error: errorMessage(error) });
        }
      },
      clear() {
        cancelPrevious();
        set(NOTHING);
      },
    };
  });
}
