import { closedStretches, type Leg } from '../../../common/land/closedStretches';
import type { Danger } from '../../../common/land/dangers';
import { addOsmDangers } from '../../../common/land/osmDangers';
import { wayByCanal } from '../../../common/land/wayByCanal';
import { waysRoundDangers } from '../../../common/land/waysRoundDangers';
import { isNearOpenWater, type WayOptions } from '../../../common/land/waysRoundLand';
import type { LatLng } from '../../../common/sphere';
import { readOsmDangers } from './readOsmDangers';

/**
 * A request for ways between two positions, for what closes legs, whether water with a way to the open sea is near a place, for the
 * way through a canal, or for the dangers in an answer of OpenStreetMap. `dangers` are new ones to keep clear of, from the place
 * `first` of the page's list.
 */
export type WaysRequest =
  | { from: LatLng; to: LatLng; options: WayOptions }
  | { legs: readonly Leg[] }
  | { place: LatLng }
  | { from: LatLng; to: LatLng; roundNm: number }
  | { osmAnswer: string }
  | { dangers: readonly Danger[]; first: number };

/** Answers a request in this thread, in which the land must be loaded. */
export function answerRequest(request: WaysRequest) {
  if ('dangers' in request) return addOsmDangers(request.dangers, request.first);
  if ('osmAnswer' in request) return readOsmDangers(request.osmAnswer);
  if ('legs' in request) return request.legs.map(([from, to]) => closedStretches(from, to));
  if ('place' in request) return isNearOpenWater(request.place);
  if ('roundNm' in request) return wayByCanal(request.from, request.to, request.roundNm);
  return waysRoundDangers(request.from, request.to, request.options);
}
