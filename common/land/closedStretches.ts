import { haversineNm, type LatLng, placeOnLeg } from '../sphere';
import { isThroughCanal } from './canals';
import { type Danger, dangersOn } from './dangers';
import { TOWN_NM } from './inlandEnds';
import { landAndDangers } from './landTest';
import { nearestWater } from './nearestWater';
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

/** Whether a harbour is left or entered where a leg meets the shore: there, and not across its island, is the nearest water. */
function isAtHarbour(harbour: LatLng, shore: LatLng, { danger }: ClosedStretch): boolean {
  // Any other position within a reef or bank is no town, but a mistake.
  if (danger && !isPort(harbour)) return false;
  const water = nearestWater(waterMesh(), harbour);
  if (!water) return false;
  const inlandNm = haversineNm(harbour.lat, harbour.lng, water.lat, water.lng);
  const besideNm = haversineNm(shore.lat, shore.lng, water.lat, water.lng);
  return (inlandNm <= TOWN_NM || isPort(harbour)) && besideNm <= inlandNm + BESIDE_NM;
}

/** The danger that a place lies in. */
function dangerAt(place: LatLng): Pick<ClosedStretch, 'danger'> {
  const [danger] = dangersOn([place, place]);
  return danger ? { danger: { name: danger.name, kind: danger.kind } } : {};
}

/**
 * Returns the stretches of a leg that cross land, dams, low bridges, reefs or banks. Ignores canals, and the stretch between a harbour
 * and the sea, because the coarse coastline has both on land.
 */
export function closedStretches(start: LatLng, end: LatLng): ClosedStretch[] {
  const isHarbour = (stretch: ClosedStretch) =>
    (stretch.from === 0 && isAtHarbour(start, placeOnLeg(start, end, stretch.to), stretch)) ||
    (stretch.to === 1 && isAtHarbour(end, placeOnLeg(start, end, stretch.from), stretch));
  const stretches = landStretches(landAndDangers(), start, end)
    .map(({ from, to }) => ({ from, to, ...dangerAt(placeOnLeg(start, end, (from + to) / 2)) }))
    .filter((stretch) => !isHarbour(stretch));
  return isThroughCanal(start, end, stretches) ? [] : stretches;
}
