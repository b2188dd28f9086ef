import type { LandMask } from '../../../common/land/landMask';
import { type Leg, landOnLeg } from '../../../common/land/landOnLeg';
import { adoptLand } from '../../../common/land/landTest';
import { wayByCanal } from '../../../common/land/wayByCanal';
import { isNearOpenWater, type WayOptions, waysRoundLand } from '../../../common/land/waysRoundLand';
import type { LatLng } from '../../../common/sphere';
import { serveCalls } from '../../core/workerCalls';

/**
 * A request to the worker. The first one hands over the land data. The others ask for ways between two positions, for the land
 * on legs, whether water with a way to the open sea is near a place, or for the way through a canal.
 */
export type WaysRequest =
  | { land: LandMask }
  | { from: LatLng; to: LatLng; options: WayOptions }
  | { legs: readonly Leg[] }
  | { place: LatLng }
  | { from: LatLng; to: LatLng; roundNm: number };

serveCalls((request: WaysRequest) => {
  if ('land' in request) adoptLand(request.land);
  else if ('legs' in request) return request.legs.map(([from, to]) => landOnLeg(from, to));
  else if ('place' in request) return isNearOpenWater(request.place);
  else if ('roundNm' in request) return wayByCanal(request.from, request.to, request.roundNm);
  else return waysRoundLand(request.from, request.to, request.options);
});
