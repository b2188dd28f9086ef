import { clearanceNm } from '../../common/land/clearance';
import { landMaskOf } from '../../common/land/landBlock';
import { isLandIn, type LandMask } from '../../common/land/landMask';
import { sortShores } from '../../common/land/shoresByBlock';
import { foldLongitude } from '../../common/sphere';

type Shore = Float64Array;

/** An islet so near to another may be the same, a little out of place. */
const SAME_NM = 0.1;
/** An island is missing when more than this part of its corners lies out in the water, */
const MIN_AT_SEA = 0.1;
/** and less than this part on land. Otherwise the land has it, and more precisely than the coarse shores of islands in lagoons. */
const MAX_ASHORE = 1 / 3;

/** The older coastline has no island farther out of place. */
const MAX_SHIFT_NM = 3;
/** Land closer to the middle of an island is that island. */
const LONELY_NM = 0.9;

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
export function islandsMissingIn(land: readonly Shore[], islands: readonly Shore[]): Shore[] {
  const mask = maskOf(land);
  const isAshore = (lat: number, lng: number) => isLandIn(mask, lat, lng);
  const isAtSea = (lat: number, lng: number) =>
    !isAshore(lat, lng) && clearanceNm(mask, lat, lng, lat, lng, 1.1 * SAME_NM) > SAME_NM;
  return islands.filter(
    (shore) => partOf(shore, isAtSea) > MIN_AT_SEA && partOf(shore, isAshore) < MAX_ASHORE,
  );
}

/** The islands of an older coastline that are missing in the land, and lie so far from all true shores that none can be theirs. */
export function lonelyIslands(
  land: readonly Shore[],
  trueLand: readonly Shore[],
  islands: readonly Shore[],
): Shore[] {
  const [mask, trueMask] = [maskOf(land), maskOf(trueLand)];
  return islands.filter((shore) => {
    const opposite = (shore.length >> 2) * 2;
    const lat = ((shore[1] as number) + (shore[opposite + 1] as number)) / 2;
    const lng = foldLongitude(((shore[0] as number) + (shore[opposite] as number)) / 2);
    const isClear = (of: LandMask, nm: number) =>
      !isLandIn(of, lat, lng) && clearanceNm(of, lat, lng, lat, lng, nm) === nm;
    return (
      isClear(trueMask, MAX_SHIFT_NM) &&
      isClear(mask, LONELY_NM) &&
      partOf(shore, (lat, lng) => isLandIn(mask, lat, lng)) === 0
    );
  });
}
