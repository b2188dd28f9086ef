import { WEATHER_THRESHOLDS } from '../../weather/alertThresholds';
import type { CycloneAdvisories } from '../../weather/cyclones/cycloneAdvisories';
import type { Judging } from '../departures/judgedDeparture';
import { defaultIsochroneConfig } from '../isochroneConfig';
import type { PassageJudging } from './judgedPassage';

/** Advisories of that time, which report no cyclone. */
export const noCyclones = (fetchedAt: number): CycloneAdvisories => ({
  run: { cyclones: [], cones: [], forecastTracks: [], pastTracks: [], coasts: [] },
  isWhole: true,
  fetchedAt,
  isOld: false,
  hasFailed: false,
});

/** Criteria that speak against no departure: a current forecast, the default limits, no land and no cyclone. */
export const judgingForTests = <Change extends Partial<Judging & PassageJudging>>(
  nowMs: number,
  change?: Change,
) => ({
  objective: 'balanced' as const,
  isClimate: false,
  isOld: false,
  limits: WEATHER_THRESHOLDS,
  never: defaultIsochroneConfig().safetyLimits,
  zones: [],
  nowMs,
  closed: { affected: [], isChecking: false },
  cyclones: noCyclones(nowMs),
  measured: null,
  ...change,
});
