import type { LoadedWeather } from '../../weather/at/weatherAt';
import { type IsochroneResult, isOfClimate, type RoutedRoute } from '../isochroneResult';
import { type Judging, judgedDeparture } from './judgedDeparture';
import { inWeatherOnBoard } from './weatherOnBoard';

/** Judges the passage of a routing run in the weather that is on board now. It `isWorse` if the verdict was another one in the run's. */
export function judgedRun(
  result: IsochroneResult,
  judging: Omit<Judging, 'objective' | 'isClimate'>,
  onHand: LoadedWeather,
) {
  const { optimizedRoute, isUnderWay, isPartialRoute, config } = result;
  const judged = (route: RoutedRoute) =>
    judgedDeparture({ ...result, optimizedRoute: route }, config.departureTime.getTime(), {
      ...judging,
      objective: config.objective,
      isClimate: isOfClimate(result),
      never: isUnderWay ? null : judging.never,
    });
  const route = inWeatherOnBoard(optimizedRoute, onHand, isPartialRoute ? null : judging.never);
  const judgedNow = judged(route);
  const { weatherMadeAtMs } = route; // weather that gets old isn't worse
  const judgedInRun = judged({ ...optimizedRoute, weatherMadeAtMs });
  return { route, judgedNow, isWorse: judgedNow.verdict !== judgedInRun.verdict };
}
