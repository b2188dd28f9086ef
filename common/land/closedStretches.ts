import { haversineNm, type LatLng, placeOnLeg } from '../sphere';
import { isThroughCanal } from './canals';
import { type Danger, dangersOn } from './dangers';
import { OFF_HARBOUR_NM, QUAY_NM, TOWN_NM } from './inlandEnds';
import { landAndDangers } from './landTest';
import { HARBOUR_NM, nearestWater } from './nearestWater';
import { osmDangersOn, osmShores } from './osmDangers';
import { isPort } from './ports';
import { landStretches } from './shoresNear';
import { waterMesh } from './waterMesh';

export type Leg = readonly [from: LatLng, to: LatLng];

/** A stretch of a leg, as fractions of its length from 0 to 1. */
export interface Stretch {
  from: number;
  to: number;
}

/** A stretch of a leg on land, or over something else that stops a yacht. */
export interface ClosedStretch extends Stretch {
  danger?: Pick<Danger, 'name' | 'kind'>;
}

/** A leg may reach the water so much farther from a harbour than the nearest water is. */
const BESIDE_NM = 0.25;

/**
 * Whether a stretch of a leg, from `near` to `far`, lies between a harbour and the sea. The leg meets the shore there, and not across the
 * harbour's island, where the nearest water is. Islets and moles can lie between the harbour and that water.
 */
function isAtHarbour(harbour: LatLng, near: LatLng, far: LatLng, { danger }: ClosedStretch): boolean {
  const milesTo = ({ lat, lng }: LatLng) => haversineNm(harbour.lat, harbour.lng, lat, lng);
  const isInside = milesTo(near) === 0;
  // Any other position within a reef or bank is no town, but a mistake.
  if (isInside ? danger && !isPort(harbour) : milesTo(far) > HARBOUR_NM) return false;
  const water = nearestWater(waterMesh(), harbour);
  if (!water) return false;
  const inlandNm = milesTo(water);
  if (!isInside && (inlandNm === 0 || milesTo(far) > inlandNm + OFF_HARBOUR_NM)) return false;
  const besideNm = haversineNm(far.lat, far.lng, water.lat, water.lng);
  return (inlandNm <= TOWN_NM || isPort(harbour)) && besideNm <= inlandNm + BESIDE_NM;
}

/** The danger that a place lies in, be it in a reef's lagoon; undefined for a harbour. Ways from there begin outside. */
export const dangerAround = (place: LatLng): Danger | undefined =>
  isPort(place) ? undefined : dangersOn([place, place])[0];

/** The danger that a place lies in. */
function dangerAt(place: LatLng, find = dangersOn): Pick<ClosedStretch, 'danger'> {
  const [danger] = find([place, place]);
  return danger ? { danger: { name: danger.name, kind: danger.kind } } : {};
}

/** The stretches over OpenStreetMap’s dangers, without breakwaters near the ends: harbours’ positions are rarely those of berths. */
function osmStretches(start: LatLng, end: LatLng): ClosedStretch[] {
  const shores = osmShores();
  if (!shores) return [];
  const quay = QUAY_NM / haversineNm(start.lat, start.lng, end.lat, end.lng);
  return landStretches(shores, start, end)
    .map(({ from, to }) => ({
      from,
      to,
      ...dangerAt(placeOnLeg(start, end, (from + to) / 2), osmDangersOn),
    }))
    .filter(
      ({ from, to, danger }) => danger && (danger.kind !== 'breakwater' || (from > quay && to < 1 - quay)),
    );
}

/**
 * Returns the stretches of a leg that cross land, dams, low bridges, reefs, banks or OpenStreetMap’s dangers. Ignores canals, and the
 * stretch between a harbour and the sea, because the coarse coastline has both on land.
 */
export function closedStretches(start: LatLng, end: LatLng): ClosedStretch[] {
  const isHarbour = (stretch: ClosedStretch) => {
    const [first, last] = [placeOnLeg(start, end, stretch.from), placeOnLeg(start, end, stretch.to)];
    return isAtHarbour(start, first, last, stretch) || isAtHarbour(end, last, first, stretch);
  };
  const stretches = landStretches(landAndDangers(), start, end)
    .map(({ from, to }) => ({ from, to, ...dangerAt(placeOnLeg(start, end, (from + to) / 2)) }))
    .filter((stretch) => !isHarbour(stretch));
  return isThroughCanal(start, end, stretches) ? [] : [...stretches, ...osmStretches(start, end)];
}
