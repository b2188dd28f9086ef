import type { LatLng } from '../../../common/sphere';
import { DAY_MS, utcDate, utcMs } from '../../../common/utcTime';
import { breather } from '../../core/breather';
import type { ContentLanguage } from '../../core/i18n/language';
import { textsIn } from '../../core/i18n/texts';
import { dayText } from '../../core/i18n/times';
import { utcMidnight } from '../../core/session/useShown';
import { dangerMessage } from '../../routing/departures/reasonText';
import { departures } from '../../routing/texts';
import {
  type CycloneAdvisories,
  type CycloneRisk,
  cycloneRiskOn,
  isTooNear,
} from '../../weather/cyclones/cycloneAdvisories';
import { watch } from './texts';

/** A day on which a cyclone threatens the way, or on which that isn't known. */
export interface CycloneDay {
  /** UTC: "2026-12-20". */
  day: string;
  risk: CycloneRisk;
}

/** A stay at a place, as a way for `cycloneRiskOn`. Its end counts as a leg, too: by then a cyclone may be nearer. */
export const stayAt = ({ lat, lng }: LatLng, fromMs: number, untilMs: number) =>
  [fromMs, untilMs, untilMs].map((time) => ({ lat, lng, time }));

const nextMidnight = (timeMs: number) => utcMidnight(timeMs) + DAY_MS;

/** Compares the places of a way with the cyclone advisories, all through the day that is left from a time on. Null if none threatens them. */
export function cycloneDayFrom(
  startMs: number,
  places: readonly LatLng[],
  advisories: CycloneAdvisories,
  nowMs: number,
): CycloneDay | null {
  const lastMs = nextMidnight(startMs) - 1;
  const allDay = places.flatMap((place) => stayAt(place, startMs, lastMs));
  const risk = cycloneRiskOn(allDay, advisories, nowMs);
  return risk && { day: utcDate(startMs), risk };
}

/** The same for all coming days. Pauses after each, so that the page stays responsive. */
export async function cycloneDaysOn(
  places: readonly LatLng[],
  { fromMs, endMs }: { fromMs: number; endMs: number },
  advisories: CycloneAdvisories,
  nowMs: number,
  signal?: AbortSignal,
): Promise<CycloneDay[]> {
  const yieldToPage = breather();
  const found: CycloneDay[] = [];
  for (let startMs = fromMs; startMs < endMs; startMs = nextMidnight(startMs)) {
    const day = cycloneDayFrom(startMs, places, advisories, nowMs);
    if (day) found.push(day);
    await yieldToPage();
    signal?.throwIfAborted();
  }
  return found;
}

/** "Sat 2 Jan – Mon 4 Jan: Cyclone ULA is forecast 86 NM away": a line for each run of days with the same risk. */
export function cycloneDayLines(days: readonly CycloneDay[], language: ContentLanguage): string[] {
  const t = textsIn(language);
  const runs: [CycloneDay, ...CycloneDay[]][] = [];
  for (const day of days) {
    const run = runs.at(-1);
    const last = run?.at(-1);
    const isSame =
      last?.risk.reason === day.risk.reason &&
      last.risk.name === day.risk.name &&
      isTooNear(last.risk) === isTooNear(day.risk) &&
      utcMs(`${day.day}T00:00`) - utcMs(`${last.day}T00:00`) === DAY_MS;
    if (run && isSame) run.push(day);
    else runs.push([day]);
  }
  return runs.map((run) => {
    const [{ day, risk: cyclone }] = run;
    const nameOf = (date: string) => dayText(utcMs(`${date}T00:00`), language);
    const lastDay = run.at(-1)?.day ?? day;
    const time = lastDay === day ? nameOf(day) : `${nameOf(day)} – ${nameOf(lastDay)}`;
    const nm = Math.round(Math.min(...run.map(({ risk }) => risk.nm ?? Number.POSITIVE_INFINITY)));
    const what = isTooNear(cyclone)
      ? t(watch.cycloneNear, { name: cyclone.name || t(departures.unnamed), nm })
      : t(dangerMessage(cyclone.reason, { route: null, cyclone }));
    return t(watch.inShort, { time, what });
  });
}
