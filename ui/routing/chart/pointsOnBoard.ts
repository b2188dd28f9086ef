import type { LoadedWeather } from '../../weather/at/weatherAt';
import type { RoutedRoute, RoutePoint } from '../isochroneResult';
import { lookUpsIn } from '../passage/weatherOfPassage';
import { conditionsIn } from '../router/sailing';
import { FAIR_COMFORT } from './isochroneDrawing';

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
    const isPoor = comfort < FAIR_COMFORT; // also in an unknown sea, and where the run had a calm
    return {
      ...point,
      tws: wind.speed,
      windDir: wind.direction,
      waveHeight: waves?.height ?? point.waveHeight,
      comfortScore: waves || isPoor ? comfort : point.comfortScore && Math.min(comfort, point.comfortScore),
      motoring: point.motoring && !isPoor,
    };
  };
  const { points, track } = route;
  return { ...route, points: points.map(renewed), ...(track && { track: track.map(renewed) }) };
}
