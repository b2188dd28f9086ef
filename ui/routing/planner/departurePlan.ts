import type { LatLng } from '../../../common/sphere';
import { HOUR_MS } from '../../../common/utcTime';
import type { GribFile } from '../../weather/grib/decode/gribFile';
import { judgingIn, rankedDepartures, searchedDeparture } from '../departures/departureWindows';
import type { IsochroneConfig } from '../isochroneConfig';
import type { IsochroneDepartureWindow } from '../isochroneResult';
import type { Polar } from '../polar/polar';
import { preparePassage } from '../preparePassage';
import type { ObjectiveWeights } from '../scores';

/** Tells the departures apart, in lists and on the chart. */
export const DEPARTURE_PLAN_COLORS = [
  '#22d3ee',
  '#f59e0b',
  '#a855f7',
  '#ef4444',
  '#34d399',
  '#ec4899',
] as const;
export const MOST_DEPARTURES = DEPARTURE_PLAN_COLORS.length;

export interface DeparturePlanEntry extends IsochroneDepartureWindow {
  color: string;
}

/** Departures that the sailor wants to compare. */
export interface DeparturePlan {
  /** In the sailor's order. */
  entries: DeparturePlanEntry[];
  /** Judged by the typical weather of the month. */
  isClimate: boolean;
  /** What a language model wrote about it. */
  words?: string;
  /** Epoch milliseconds. */
  computedAt: number;
}

export interface WantedPlan {
  waypoints: readonly LatLng[];
  polar: Polar;
  gribFile: GribFile | null;
  config: IsochroneConfig;
  /** In place of the objective's. */
  weights?: ObjectiveWeights;
  /** None of them before `now`. */
  departures: readonly number[];
  now: number;
}

interface PlanOptions {
  signal: AbortSignal;
  onProgress(percent: number): void;
  /** Called with each departure more. */
  onPlan(plan: DeparturePlan): void;
}

const WEATHER_PERCENT = 40;

/** Routes the same passage for each departure, in one weather. */
export async function computeDeparturePlan(wanted: WantedPlan, { signal, onProgress, onPlan }: PlanOptions) {
  const { departures, weights, now } = wanted;
  const config = { ...wanted.config, departureTime: new Date(Math.min(...departures)) };
  const passage = await preparePassage(
    { ...wanted, config, lastDeparture: Math.max(...departures) },
    signal,
    (percent) => onProgress((WEATHER_PERCENT * percent) / 100),
  );
  const judging = judgingIn(passage.weather, config);
  const weighed = { ...passage, task: { ...passage.task, weights } };
  const found = new Map<number, IsochroneDepartureWindow>();
  const searches = departures.map(async (departure, i) => {
    found.set(i, await searchedDeparture(weighed, departure, judging, signal));
    const ranks = new Map(
      rankedDepartures([...found.values()]).map(({ departureTime, rank }) => [departureTime, rank]),
    );
    const entries = [...found]
      .sort(([a], [b]) => a - b)
      .map(([place, window]) => ({
        ...window,
        rank: ranks.get(window.departureTime) ?? 0,
        color: DEPARTURE_PLAN_COLORS[place % MOST_DEPARTURES] as string,
      }));
    onProgress(WEATHER_PERCENT + ((100 - WEATHER_PERCENT) * found.size) / departures.length);
    onPlan({ entries, isClimate: judging.isClimate, computedAt: now });
  });
  await Promise.all(searches);
}

export interface ArriveBySlot {
  entry: DeparturePlanEntry;
  /** Epoch milliseconds; null when the boat isn't known to arrive. */
  arrivalTime: number | null;
  /** How much too early the boat is; negative when she is late. */
  slackHours: number | null;
  feasible: boolean;
}

export interface ArriveByPlan {
  slots: ArriveBySlot[];
  /** The latest of these departures that arrives in time and need not wait; null when none does. */
  recommendedDeparture: number | null;
  /** About how late one may leave, between that departure and the next one. */
  latestDeparture: number | null;
}

/** Which of the departures arrive by a time. One that has passed doesn't count. */
export function arriveBySlots(
  entries: readonly DeparturePlanEntry[],
  targetArrival: number,
  now: number,
): ArriveByPlan {
  const slots = entries.map((entry): ArriveBySlot => {
    const { route, score, verdict } = entry;
    if (!route || score === 0) return { entry, arrivalTime: null, slackHours: null, feasible: false };
    const departure = entry.departureTime.getTime();
    const arrivalTime = departure + route.totalTimeHours * HOUR_MS;
    const slackHours = (targetArrival - arrivalTime) / HOUR_MS;
    const feasible = slackHours >= 0 && verdict !== 'WAIT' && departure > now - HOUR_MS;
    return { entry, arrivalTime, slackHours, feasible };
  });
  const inOrder = slots.toSorted((a, b) => a.entry.departureTime.getTime() - b.entry.departureTime.getTime());
  const place = inOrder.findLastIndex(({ feasible }) => feasible);
  const [last, next] = [inOrder[place], inOrder[place + 1]];
  if (!last) return { slots, recommendedDeparture: null, latestDeparture: null };
  const [from, until] = [last, next].map((slot) => slot?.entry.departureTime.getTime() ?? 0) as [
    number,
    number,
  ];
  const [early, late] = [last.slackHours ?? 0, next?.slackHours ?? 0];
  // Nobody knows the weather between a good departure and one that should wait.
  const isKnown = next && next.entry.verdict !== 'WAIT' && late < 0 && early > 0;
  return {
    slots,
    recommendedDeparture: from,
    latestDeparture: isKnown ? Math.round(from + (early / (early - late)) * (until - from)) : null,
  };
}
