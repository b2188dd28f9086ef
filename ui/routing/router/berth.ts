import { RAD } from '../../../common/angles';
import { clearanceNm } from '../../../common/land/clearance';
import { landAndDangers } from '../../../common/land/landTest';
import { AT_SEA, type LegMiles, shorePenaltyNm } from '../../../common/land/legCost';
import { osmShores } from '../../../common/land/osmDangers';
import { haversineNm, type LatLng, longitudeDifference, placeOnLeg } from '../../../common/sphere';
import { lengthOf } from './seaCells';

/** The way round land is divided into pieces of this length, to know how far off land each of them is. */
const PIECE_NM = 0.25;

/** A place on the way round land that has less than a mile of room. */
interface Narrows extends LatLng {
  offNm: number;
}

/** How far a leg keeps off land and all dangers, up to the distance from which on there is no penalty. */
function offingOf(from: LatLng, to: LatLng): number {
  const osm = osmShores();
  const offNm = clearanceNm(landAndDangers(), from.lat, from.lng, to.lat, to.lng, AT_SEA.offingNm);
  return osm ? clearanceNm(osm, from.lat, from.lng, to.lat, to.lng, offNm) : offNm;
}

/** The narrow places of a leg. A long one in open water needs a single test. */
function narrowsOn(from: LatLng, to: LatLng): Narrows[] {
  const offNm = offingOf(from, to);
  if (offNm >= AT_SEA.offingNm) return [];
  const middle = placeOnLeg(from, to, 0.5);
  if (haversineNm(from.lat, from.lng, to.lat, to.lng) <= PIECE_NM) return [{ ...middle, offNm }];
  return [...narrowsOn(from, middle), ...narrowsOn(middle, to)];
}

/** Distance from a place to a leg of a few miles. */
function milesToLeg({ lat, lng }: LatLng, from: LatLng, to: LatLng): number {
  const cos = Math.cos(lat * RAD);
  const x = longitudeDifference(lng, from.lng) * 60 * cos;
  const y = (from.lat - lat) * 60;
  const east = longitudeDifference(from.lng, to.lng) * 60 * cos;
  const north = (to.lat - from.lat) * 60;
  const square = east * east + north * north;
  const part = square === 0 ? 0 : Math.max(0, Math.min(1, -(x * east + y * north) / square));
  return lengthOf(x + part * east, y + part * north);
}

/**
 * Returns a function for the penalty in miles of a leg that comes close to land. The closeness that the way round land has there, too, is
 * free: otherwise a boat would sail for hours round skerries through which everybody sails.
 */
export function shorePenaltyBeside(way: readonly LatLng[]): LegMiles {
  let narrows: readonly Narrows[] | undefined;
  const freeNm = (from: LatLng, to: LatLng) => {
    narrows ??= way.slice(1).flatMap((end, i) => narrowsOn(way[i] as LatLng, end));
    let least = AT_SEA.offingNm;
    for (const place of narrows) {
      const isFar = Math.abs(place.lat - from.lat) * 60 > 2 * AT_SEA.offingNm; // the leg is a mile long at most
      if (!isFar) least = Math.min(least, place.offNm + milesToLeg(place, from, to));
    }
    return least;
  };
  return (from, to) => shorePenaltyNm(from, to, offingOf, freeNm, AT_SEA);
}
