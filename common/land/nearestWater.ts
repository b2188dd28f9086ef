import { RAD } from '../angles';
import { foldLongitude, type LatLng } from '../sphere';
import { clearanceNm, TOUCHING_NM } from './clearance';
import { colOf, rowOf } from './landMask';
import { nextGates, type Water, type WaterMesh, watersInCell } from './waterMesh';

/** A position on the water, and in which piece of it. */
export interface Afloat extends LatLng {
  waters: readonly Water[];
}

/** The coarse coast can run up to this far outside of a harbour. */
export const HARBOUR_NM = 12;

/** How far off the shore a way begins, where there is room, and at the least. */
const OFF_SHORE_NM = 0.1;
const ROOM_NM = 0.01;

const roomNm = ({ mask }: WaterMesh, from: LatLng, to: LatLng) =>
  clearanceNm(mask, from.lat, from.lng, to.lat, to.lng, ROOM_NM);

/** Water from which this many gates can be reached is the open sea, not a lagoon. */
const SEA_GATES = 500;

/** Whether a boat has room there, and a way out to sea. */
function isOpen(mesh: WaterMesh, place: Afloat): boolean {
  if (roomNm(mesh, place, place) < ROOM_NM) return false;
  const reached = new Set([place]);
  for (const from of reached) {
    if (reached.size > SEA_GATES) return true;
    for (const to of nextGates(mesh, from)) if (roomNm(mesh, from, to) > TOUCHING_NM) reached.add(to);
  }
  return false;
}

/** Where a parallel at a part of a water's height enters and leaves it. */
function widthAt(water: Water, height: number): { lat: number; west: number; east: number } {
  const { south, north, southWest, southEast, northWest, northEast } = water;
  return {
    lat: south + height * (north - south),
    west: southWest + height * (northWest - southWest),
    east: southEast + height * (northEast - southEast),
  };
}

/** Degrees. A position typed in whole tenths lies on the border of two cells, or a rounding error beyond it. */
const BORDER = 1e-9;

/** The piece of water that a position lies in. */
export function waterAt(mesh: WaterMesh, { lat, lng }: LatLng): Water | undefined {
  return watersInCell(mesh, rowOf(lat), colOf(lng)).find((water) => {
    const height = (lat - water.south) / (water.north - water.south);
    const { west, east } = widthAt(water, height);
    return (
      lat >= water.south - BORDER &&
      lat <= water.north + BORDER &&
      lng >= west - BORDER &&
      lng <= east + BORDER
    );
  });
}

/** The position itself where it is open to the sea, else the nearest water that is; null when there is none near. */
export function nearestWater(mesh: WaterMesh, position: LatLng): Afloat | null {
  const { lat } = position;
  const lng = foldLongitude(position.lng);
  const here = waterAt(mesh, { lat, lng });
  if (here && isOpen(mesh, { lat, lng, waters: [here] })) return { lat, lng, waters: [here] };

  const milesEast = 60 * Math.cos(lat * RAD);
  const near: { nm: number; place: Afloat }[] = [];
  for (let row = rowOf(lat - HARBOUR_NM / 60); row <= rowOf(lat + HARBOUR_NM / 60); row++)
    for (let col = colOf(lng - HARBOUR_NM / milesEast); col <= colOf(lng + HARBOUR_NM / milesEast); col++) {
      const turn = Math.floor(col / 3600) * 360;
      for (const water of watersInCell(mesh, row, col - turn * 10)) {
        const abeam = (lat - water.south) / (water.north - water.south);
        for (const height of [0.05, 0.25, 0.5, 0.75, 0.95, Math.max(0.05, Math.min(0.95, abeam))]) {
          const { lat: y, west, east } = widthAt(water, height);
          const off = Math.min((east - west) / 2, OFF_SHORE_NM / milesEast);
          const x = Math.max(west + turn + off, Math.min(east + turn - off, lng));
          const nm = Math.hypot((y - lat) * 60, (x - lng) * milesEast);
          if (nm <= HARBOUR_NM) near.push({ nm, place: { lat: y, lng: foldLongitude(x), waters: [water] } });
        }
      }
    }
  near.sort((a, b) => a.nm - b.nm);
  return near.find(({ place }) => isOpen(mesh, place))?.place ?? null;
}
