import { clearanceNm } from '../../../common/land/clearance';
import { isLand, isLandReady, landMask, segmentCrossesLand } from '../../../common/land/landTest';
import type { LatLng } from '../../../common/sphere';
import { ensureLandLoaded } from './loadLand';

/** Whether the land is loaded. The first call loads it. */
function isLandKnown(): boolean {
  if (isLandReady()) return true;
  ensureLandLoaded().catch(() => {}); // tried again at the next check
  return false;
}

/** Whether a position is on land or within some miles of it. Undefined until the land is loaded. */
export const isNearLand = ({ lat, lng }: LatLng, nm: number): boolean | undefined =>
  isLandKnown() ? isLand(lat, lng) || clearanceNm(landMask(), lat, lng, lat, lng, nm) < nm : undefined;

/** Whether a position is on land, with no shore within some miles. False until the land is loaded. */
export const isInland = ({ lat, lng }: LatLng, nm: number): boolean =>
  isLandKnown() && isLand(lat, lng) && clearanceNm(landMask(), lat, lng, lat, lng, nm) >= nm;

/** Whether a straight way leads over land. False until the land is loaded. */
export const leadsOverLand = (from: LatLng, to: LatLng): boolean =>
  isLandKnown() && segmentCrossesLand(from.lat, from.lng, to.lat, to.lng);
