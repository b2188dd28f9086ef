import * as v from 'valibot';
import { create } from 'zustand';
import { HOUR_MS } from '../../common/utcTime';
import { cachedValue } from '../core/store/storedValue';
import { isOldWeather } from '../weather/at/weatherAge';
import type { BriefingForm } from './briefingRequest';
import { briefing } from './briefingTexts';

/** Stands for the departure in the id of a text that was written under way. */
export const UNDER_WAY = 'under way';

/** A language model's text, with what it was written for. */
const WrittenBriefing = v.object({
  /** Contains the waypoints, planned departure, verdict and language. */
  id: v.string(),
  departureMs: v.number(),
  /** Fetch time of the oldest forecast it is based on; null without any. */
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

/** The last text of each form. Stored, because a model on board takes minutes to write one. */
export const useWrittenBriefing = create<Record<BriefingForm, WrittenBriefing | null>>()(() => stored.read());

export function saveBriefing(form: BriefingForm, written: WrittenBriefing) {
  useWrittenBriefing.setState({ [form]: written });
  stored.write(useWrittenBriefing.getState());
}

/** The reason why a text is no longer valid; null while it is. */
export function invalidReasonOf(
  { id, departureMs, forecastAtMs }: Pick<WrittenBriefing, 'id' | 'departureMs' | 'forecastAtMs'>,
  currentId: string,
  nowMs: number,
) {
  if (!currentId.includes(UNDER_WAY) && departureMs < nowMs - HOUR_MS) return briefing.departurePassed;
  // Must come before the comparison of the ids: an old forecast changes the verdict, and with it the id.
  if (isOldWeather(forecastAtMs, nowMs)) return briefing.oldForecast;
  return id === currentId ? null : briefing.changed;
}
