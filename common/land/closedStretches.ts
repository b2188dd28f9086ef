import { haversineNm, type LatLng, placeOnLeg } from '../sphere';
import { isThroughCanal } from './canals';
import { chartedDangersOn, chartedShores } from './chartedDangers';
import { type Danger, dangersOn } from './dangers';
import { QUAY_NM, TOWN_NM } from './inlandEnds';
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
function dangerAt(place: LatLng, find = dangersOn): Pick<ClosedStretch, 'danger'> {
  const [danger] = find([place, place]);
  return danger ? { danger: { name: danger.name, kind: danger.kind } } : {};
}

/** The stretches over charted dangers, without the breakwaters of the harbours at its ends, whose positions are rarely those of berths. */
function chartedStretches(start: LatLng, end: LatLng): ClosedStretch[] {
  const shores = chartedShores();
  if (!shores) return [];
  const quay = QUAY_NM / haversineNm(start.lat, start.lng, end.lat, end.lng);
  return landStretches(shores, start, end)
    .map(({ from, to }) => ({
      from,
      to,
      ...dangerAt(placeOnLeg(start, end, (from + to) / 2), chartedDangersOn),
    }))
    .filter(
      ({ from, to, danger }) => danger && (danger.kind !== 'breakwater' || (from > quay && to < 1 - quay)),
    );
}

/**
 * Returns the stretches of a leg that cross land, dams, low bridges, reefs, banks or charted dangers. Ignores canals, and the stretch between a harbour
 * and the sea, because the coarse coastline has both on land.
 */
export function closedStretches(start: LatLng, end: LatLng): ClosedStretch[] {
  const isHarbour = (stretch: ClosedStretch) =>
    (stretch.from === 0 && isAtHarbour(start, placeOnLeg(start, end, stretch.to), stretch)) ||
    (stretch.to === 1 && isAtHarbour(end, placeOnLeg(start, end, stretch.from), stretch));
  const stretches = landStretches(landAndDangers(), start, end)
    .map(({ from, to }) => ({ from, to, ...dangerAt(placeOnLeg(start, end, (from + to) / 2)) }))
    .filter((stretch) => !isHarbour(stretch));
  return isThroughCanal(start, end, stretches) ? [] : [...stretches, ...chartedStretches(start, end)];
}
