import { foldLongitude, type LatLng } from '../../../common/sphere';
import { HOUR_MS } from '../../../common/utcTime';
import type { RoutedRoute, RoutePoint } from '../isochroneResult';
import { crossSeaClass, routeComfortScore, routeSafetyScore } from '../scores';
import { liesStill } from '../waits';
import type { Conditions } from './sailing';

/** A place on a passage, with the leg that begins there. */
export interface SailedPoint extends LatLng {
  time: number;
  /** Null where the wind is unknown. */
  at: Conditions | null;
  /** The length of the leg; 0 at the end. */
  hours: number;
  speed: number;
  twa: number;
  motoring: boolean;
  /** The share of the speed that the waves leave. */
  keep: number;
}

export function routePoint({ lat, lng, time, at, speed, twa, motoring, keep }: SailedPoint): RoutePoint {
  const { wind, waves, current, comfort } = at ?? {};
  const crossSea = crossSeaClass(waves ?? {});
  const lost = Math.round((1 - keep) * 100);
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
    ...(lost > 0 && { kwonLossPct: lost }),
    ...(current &&
      current.speed > 0 && { currentVelocity: current.speed, currentDirection: current.direction }),
    ...(crossSea !== 'none' && { crossSeaRisk: crossSea }),
  };
}

/** A passage with what it takes and what it meets. */
export function routeFigures(sailed: readonly SailedPoint[], totalDistanceNm: number): RoutedRoute {
  const [first, last] = [sailed[0], sailed.at(-1)];
  const totalTimeHours = first && last ? (last.time - first.time) / HOUR_MS : 0;
  const hoursOf = (holds: (point: SailedPoint) => boolean) =>
    sailed.reduce((sum, point) => sum + (holds(point) ? point.hours : 0), 0);
  const underWay = new Set(sailed.filter((point, i) => !liesStill(point, sailed[i + 1])));
  const windUnknownHours = hoursOf(({ at }) => !at);
  const seaUnknownHours = hoursOf(({ at }) => !at?.waves);
  const gustUnknownHours = hoursOf(({ at }) => at?.wind.gust == null);
  const windHours = totalTimeHours - windUnknownHours;
  const windSum = sailed.reduce((sum, { at, hours }) => sum + (at?.wind.speed ?? 0) * hours, 0);
  const known = sailed.flatMap(({ at }) => at ?? []);
  const winds = known.map(({ wind }) => wind);
  const waves = known.map((at) => at.waves);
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
