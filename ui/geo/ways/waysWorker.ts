import type { LatLng } from '../../../common/sphere';
import { answerCalls } from '../../core/workerCalls';
import type { LandMask } from '../land/landMask';
import { adoptLand } from '../land/landTest';
import { isNearOpenWater, type WayOptions, waysRoundLand } from './waysRoundLand';

/** The land comes first, then one passage after another, or whether a place is near the open sea. */
export type WaysQuestion =
  { land: LandMask } | { from: LatLng; to: LatLng; options: WayOptions } | { place: LatLng };

answerCalls((question: WaysQuestion) => {
  if ('land' in question) adoptLand(question.land);
  else if ('place' in question) return isNearOpenWater(question.place);
  else return waysRoundLand(question.from, question.to, question.options);
});
