import { foldLongitude, type LatLng } from '../../../common/sphere';
import { HOUR_MS } from '../../../common/utcTime';
import type { RoutedRoute, RoutePoint } from '../isochroneResult';
import { crossSeaClass, routeComfortScore, routeSafetyScore } from '../scores';
import { liesStill } from '../waits';
import type { Conditions } from './sailing';

/** A point of a track, with the leg that begins there. */
export interface SailedPoint extends LatLng {
  time: number;
  /** Null where the wind is unknown. */
  conditions: Conditions | null;
  /** Duration of the leg; 0 at the end. */
  hours: number;
  speed: number;
  twa: number;
  motoring: boolean;
  /** Factor by which the waves reduce the speed, 0 to 1. */
  waveSpeedFactor: number;
}

/** Converts a track point to the form in which routes are stored. */
export function routePoint({
  lat,
  lng,
  time,
  conditions,
  speed,
  twa,
  motoring,
  waveSpeedFactor,
}: SailedPoint): RoutePoint {
  const { wind, waves, current, comfort } = conditions ?? {};
  const crossSea = crossSeaClass(waves ?? {});
  const lost = Math.round((1 - waveSpeedFactor) * 100);
  return {
    lat,
    lng: foldLongitude(lng),
    time: Math.round(time),
    boatSpeed: speed,
    twa,
    tws: wind?.speed ?? null,
    windDir: wind?.direction ?? null,
    waveHeight: waves?.height ?? null,
    comfortScore: waves ? (comfort ?? null) : null,
    motoring,
    ...(lost > 0 && { kwonLossPct: lost }), // named after Kwon's formula for the speed lost in waves
    ...(current &&
      current.speed > 0 && { currentVelocity: current.speed, currentDirection: current.direction }),
    ...(crossSea !== 'none' && { crossSeaRisk: crossSea }),
  };
}

/** Computes a route's totals, extremes and scores from its track. */
export function routeFigures(sailed: readonly SailedPoint[], totalDistanceNm: number): RoutedRoute {
  const [first, last] = [sailed[0], sailed.at(-1)];
  const totalTimeHours = first && last ? (last.time - first.time) / HOUR_MS : 0;
  const hoursOf = (holds: (point: SailedPoint) => boolean) =>
    sailed.reduce((sum, point) => sum + (holds(point) ? point.hours : 0), 0);
  const underWay = new Set(sailed.filter((point, i) => !liesStill(point, sailed[i + 1])));
  const windUnknownHours = hoursOf(({ conditions }) => !conditions);
  const seaUnknownHours = hoursOf(({ conditions }) => !conditions?.waves);
  const gustUnknownHours = hoursOf(({ conditions }) => conditions?.wind.gust == null);
  const windHours = totalTimeHours - windUnknownHours;
  const windSum = sailed.reduce(
    (sum, { conditions, hours }) => sum + (conditions?.wind.speed ?? 0) * hours,
    0,
  );
  const knownConditions = sailed.flatMap(({ conditions }) => conditions ?? []);
  const winds = knownConditions.map(({ wind }) => wind);
  const waves = knownConditions.map((conditions) => conditions.waves);
  return {
    points: sailed.map(routePoint),
    totalTimeHours,
    totalDistanceNm,
    avgSpeed: totalTimeHours > 0 ? totalDistanceNm / totalTimeHours : 0,
    maxWind: Math.max(0, ...winds.map(({ speed }) => speed)),
    maxWave: Math.max(0, ...waves.map((sea) => sea?.height ?? 0)),
    maxGust: Math.max(0, ...winds.map(({ gust }) => gust ?? 0)),
    ...(windHours > 0 && { meanWind: windSum / windHours }),
    motoringHours: hoursOf((point) => underWay.has(point) && point.motoring),
    sailingHours: hoursOf((point) => underWay.has(point) && !point.motoring),
    safetyScore: routeSafetyScore(winds, waves),
    comfortScore: routeComfortScore(winds, waves),
    ...(windUnknownHours > 0 && { windUnknownHours }),
    ...(seaUnknownHours > 0 && { seaUnknownHours }),
    ...(gustUnknownHours > 0 && { gustUnknownHours }),
  };
}

/** Joins the points of consecutive legs. Where two legs meet, the first point of the later one is kept. */
export const joinLegPoints = <T>(legs: readonly (readonly T[])[]): T[] =>
  legs.flatMap((points, i) => (i < legs.length - 1 ? points.slice(0, -1) : points));
