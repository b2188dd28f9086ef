import type { LoadedWeather } from '../../weather/at/weatherAt';
import type { RoutedRoute, RoutePoint } from '../isochroneResult';
import { lookUpsIn } from '../passage/weatherOfPassage';
import { conditionsIn } from '../router/sailing';

/**
 * An earlier computed route whose points have the wind and sea that are known there by now, for the chart. Where the weather on board
 * ends, they keep those of the run.
 */
export function pointsOnBoard(route: RoutedRoute, onHand: LoadedWeather): RoutedRoute {
  const conditionsAt = conditionsIn(lookUpsIn(onHand, null));
  const renewed = (point: RoutePoint): RoutePoint => {
    const here = conditionsAt(point.lat, point.lng, point.time);
    if (!here) return point;
    const { wind, waves, comfort } = here;
    return {
      ...point,
      tws: wind.speed,
      windDir: wind.direction,
      ...(waves && { waveHeight: waves.height, comfortScore: comfort }),
      ...(!waves && point.comfortScore !== null && { comfortScore: Math.min(comfort, point.comfortScore) }),
    };
  };
  const { points, track } = route;
  return { ...route, points: points.map(renewed), ...(track && { track: track.map(renewed) }) };
}
