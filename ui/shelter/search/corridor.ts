import { haversineNm, type LatLng, pathLengthNm } from '../../../common/sphere';
import type { RouteForecastAlert } from '../../ahead/danger/routeDanger';
import type { KnownHarbour } from '../../harbours/nearWay/knownHarbours';
import { distanceToSegmentNm } from '../../harbours/pilot/nearbyPois';
import { resampleRouteEveryNm } from '../../planning/routes/alongRoute';
import type { ReachedHarbour } from './shelters';

/** The boat's way along her passage as far as the danger. */
export function lineToDanger(
  { lat, lng }: LatLng,
  moments: readonly (LatLng & { timeMs: number })[],
  { timeMs }: Pick<RouteForecastAlert, 'timeMs'>,
  nowMs: number,
): [LatLng, ...LatLng[]] {
  const ahead = moments.filter((moment) => moment.timeMs > nowMs && moment.timeMs <= timeMs);
  return [{ lat, lng }, ...ahead];
}

/** The harbours within a distance of a line, the nearest to its start first. */
export function shelterCandidatesInCorridor(
  line: readonly LatLng[],
  harbours: readonly KnownHarbour[],
  corridorWidthNm: number,
): KnownHarbour[] {
  const [from] = line;
  if (!from) return [];
  const legs = line.slice(1).map((to, i) => [line[i] as LatLng, to] as const);
  const distanceNm = ({ lat, lng }: LatLng) => haversineNm(from.lat, from.lng, lat, lng);
  const isNear = (harbour: LatLng) =>
    distanceNm(harbour) <= corridorWidthNm ||
    legs.some(([start, end]) => distanceToSegmentNm(harbour, start, end) <= corridorWidthNm);
  return harbours.filter(isNear).sort((a, b) => distanceNm(a) - distanceNm(b));
}

const TURNOFF_SPACING_NM = 5;

/** The harbours within a distance of the way to another one, each with the way that leads along it and turns off there. */
export function harboursPassed(
  { way, distanceNm }: ReachedHarbour,
  harbours: readonly KnownHarbour[],
  withinNm: number,
): ReachedHarbour[] {
  const turnoffs = resampleRouteEveryNm(way, TURNOFF_SPACING_NM);
  return harbours.flatMap((harbour) => {
    const to = { lat: harbour.lat, lng: harbour.lng };
    const offNm = turnoffs.map(({ lat, lng }) => haversineNm(lat, lng, to.lat, to.lng));
    const nearestNm = Math.min(...offNm);
    if (nearestNm > withinNm) return [];
    const wayThere = [...turnoffs.slice(0, offNm.indexOf(nearestNm) + 1), to];
    const passed = { ...harbour, way: wayThere, distanceNm: pathLengthNm(wayThere) };
    return passed.distanceNm < distanceNm ? passed : [];
  });
}
