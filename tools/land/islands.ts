import { RAD } from '../../common/angles';
import { clearanceNm } from '../../common/land/clearance';
import { landMaskOf } from '../../common/land/landBlock';
import { isLandIn, type LandMask } from '../../common/land/landMask';
import { sortShores } from '../../common/land/shoresByBlock';
import { foldLongitude, type LatLng } from '../../common/sphere';
import { areaKm2 } from './shores';

type Shore = Float64Array;

/** An islet so near to another may be the same, a little out of place. */
const SAME_NM = 0.1;
/** An island is missing when more than this part of its corners lies out in the water, */
const MIN_AT_SEA = 0.1;
/** and less than this part on land. */
const MAX_ASHORE = 1 / 3;

/** The older coastline has no island farther out of place. */
const MAX_SHIFT_NM = 3;
/** An older island this close to a true one, and not far smaller, stands for it. */
const STANDS_FOR_NM = 0.5;
const MIN_PART = 1 / 4;
/** Two islands are of like size when neither is more than so many times larger. */
const LIKE_SIZE = 2;

/** The part of a shore's corners for which something holds. */
function partOf(shore: Shore, holds: (lat: number, lng: number) => boolean): number {
  let count = 0;
  for (let i = 2; i < shore.length; i += 2)
    if (holds(shore[i + 1] as number, foldLongitude(shore[i] as number))) count++;
  return count / (shore.length / 2 - 1);
}

const maskOf = (shores: readonly Shore[]): LandMask =>
  landMaskOf(sortShores(shores.map((shore) => Float32Array.from(shore))));

/** The islands that other land lacks, or has in another place. */
export function islandsMissingIn(
  land: readonly Shore[],
  islands: readonly Shore[],
  maxAshore = MAX_ASHORE,
): Shore[] {
  const mask = maskOf(land);
  const isAshore = (lat: number, lng: number) => isLandIn(mask, lat, lng);
  const isAtSea = (lat: number, lng: number) =>
    !isAshore(lat, lng) && clearanceNm(mask, lat, lng, lat, lng, 1.1 * SAME_NM) > SAME_NM;
  return islands.filter(
    (shore) => partOf(shore, isAtSea) > MIN_AT_SEA && partOf(shore, isAshore) < maxAshore,
  );
}

interface Island extends LatLng {
  km2: number;
}

function islandOf(shore: Shore): Island {
  let [south, west, north, east] = [90, 720, -90, -720];
  for (let i = 0; i < shore.length; i += 2) {
    const [lng, lat] = [shore[i] as number, shore[i + 1] as number];
    [south, north] = [Math.min(south, lat), Math.max(north, lat)];
    [west, east] = [Math.min(west, lng), Math.max(east, lng)];
  }
  return { lat: (south + north) / 2, lng: (west + east) / 2, km2: Math.abs(areaKm2(shore)) };
}

const isWithin = (nm: number, a: LatLng, b: LatLng) =>
  Math.abs(a.lat - b.lat) * 60 <= nm &&
  60 * Math.hypot(a.lat - b.lat, foldLongitude(a.lng - b.lng) * Math.cos(a.lat * RAD)) <= nm;

const areAlike = (a: Island, b: Island) => a.km2 < LIKE_SIZE * b.km2 && b.km2 < LIKE_SIZE * a.km2;

/**
 * Those of some islands, which the true coast lacks, that are no true one out of place. They are that when a true island of like size lies
 * near that no other of the `older` ones stands for.
 */
export function onlyOlder(
  missing: readonly Shore[],
  older: readonly Shore[],
  coast: readonly Shore[],
): Shore[] {
  if (missing.length === 0) return [];
  const [olderIslands, trueIslands] = [older.map(islandOf), coast.map(islandOf)];
  return missing.filter((shore) => {
    const island = islandOf(shore);
    const isOther = (known: Island) => known.lat !== island.lat || known.lng !== island.lng;
    return !trueIslands.some(
      (real) =>
        areAlike(island, real) &&
        isWithin(MAX_SHIFT_NM, island, real) &&
        !olderIslands.some(
          (known) =>
            known.km2 > MIN_PART * real.km2 && isWithin(STANDS_FOR_NM, known, real) && isOther(known),
        ),
    );
  });
}
