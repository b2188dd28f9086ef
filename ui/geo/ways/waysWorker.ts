import type { LatLng } from '../../../common/sphere';
import { answerCalls } from '../../core/workerCalls';
import type { LandMask } from '../land/landMask';
import { type Leg, landOnLeg } from '../land/landOnLeg';
import { adoptLand } from '../land/landTest';
import { type WayOptions, waysRoundLand } from './waysRoundLand';

/** The land comes first, then one passage after another, or legs to be looked over for land. */
export type WaysQuestion =
  { land: LandMask } | { from: LatLng; to: LatLng; options: WayOptions } | { legs: readonly Leg[] };

answerCalls((question: WaysQuestion) => {
  if ('land' in question) adoptLand(question.land);
  else if ('legs' in question) return question.legs.map(([from, to]) => landOnLeg(from, to));
  else return waysRoundLand(question.from, question.to, question.options);
});
