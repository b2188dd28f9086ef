import type { LatLng } from '../../../common/sphere';
import { DAY_MS, HOUR_MS } from '../../../common/utcTime';
import type { ContentLanguage } from '../../core/i18n/language';
import { errorMessage, TextError } from '../../core/i18n/textError';
import type { Message } from '../../core/i18n/texts';
import type { GribFile } from '../../weather/grib/decode/gribFile';
import { judgingIn, searchedDeparture } from '../departures/departureWindows';
import {
  arrivalOf,
  hasPassed,
  judgedAgain,
  rankedDepartures,
  type SailedDeparture,
} from '../departures/judgedDeparture';
import { computeEnsembleRoutes } from '../ensemble/ensembleRoutes';
import { membersFor } from '../ensemble/members';
import type { IsochroneConfig } from '../isochroneConfig';
import {
  type IsochroneDepartureWindow,
  isShort,
  type ReckonedIn,
  type RoutedRoute,
  type RoutingNotice,
} from '../isochroneResult';
import { alsoIn, type MadeFor, madeFor } from '../madeFor';
import type { Polar } from '../polar/polar';
import { type PreparedPassage, preparePassage } from '../preparePassage';
import { weatherNotices } from '../routingNotices';
import { OBJECTIVE_WEIGHTS, type ObjectiveWeights, type RoutingObjective } from '../scores';
import { ensembleRouting as ensembleTexts } from '../texts';
import type { DepartureVerdict } from '../verdicts';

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

/** With an ensemble only for a departure far ahead. */
export interface DeparturePlanEntry extends SailedDeparture {
  color: string;
}

/** Departures that the sailor wants to compare. */
export interface DeparturePlan {
  /** All that were asked for, in the sailor's order. */
  departures: readonly number[];
  /** Those that were searched, in the same order. */
  entries: DeparturePlanEntry[];
  /** The waypoints that it was asked for. */
  stops: readonly LatLng[];
  /** What they were compared for; unknown in plans of earlier versions. */
  objective?: RoutingObjective;
  weights?: ObjectiveWeights;
  made?: MadeFor;
  /** What the sailor should know of its weather. */
  notices: readonly RoutingNotice[];
  /** Judged by the typical weather of the month. */
  isClimate: boolean;
  /** Why there is no ensemble for the departures far ahead. */
  ensembleProblem?: Message;
  /** What a language model wrote about it. */
  words?: { text: string; language: ContentLanguage; bestMs?: number };
  /** When its forecast came, or the oldest part of its file was made. */
  forecastAt?: number;
  reckonedIn?: ReckonedIn;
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
  /** None of them has passed. */
  departures: readonly number[];
  /** Departures more days ahead are sailed through an ensemble, too; none when absent. */
  ensembleFromDays?: number;
  now: number;
}

interface PlanOptions {
  signal: AbortSignal;
  /** `isWaiting` while the weather service makes the run wait. */
  onProgress(percent: number, isWaiting?: boolean): void;
  /** Called with each departure more. */
  onPlan(plan: DeparturePlan): void;
}

export const isDistantDeparture = (departure: number, now: number, days: number) =>
  departure - now > days * DAY_MS;

/** How far the whole work is after the weather, and after the searches where an ensemble follows. */
const WEATHER_PERCENT = 40;
const SEARCH_PERCENT = 60;
const MEMBERS_PERCENT = 70;

/** The departures in the sailor's order, with their ranks. */
function planned(found: ReadonlyMap<number, IsochroneDepartureWindow>): DeparturePlanEntry[] {
  const ranked = rankedDepartures([...found.values()]);
  const rankOf = new Map(ranked.map(({ departureTime, rank }) => [departureTime, rank]));
  return [...found]
    .sort(([a], [b]) => a - b)
    .map(([place, window]) => ({
      ...window,
      rank: rankOf.get(window.departureTime) ?? 0,
      color: DEPARTURE_PLAN_COLORS[place % MOST_DEPARTURES] as string,
    }));
}

/** Routes the same passage for each departure, in one weather. */
export async function computeDeparturePlan(wanted: WantedPlan, options: PlanOptions): Promise<void> {
  const { departures, weights, now, ensembleFromDays = Number.POSITIVE_INFINITY } = wanted;
  const { signal, onProgress, onPlan } = options;
  const config = { ...wanted.config, departureTime: new Date(Math.min(...departures)) };
  const prepared = await preparePassage(
    { ...wanted, config, lastDeparture: Math.max(...departures) },
    signal,
    (percent, isWaiting) => onProgress((WEATHER_PERCENT * percent) / 100, isWaiting),
  );
  const passage = { ...prepared, task: { ...prepared.task, weights } };
  const judging = judgingIn(passage.weather, config);
  const isDistant = (departure: number) => isDistantDeparture(departure, now, ensembleFromDays);
  const until = departures.some(isDistant) ? SEARCH_PERCENT : 100;
  const made = madeFor(passage.task.polar, passage.task.barriers, config.safetyLimits);
  const found = new Map<number, IsochroneDepartureWindow>();
  const ofWeather = weatherNotices(passage.weather).filter(({ text }) => text !== 'climate'); // the table tells it
  const lacksStreams = () =>
    passage.lacksStreams && [...found.values()].some(({ route }) => route && isShort(route));
  const plan = (): DeparturePlan => ({
    departures,
    entries: planned(found),
    stops: passage.stops,
    objective: config.objective,
    weights: weights ?? OBJECTIVE_WEIGHTS[config.objective],
    made: alsoIn(
      made,
      [...found.values()].flatMap(({ route }) => route?.points ?? []),
    ),
    notices: [...ofWeather, ...(lacksStreams() ? [{ text: 'noStreams' } as const] : [])],
    isClimate: judging.isClimate,
    forecastAt: passage.weather.fetchedAt ?? undefined,
    reckonedIn: { source: passage.weather.source, filename: passage.weather.filename },
    computedAt: now,
  });
  const searches = departures.map(async (departure, i) => {
    found.set(i, await searchedDeparture(passage, departure, judging, signal));
    onProgress(WEATHER_PERCENT + ((until - WEATHER_PERCENT) * found.size) / departures.length);
    onPlan(plan());
  });
  await Promise.all(searches);
  const distant = plan().entries.filter(
    (entry) => arrivalOf(entry) !== null && isDistant(entry.departureTime.getTime()),
  );
  if (distant.length > 0) await addEnsembles(passage, wanted, plan(), distant, options);
}

/** Sails the departures far ahead through an ensemble. Without one, the plan says why, and stays as good as it was. */
async function addEnsembles(
  passage: PreparedPassage,
  { gribFile }: WantedPlan,
  plan: DeparturePlan,
  distant: readonly DeparturePlanEntry[],
  { signal, onProgress, onPlan }: PlanOptions,
) {
  const { entries } = plan;
  try {
    if (plan.isClimate) throw new TextError(ensembleTexts.tooFarAhead);
    const last = Math.max(...distant.map((entry) => arrivalOf(entry) ?? 0));
    const hours = (last - passage.task.config.departureTime.getTime()) / HOUR_MS;
    const members = await membersFor(passage, gribFile, hours, signal, (done, total, isWaiting) =>
      onProgress(SEARCH_PERCENT + ((MEMBERS_PERCENT - SEARCH_PERCENT) * done) / total, isWaiting),
    );
    for (const [i, entry] of distant.entries()) {
      const route = entry.route as RoutedRoute;
      const task = {
        ...passage.task,
        config: { ...passage.task.config, departureTime: entry.departureTime },
      };
      const ensemble = await computeEnsembleRoutes(
        task,
        { optimizedRoute: route, selectedParetoIndex: -1 },
        members,
        {
          signal,
          onProgress: (done, total) =>
            onProgress(MEMBERS_PERCENT + ((100 - MEMBERS_PERCENT) * (i + done / total)) / distant.length),
        },
      );
      const place = entries.findIndex(({ departureTime }) => departureTime === entry.departureTime);
      entries[place] = judgedAgain({ ...entry, ensemble }, judgingIn(passage.weather, task.config));
      onPlan({ ...plan, entries: [...entries] });
    }
  } catch (error) {
    signal.throwIfAborted();
    onPlan({ ...plan, entries, ensembleProblem: errorMessage(error) });
  }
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
  /** The latest GO that arrives in time, else the latest CAUTION; null when all are late or should wait. */
  recommendedDeparture: number | null;
  /** About how late one may leave, between that departure and the next one, and near one of them. */
  latestDeparture: number | null;
}

/** How long before and after a searched departure the weather counts as much the same. */
const KNOWN_AROUND_MS = 6 * HOUR_MS;

/** Which of the departures arrive by a time. One that has passed doesn't count. */
export function arriveBySlots(
  entries: readonly DeparturePlanEntry[],
  targetArrival: number,
  now: number,
): ArriveByPlan {
  const slots = entries.map((entry): ArriveBySlot => {
    const arrivalTime = arrivalOf(entry);
    if (arrivalTime === null) return { entry, arrivalTime, slackHours: null, feasible: false };
    const slackHours = (targetArrival - arrivalTime) / HOUR_MS;
    const feasible = slackHours >= 0 && entry.verdict !== 'WAIT' && !hasPassed(entry, now);
    return { entry, arrivalTime, slackHours, feasible };
  });
  const inOrder = slots.toSorted((a, b) => a.entry.departureTime.getTime() - b.entry.departureTime.getTime());
  const lastOf = (verdict: DepartureVerdict) =>
    inOrder.findLastIndex(({ feasible, entry }) => feasible && entry.verdict === verdict);
  const place = lastOf('GO') < 0 ? lastOf('CAUTION') : lastOf('GO');
  const [last, next] = [inOrder[place], inOrder[place + 1]];
  if (!last) return { slots, recommendedDeparture: null, latestDeparture: null };
  const [from, until] = [last, next].map((slot) => slot?.entry.departureTime.getTime() ?? 0) as [
    number,
    number,
  ];
  const [early, late] = [last.slackHours ?? 0, next?.slackHours ?? 0];
  // Nobody knows the weather between a good departure and one that should wait.
  const isBetween = next && next.entry.verdict !== 'WAIT' && late < 0 && early > 0;
  const latest = Math.round(from + (early / (early - late)) * (until - from));
  const isKnown = isBetween && Math.min(latest - from, until - latest) <= KNOWN_AROUND_MS;
  return { slots, recommendedDeparture: from, latestDeparture: isKnown ? latest : null };
}
