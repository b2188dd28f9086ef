import { clearanceNm } from '../../common/land/clearance';
import { buildLandMask, isLandIn, type LandMask } from '../../common/land/landMask';
import { foldLongitude } from '../../common/sphere';

type Shore = Float64Array;

/** An islet so near to another may be the same, a little out of place. */
const SAME_NM = 0.1;
/** An island is missing when more than this part of its corners lies out in the water. */
const MIN_PART = 0.1;

/** The part of a shore's corners for which something holds. */
function partOf(shore: Shore, holds: (lat: number, lng: number) => boolean): number {
  let count = 0;
  for (let i = 2; i < shore.length; i += 2)
    if (holds(shore[i + 1] as number, foldLongitude(shore[i] as number))) count++;
  return count / (shore.length / 2 - 1);
}

function maskOf(shores: readonly Shore[]): LandMask {
  const mask = buildLandMask(shores.map((shore) => Float32Array.from(shore)));
  return { ...mask, blocksWithDangers: mask.blocks };
}

/** The islands that other land lacks, or has in another place. */
export function islandsMissingIn(land: readonly Shore[], islands: readonly Shore[]): Shore[] {
  const mask = maskOf(land);
  const isAtSea = (lat: number, lng: number) =>
    !isLandIn(mask, lat, lng) && clearanceNm(mask, lat, lng, lat, lng, 1.1 * SAME_NM) > SAME_NM;
  return islands.filter((shore) => partOf(shore, isAtSea) > MIN_PART);
}
