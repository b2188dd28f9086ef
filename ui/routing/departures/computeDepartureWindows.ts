import { HOUR_MS } from '../../../common/utcTime';
import { useAlertThresholds } from '../../weather/alertThresholds';
import { useCycloneAdvisories } from '../../weather/cyclones/cycloneAdvisories';
import type { IsochroneConfig } from '../isochroneConfig';
import type { IsochroneDepartureWindow, IsochroneResult } from '../isochroneResult';
import type { PassageWeather } from '../passageWeather';
import { type PreparedPassage, searchInEnoughWeather } from '../preparePassage';
import { OBJECTIVE_WEIGHTS } from '../scores';
import { hoursToLeaveLater } from '../waits';
import { type Judging, judgedDeparture, type SearchOutcome } from './judgedDeparture';
import { isAdvisable, rankedDepartures } from './rankedDepartures';

/** Interval between the departures that are compared after a passage was routed. */
const STEP_HOURS = 6;
/** Number of departures that are compared: the one that was routed, and later ones. */
const SLOTS = 8;

/**
 * The weights of the selected route variant. The routes of other departures are computed with the same weights,
 * so that all can be compared.
 */
export const shownWeights = ({ paretoFront, selectedParetoIndex }: IsochroneResult) =>
  paretoFront[selectedParetoIndex]?.weights;

/** The criteria for departures in this weather. */
export const judgingIn = (
  { source }: PassageWeather,
  { objective, safetyLimits }: IsochroneConfig,
): Judging => ({
  objective,
  isClimate: source === 'climatology',
  limits: useAlertThresholds.getState().thresholds,
  never: safetyLimits,
  cyclones: useCycloneAdvisories.getState(),
  measured: null, // changes every minute: those who show the departures judge them again
  nowMs: Date.now(),
});

type Outcome = Exclude<SearchOutcome, 'failed' | null>;

/** Cache of search outcomes by forecast, so that no route is computed twice. */
const outcomesByForecast = new WeakMap<object, Map<string, Outcome>>();

/** The cache entry of a departure. Null for climate data, whose weather is generated anew for each run. */
function cachedOutcome({ task, weather, stops, lacksStreams }: PreparedPassage, departure: number) {
  const { forecast } = weather;
  if (!forecast) return null;
  const { polar, barriers, fuelLph } = task;
  const weights = task.weights ?? OBJECTIVE_WEIGHTS[task.config.objective];
  const config = { ...task.config, objective: undefined, departureTime: departure };
  const zones = barriers.map(({ points }) => points);
  const key = JSON.stringify([config, weights, polar, zones, fuelLph, stops, lacksStreams]);
  const passages = outcomesByForecast.get(forecast) ?? new Map<string, Outcome>();
  outcomesByForecast.set(forecast, passages);
  return {
    outcome: passages.get(key),
    store(outcome: Outcome) {
      const { optimizedRoute, waypointIndices, isPartialRoute, partialShortfallNm } = outcome;
      const { weatherTruncated, isBarred, lacksWind } = outcome;
      const route = { optimizedRoute, waypointIndices, isPartialRoute, partialShortfallNm };
      passages.set(key, { ...route, weatherTruncated, isBarred, lacksWind });
    },
  };
}

/**
 * Computes the route for one departure time and judges it. Uses the cached outcome if there is one for the same forecast.
 */
export async function computeDeparture(
  passage: PreparedPassage,
  departure: number,
  judging: Judging,
  signal: AbortSignal,
): Promise<IsochroneDepartureWindow> {
  // The forecast begins after this departure. A search would leave later, and so judge another departure.
  if (departure < (passage.weather.grid.timeRange?.startMs ?? departure))
    return judgedDeparture(null, departure, judging);
  const cached = cachedOutcome(passage, departure);
  if (cached?.outcome) return judgedDeparture(cached.outcome, departure, judging);
  const config = { ...passage.task.config, departureTime: new Date(departure) };
  const task = { ...passage.task, config };
  const outcome: SearchOutcome = await searchInEnoughWeather({ ...passage, task }, { signal }).then(
    ({ routed }) => routed,
    () => 'failed',
  );
  signal.throwIfAborted();
  if (outcome && outcome !== 'failed') cached?.store(outcome);
  return judgedDeparture(outcome, departure, judging);
}

export interface WindowsOptions extends Judging {
  /** Number of departures, including the one that is already routed. */
  slots?: number;
  signal: AbortSignal;
  /** Called after each departure with all that are computed so far, the best first. */
  onWindows(windows: IsochroneDepartureWindow[], total: number): void;
}

/** When a boat would leave that waits in harbour instead of at sea. */
function afterWaits({ route, departureTime }: IsochroneDepartureWindow): number {
  const departure = departureTime.getTime();
  return departure + (route ? Math.ceil(hoursToLeaveLater(route, departure)) * HOUR_MS : 0);
}

/**
 * Judges the departure of the route in `base`, then computes and judges later departures, six hours apart. If the last one leaves
 * only to wait at sea, one more is computed, later by its wait. So it is if none can be advised, and another waits until after
 * the last one.
 */
export async function computeDepartureWindows(
  passage: PreparedPassage,
  base: IsochroneResult,
  { slots = SLOTS, signal, onWindows, ...judging }: WindowsOptions,
): Promise<void> {
  const first = passage.task.config.departureTime.getTime();
  const windows: IsochroneDepartureWindow[] = [];
  cachedOutcome(passage, first)?.store(base);
  const runs = Array.from({ length: slots }, async (_, i) => {
    const departure = first + i * STEP_HOURS * HOUR_MS;
    const window =
      i === 0
        ? judgedDeparture(base, departure, judging)
        : await computeDeparture(passage, departure, judging, signal);
    windows.push(window);
    onWindows(rankedDepartures(windows), slots);
    return window;
  });
  const last = (await Promise.all(runs)).at(-1);
  if (!last) return;
  // A WAIT may wait for a gale that outlasts the forecast.
  const arriving = windows.some(isAdvisable) ? [] : windows.filter(({ verdict }) => verdict !== 'WAIT');
  const waiting = [last, ...arriving];
  const departure = Math.max(...waiting.map(afterWaits));
  if (departure <= last.departureTime.getTime()) return;
  windows.push(await computeDeparture(passage, departure, judging, signal));
  onWindows(rankedDepartures(windows), slots + 1);
}
