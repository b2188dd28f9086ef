import type { LatLng } from '../../../common/sphere';
import { answerCalls } from '../../core/workerCalls';
import type { LandMask } from '../land/landMask';
import { adoptLand } from '../land/landTest';
import { type WayOptions, waysRoundLand } from './waysRoundLand';

/** The land comes first, then one passage after another. */
export type WaysQuestion = { land: LandMask } | { from: LatLng; to: LatLng; options: WayOptions };

answerCalls((question: WaysQuestion) => {
  if ('land' in question) adoptLand(question.land);
  else return waysRoundLand(question.from, question.to, question.options);
});
