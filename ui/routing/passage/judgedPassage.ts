import type { MeasuredWeather } from '../../onboard/instruments/useMeasuredWeather';
import type { LandOnRoute } from '../../planning/passage/useLandLegs';
import { allowsAllClear, gustOriginOf, lacksGusts } from '../../weather/at/weatherAt';
import { inMeasuredWeather } from '../departures/inMeasuredWeather';
import { firstReason, type Judging, judgedDeparture } from '../departures/judgedDeparture';
import type { IsochroneDepartureWindow } from '../isochroneResult';
import type { Passage } from './simulatePassage';
import { isPlaceUncertain } from './wayAhead';

/** The criteria for judging the route as drawn. */
export interface PassageJudging extends Omit<Judging, 'isClimate' | 'isOld'> {
  /** The legs that cross land, and whether the route is still being checked for it. */
  land: Pick<LandOnRoute, 'affected' | 'isChecking'>;
  /** The bad weather that the boat measures, whatever the forecast says. */
  measured: MeasuredWeather | null;
}

/** The legs over land that a passage sails. Under way its first leg, from the boat, is led round land. */
export const overLandOn = <Leg extends { legIndex: number }>(
  affected: readonly Leg[],
  { firstLeg, isUnderWay }: Pick<Passage, 'firstLeg' | 'isUnderWay'>,
) => affected.filter(({ legIndex }) => legIndex >= firstLeg + (isUnderWay ? 1 : 0));

/** Whether a part of the passage's forecast is more than a day old. */
export const hasOldWeather = ({ moments }: Passage, nowMs: number): boolean =>
  moments.some(({ weather: { wind, sea, pressure } }) =>
    [wind, gustOriginOf(wind), sea, pressure].some((part) => part && !allowsAllClear(part, nowMs)),
  );

/** Judges the active route as drawn: GO, CAUTION or WAIT. All views take the verdict from here, so that they agree. */
export const judgedPassage = (passage: Passage, judging: PassageJudging): IsochroneDepartureWindow =>
  inMeasuredWeather(judgedByForecast(passage, judging), passage.moments[0], judging.measured, judging.nowMs);

function judgedByForecast(passage: Passage, { land, ...criteria }: PassageJudging): IsochroneDepartureWindow {
  const judging = { ...criteria, isOld: hasOldWeather(passage, criteria.nowMs), isClimate: false };
  const judged = judgedDeparture(passage.outcome, passage.departureMs, judging);
  // A boat at sea can't wait for better weather.
  if (judged.verdict !== 'WAIT' && passage.isBeyondLimits && !passage.isUnderWay)
    return { ...judged, verdict: 'WAIT', reason: 'rough', isBeyondLimits: true };
  if (judged.verdict !== 'GO') return judged;
  // The figures of the route are those of a place every 20 miles. Here every hour counts, as it does for the watch.
  const lacks = (part: 'wind' | 'sea') => passage.moments.some(({ weather }) => !weather[part]);
  const reason = firstReason([
    ['windUnknown', lacks('wind')],
    ['seaUnknown', lacks('sea')],
    ['gustUnknown', passage.moments.some(({ weather }) => lacksGusts(weather, criteria.nowMs))],
    ['overLand', overLandOn(land.affected, passage).length > 0],
    ['landUnchecked', land.isChecking],
    ['noFix', isPlaceUncertain(passage, criteria.nowMs)],
  ]);
  return reason ? { ...judged, verdict: 'CAUTION', reason } : judged;
}
