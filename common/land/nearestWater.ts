import { RAD } from '../angles';
import { foldLongitude, type LatLng } from '../sphere';
import { clearanceNm, TOUCHING_NM } from './clearance';
import { lakeAt } from './lakes';
import { colOf, rowOf } from './landMask';
import { nextGates, type Water, type WaterMesh, watersInCell } from './waterMesh';

/** A position on the water with the pieces of the water mesh that it lies in. */
export interface Afloat extends LatLng {
  waters: readonly Water[];
}

/** Search radius: the coarse coastline puts harbours up to this far inland. */
export const HARBOUR_NM = 12;
const REACHES_NM = [1, 4, HARBOUR_NM];

/** Preferred distance from the shore at which a route begins. */
const OFF_SHORE_NM = 0.1;
/** Minimum distance from the shore at which a route can begin. */
const MIN_ROOM_NM = 0.01;

const roomNm = ({ mask }: WaterMesh, from: LatLng, to: LatLng) =>
  clearanceNm(mask, from.lat, from.lng, to.lat, to.lng, MIN_ROOM_NM);

/**
 * A gate connects two pieces of the water mesh. Water from which more gates than this can be reached is open sea, not a lagoon.
 */
const SEA_GATES = 500;
/** The same for lakes. */
const LAKE_GATES = 50;

/** Whether a boat has room at a position and can get out to the open sea, or the open lake. */
function isOpen(mesh: WaterMesh, place: Afloat): boolean {
  if (roomNm(mesh, place, place) < MIN_ROOM_NM) return false;
  const reached = new Set([place]);
  const enough = lakeAt(mesh.mask, place) ? LAKE_GATES : SEA_GATES;
  for (const from of reached) {
    if (reached.size > enough) return true;
    for (const to of nextGates(mesh, from)) if (roomNm(mesh, from, to) > TOUCHING_NM) reached.add(to);
  }
  return false;
}

/** West and east limits of a piece of water at a fraction of its height, from 0 in the south to 1. */
function widthAt(water: Water, height: number): { lat: number; west: number; east: number } {
  const { south, north, southWest, southEast, northWest, northEast } = water;
  return {
    lat: south + height * (north - south),
    west: southWest + height * (northWest - southWest),
    east: southEast + height * (northEast - southEast),
  };
}

/** Tolerance in degrees: a position in whole tenths lies on the border of two cells, or beyond it by a rounding error. */
const BORDER = 1e-9;

/** The piece of water that contains a position. */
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

/**
 * Returns the position itself if it is on water with a way to the sea, else the nearest position that is; null when there is
 * none within `HARBOUR_NM`. With `lake`, only positions on that lake count, or those at sea when it is null.
 */
export function nearestWater(mesh: WaterMesh, position: LatLng, lake?: number | null): Afloat | null {
  const { lat } = position;
  const lng = foldLongitude(position.lng);
  const waterHere = waterAt(mesh, { lat, lng });
  const isRightWater = (place: LatLng) => lake === undefined || lakeAt(mesh.mask, place) === lake;
  if (waterHere && isRightWater(position) && isOpen(mesh, { lat, lng, waters: [waterHere] }))
    return { lat, lng, waters: [waterHere] };

  // Most find water close by, and needn't look at a whole archipelago.
  let searchedNm = -1;
  for (const reachNm of REACHES_NM) {
    const places = placesAround(mesh, { lat, lng }, searchedNm, reachNm);
    const found = places.find((place) => isRightWater(place) && isOpen(mesh, place));
    if (found) return found;
    searchedNm = reachNm;
  }
  return null;
}

/** Positions on the water that lie farther than `overNm` from another and up to `reachNm`, the nearest first. */
function placesAround(mesh: WaterMesh, { lat, lng }: LatLng, overNm: number, reachNm: number): Afloat[] {
  const milesEast = 60 * Math.cos(lat * RAD);
  const near: { nm: number; place: Afloat }[] = [];
  for (let row = rowOf(lat - reachNm / 60); row <= rowOf(lat + reachNm / 60); row++)
    for (let col = colOf(lng - reachNm / milesEast); col <= colOf(lng + reachNm / milesEast); col++) {
      const turn = Math.floor(col / 3600) * 360; // beyond 180°: the 3600 columns of 0.1° start again
      for (const water of watersInCell(mesh, row, col - turn * 10)) {
        // Tries some heights of the piece of water, and the one level with the position.
        const abeam = (lat - water.south) / (water.north - water.south);
        for (const height of [0.05, 0.25, 0.5, 0.75, 0.95, Math.max(0.05, Math.min(0.95, abeam))]) {
          const { lat: y, west, east } = widthAt(water, height);
          const off = Math.min((east - west) / 2, OFF_SHORE_NM / milesEast);
          const x = Math.max(west + turn + off, Math.min(east + turn - off, lng));
          const nm = Math.hypot((y - lat) * 60, (x - lng) * milesEast);
          if (nm > overNm && nm <= reachNm)
            near.push({ nm, place: { lat: y, lng: foldLongitude(x), waters: [water] } });
        }
      }
    }
  return near.sort((a, b) => a.nm - b.nm).map(({ place }) => place);
}
