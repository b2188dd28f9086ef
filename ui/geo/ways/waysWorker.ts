import type { LandMask } from '../../../common/land/landMask';
import { type Leg, landOnLeg } from '../../../common/land/landOnLeg';
import { adoptLand } from '../../../common/land/landTest';
import { isNearOpenWater, type WayOptions, waysRoundLand } from '../../../common/land/waysRoundLand';
import type { LatLng } from '../../../common/sphere';
import { answerCalls } from '../../core/workerCalls';

/**
 * A request to the worker. The first one hands over the land data. The others ask for ways between two positions, for the land
 * on legs, or whether a place has access to the open sea.
 */
export type WaysQuestion =
  | { land: LandMask }
  | { from: LatLng; to: LatLng; options: WayOptions }
  | { legs: readonly Leg[] }
  | { place: LatLng };

answerCalls((question: WaysQuestion) => {
  if ('land' in question) adoptLand(question.land);
  else if ('legs' in question) return question.legs.map(([from, to]) => landOnLeg(from, to));
  else if ('place' in question) return isNearOpenWater(question.place);
  else return waysRoundLand(question.from, question.to, question.options);
});
