import { haversineNm, initialBearingDeg, type LatLng, placeOnLeg } from '../../../common/sphere';
import { HOUR_MS } from '../../../common/utcTime';
import type { WeatherGrid } from '../../weather/passage/weatherGrid';
import { MOTORING_FLOOR_KTS } from '../isochroneConfig';
import type { RoutedRoute } from '../isochroneResult';
import { angleDiff } from '../polar/breakpoints';
import { type Polar, polarSpeed } from '../polar/polar';
import { routeFigures, type SailedPoint } from './routeFigures';
import { conditionsIn } from './sailing';

/** Beating costs more than the angles tell. */
const TACKING_LOSS = 0.85;

/** Speed along a line that the boat sails come what may: beating, or by engine. */
export function directRouteSpeed(polar: Polar, twa: number, tws: number) {
  const speed = polarSpeed(polar, twa, tws);
  if (speed >= MOTORING_FLOOR_KTS) return { speed, effectiveTwa: twa, motoring: false };
  let best = { gain: 0, angle: twa };
  for (let angle = 30; angle <= 80; angle += 5) {
    const gain = polarSpeed(polar, angle, tws) * Math.cos((angle * Math.PI) / 180);
    if (gain > best.gain) best = { gain, angle };
  }
  const tacking = best.gain > 0 ? TACKING_LOSS * best.gain : speed;
  return {
    speed: Math.max(MOTORING_FLOOR_KTS, tacking, speed),
    effectiveTwa: best.angle,
    motoring: tws < 6 || tacking < MOTORING_FLOOR_KTS,
  };
}

const SAMPLE_NM = 20;

/** The shortest way by water, sailed without a look at the weather: what the routed passage is measured against. */
export function sampleDirectRoute(
  way: readonly LatLng[],
  departure: number,
  polar: Polar,
  grid: WeatherGrid,
): RoutedRoute {
  const conditionsAt = conditionsIn(grid);
  const points: SailedPoint[] = [];
  let time = departure;
  let distanceNm = 0;
  for (const [i, to] of way.slice(1).entries()) {
    const from = way[i] as LatLng;
    const legNm = haversineNm(from.lat, from.lng, to.lat, to.lng);
    const samples = Math.max(1, Math.ceil(legNm / SAMPLE_NM));
    for (let sample = 0; sample < samples; sample++) {
      const { lat, lng } = placeOnLeg(from, to, sample / samples);
      const at = conditionsAt(lat, lng, time);
      const twa = angleDiff(initialBearingDeg(lat, lng, to.lat, to.lng), at.wind.direction);
      const { speed, effectiveTwa, motoring } = directRouteSpeed(polar, twa, at.wind.speed);
      const hours = legNm / samples / speed;
      points.push({ lat, lng, time, at, hours, speed, twa: effectiveTwa, motoring, keep: 1 });
      time += hours * HOUR_MS;
    }
    distanceNm += legNm;
  }
  const last = way.at(-1) as LatLng;
  const before = points.at(-1);
  const at = conditionsAt(last.lat, last.lng, time);
  points.push({
    lat: last.lat,
    lng: last.lng,
    time,
    at,
    hours: 0,
    speed: before?.speed ?? 0,
    twa: before?.twa ?? 0,
    motoring: before?.motoring ?? false,
    keep: 1,
  });
  return routeFigures(points, distanceNm);
}
