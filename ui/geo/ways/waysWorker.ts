import { closedStretches, type Leg } from '../../../common/land/closedStretches';
import type { LandMask } from '../../../common/land/landMask';
import { adoptLand } from '../../../common/land/landTest';
import { wayByCanal } from '../../../common/land/wayByCanal';
import { isNearOpenWater, type WayOptions, waysRoundLand } from '../../../common/land/waysRoundLand';
import type { LatLng } from '../../../common/sphere';
import { receiveSlice, type Slice } from '../../core/arraysInSlices';
import { serveCalls } from '../../core/workerCalls';

/**
 * A request to the worker. First it gets the land data, in slices. The others ask for ways between two positions, for the land
 * on legs, whether water with a way to the open sea is near a place, or for the way through a canal.
 */
export type WaysRequest =
  | { slice: Slice }
  | 'land is complete'
  | { from: LatLng; to: LatLng; options: WayOptions }
  | { legs: readonly Leg[] }
  | { place: LatLng }
  | { from: LatLng; to: LatLng; roundNm: number };

const land: Parameters<typeof receiveSlice>[0] = {};
let completeLand = () => {};
const landIsComplete = new Promise<void>((resolve) => {
  completeLand = resolve;
});

serveCalls(async (request: WaysRequest) => {
  if (request === 'land is complete') {
    adoptLand(land as unknown as LandMask);
    return completeLand();
  }
  if ('slice' in request) return receiveSlice(land, request.slice);
  await landIsComplete;
  if ('legs' in request) return request.legs.map(([from, to]) => closedStretches(from, to));
  if ('place' in request) return isNearOpenWater(request.place);
  if ('roundNm' in request) return wayByCanal(request.from, request.to, request.roundNm);
  return waysRoundLand(request.from, request.to, request.options);
});
