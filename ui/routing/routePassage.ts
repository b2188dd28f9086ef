import { TextError } from '../core/i18n/textError';
import { clockText } from '../core/i18n/times';
import { computeDepartureWindows, judgingIn, shownWeights } from './departures/departureWindows';
import { type IsochroneResult, isShort, type ParetoEntry, withVariant } from './isochroneResult';
import { computeParetoFront } from './pareto';
import { type PreparedPassage, searchInEnoughWeather } from './preparePassage';
import {
  arrivalNotices,
  endNotices,
  raceNotices,
  seaNotices,
  weatherNotices,
  whyNoStart,
} from './routingNotices';
import { runInputs, withSearchedArea } from './runInputs';
import type { RoutingObjective } from './scores';
import { isochrone as texts } from './texts';

/** A passage longer than this is weighed in fewer trade-offs and departures. */
const LONG_HOURS = 120;
const LONG_COUNT = 3;
const LONG_SLOTS = 4;

export interface SearchOptions {
  signal: AbortSignal;
  onProgress(percent: number): void;
  /** The passage is known; then again with its trade-offs. */
  onRoute(result: IsochroneResult): void;
  /** The departures searched so far, the best first. */
  onDepartures(
    windows: Pick<IsochroneResult, 'departureWindows' | 'windowsTotal' | 'windowsParetoIndex' | 'made'>,
  ): void;
}

/** How far the whole work is after the search and after the trade-offs; other departures have the rest. */
const SEARCH_PERCENT = 35;
const PARETO_PERCENT = 65;

/**
 * The best passage, its trade-offs and the next departures, each told as it is found. Throws with a text for the sailor
 * when nobody gets away.
 */
export async function searchPassage(
  passage: PreparedPassage,
  { signal, onProgress, onRoute, onDepartures }: SearchOptions,
): Promise<void> {
  const { task, stops } = passage;
  const { config } = task;
  const { routed, weather } = await searchInEnoughWeather(passage, {
    signal,
    onProgress: (step, total) => onProgress((SEARCH_PERCENT * step) / total),
  });
  signal.throwIfAborted();
  const { timeRange } = weather.grid;
  if (!routed) {
    const hasEnded = timeRange && timeRange.endMs <= config.departureTime.getTime();
    throw new TextError(hasEnded ? texts.noWeather : texts.noWindAtStart);
  }
  const { optimizedRoute: route } = routed;
  if (route.points.length < 2) throw new TextError(...whyNoStart(weather, route, config.safetyLimits));
  const notices = [
    ...weatherNotices(weather),
    ...(passage.startsLater
      ? [{ text: 'startsLater', values: { time: clockText(config.departureTime.getTime()) } } as const]
      : []),
    ...(passage.lacksStreams && isShort(route) ? [{ text: 'noStreams' } as const] : []),
    ...seaNotices(weather, route),
    ...raceNotices(route),
    ...(routed.isPartialRoute ? endNotices(weather, route, config.safetyLimits) : arrivalNotices(route)),
  ];
  const inputs = withSearchedArea(runInputs(task.polar, task.barriers, config.safetyLimits), [
    ...route.points,
    ...routed.directRoute.points,
    ...routed.isochrones.flatMap(({ nodes }) => nodes),
  ]);
  const base: IsochroneResult = {
    ...routed,
    stops,
    notices,
    made: inputs,
    forecastAt: weather.fetchedAt ?? undefined,
    reckonedIn: { source: weather.source, filename: weather.filename },
  };
  onRoute(base);
  const progressFrom = (from: number, to: number) => (done: number, total: number) => {
    if (!signal.aborted) onProgress(from + ((to - from) * done) / total);
  };
  const isLong = route.totalTimeHours > LONG_HOURS;
  const pareto = base.isPartialRoute
    ? null
    : await computeParetoFront(task, weather.grid, base, {
        signal,
        count: isLong ? LONG_COUNT : undefined,
        onProgress: progressFrom(SEARCH_PERCENT, PARETO_PERCENT),
      });
  signal.throwIfAborted();
  const result = pareto ? withBestVariant(base, pareto) : base;
  if (pareto) onRoute(result);
  const weights = shownWeights(result) ?? task.weights;
  const moreWeather = weather === passage.weather ? passage.moreWeather : null;
  const others = { ...passage, weather, moreWeather, task: { ...task, weights } };
  await computeDepartureWindows(others, result, {
    ...judgingIn(weather, config),
    signal,
    slots: isLong ? LONG_SLOTS : undefined,
    onWindows(departureWindows, total) {
      const windowsParetoIndex = result.selectedParetoIndex;
      const passages = [...result.paretoFront, ...departureWindows];
      onDepartures({
        departureWindows,
        windowsTotal: total,
        windowsParetoIndex,
        made: withSearchedArea(
          inputs,
          passages.flatMap(({ route }) => route?.points ?? []),
        ),
      });
      progressFrom(PARETO_PERCENT, 100)(departureWindows.length, total);
    },
  });
  signal.throwIfAborted();
}

/**
 * Who wants a balanced passage gets the best compromise, and who wants the fastest gets it, whatever weights found it;
 * who asked for more of another thing gets the route made for that.
 */
function withBestVariant(
  base: IsochroneResult,
  { paretoFront, kneeIndex }: { paretoFront: ParetoEntry[]; kneeIndex: number },
): IsochroneResult {
  const baseIndex = paretoFront.findIndex((entry) => entry.route === base.optimizedRoute);
  const chosen: Partial<Record<RoutingObjective, number>> = { balanced: kneeIndex, fastest: 0 };
  return withVariant({ ...base, paretoFront }, chosen[base.config.objective] ?? baseIndex);
}
