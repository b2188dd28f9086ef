import { knownStreams, placesOn, usePredictedStreams } from '../../ocean/streams/streamsAlongWays';
import type { LoadedWeather } from '../../weather/at/weatherAt';
import type { EnsembleBundle } from '../ensemble/ensembleBundle';
import type { SafetyLimits } from '../isochroneConfig';
import { type RoutedRoute, wayOf } from '../isochroneResult';
import { lookUpsIn } from '../passage/weatherOfPassage';
import type { RouteDanger } from '../reasons';
import { toldRoute } from '../toldRoute';

/** Cache, because several views show the same routes. */
const rereadRoutes = new WeakMap<
  RoutedRoute,
  { onHand: LoadedWeather; predicted: unknown; limits: SafetyLimits | null; reread: RoutedRoute }
>();

/**
 * An earlier computed route with the bad weather that is known on its way by now. Its figures only get worse: calmer weather may
 * allow another route, which has to be computed. With `limits`, weather beyond them soon after the
 * arrival is found too.
 */
export function inWeatherOnBoard(
  route: RoutedRoute,
  onHand: LoadedWeather,
  limits: SafetyLimits | null = null,
): RoutedRoute {
  const cached = rereadRoutes.get(route);
  const { series: predicted } = usePredictedStreams.getState();
  if (cached?.onHand === onHand && cached.predicted === predicted && cached.limits === limits)
    return cached.reread;
  const way = wayOf(route);
  const streams = knownStreams(placesOn(way), way[0]?.time ?? 0, way.at(-1)?.time ?? 0, predicted);
  const reread = toldRoute(route, lookUpsIn(onHand, null), { streams, limits });
  rereadRoutes.set(route, { onHand, predicted, limits, reread });
  return reread;
}

/** Knots and metres by which a newer forecast is clearly worse. Two views of the same one differ by less. */
const CLEARLY_WORSE = { maxWind: 5, maxGust: 5, maxWave: 1 };

/**
 * The ensemble of an earlier computed route. Once a newer forecast is clearly worse than the one that the members agreed with, their
 * agreement says nothing. That they disagreed still counts.
 */
export function ensembleOnBoard<Ensemble extends EnsembleBundle | null | undefined>(
  ensemble: Ensemble,
  route: RoutedRoute,
  onHand: LoadedWeather,
): Ensemble | undefined {
  if (!ensemble || ensemble.spread.confidence === 'low') return ensemble;
  const now = inWeatherOnBoard(route, onHand);
  const isWorse =
    Object.keys(now.dangers ?? {}).some((danger) => !route.dangers?.[danger as RouteDanger]) ||
    (['maxWind', 'maxGust', 'maxWave'] as const).some((key) => now[key] >= route[key] + CLEARLY_WORSE[key]);
  return isWorse ? undefined : ensemble;
}
