import * as v from 'valibot';
import { create } from 'zustand';
import { HOUR_MS } from '../../common/utcTime';
import { cachedValue } from '../core/store/storedValue';
import { isOldWeather } from '../weather/at/weatherAt';
import type { BriefingForm } from './briefingRequest';
import { briefing } from './briefingTexts';

/** What a language model wrote, and what it was written for. */
const WrittenBriefing = v.object({
  /** Names waypoints, planned departure, verdict and language. */
  id: v.string(),
  departureMs: v.number(),
  /** When the oldest forecast in it came; null without any. */
  forecastAtMs: v.nullable(v.number()),
  writtenAtMs: v.number(),
  narrative: v.string(),
});
export type WrittenBriefing = v.InferOutput<typeof WrittenBriefing>;

const Stored = v.object({ long: v.nullish(WrittenBriefing, null), short: v.nullish(WrittenBriefing, null) });
const stored = cachedValue<Record<BriefingForm, WrittenBriefing | null>>(
  'brivanta-passage-briefing',
  Stored,
  {
    long: null,
    short: null,
  },
);

/** The last text of each form. Kept over a restart: a model on board takes minutes for it. */
export const useWrittenBriefing = create<Record<BriefingForm, WrittenBriefing | null>>()(() => stored.read());

export function keepBriefing(form: BriefingForm, written: WrittenBriefing) {
  useWrittenBriefing.setState({ [form]: written });
  stored.write(useWrittenBriefing.getState());
}

/** Why a text no longer holds; null while it does. */
export function faultOf(
  { id, departureMs, forecastAtMs }: Pick<WrittenBriefing, 'id' | 'departureMs' | 'forecastAtMs'>,
  idNow: string,
  nowMs: number,
) {
  if (departureMs < nowMs - HOUR_MS) return briefing.departurePassed;
  // An old forecast changes the verdict, too: it is the reason to tell.
  if (isOldWeather(forecastAtMs, nowMs)) return briefing.oldForecast;
  return id === idNow ? null : briefing.changed;
}
