import { keepOut } from '../../../common/land/keepOut';
import { foldLongitude, type LatLng } from '../../../common/sphere';
import { HOUR_MS } from '../../../common/utcTime';
import { WEATHER_THRESHOLDS } from '../../weather/alertThresholds';
import type { CycloneAdvisories } from '../../weather/cyclones/cycloneAdvisories';
import type { Judging } from '../departures/judgedDeparture';
import { defaultIsochroneConfig } from '../isochroneConfig';
import { RUN } from './biscayForTests';
import type { PassageJudging } from './judgedPassage';

/** Advisories of that time, which report no cyclone. */
export const noCyclones = (fetchedAt: number): CycloneAdvisories => ({
  run: { cyclones: [], cones: [], forecastTracks: [], pastTracks: [], coasts: [] },
  isWhole: true,
  fetchedAt,
  isOld: false,
  hasFailed: false,
});

/** A cyclone whose cone lies around a place, where it is so many hours after `RUN`. It comes from the west, 10 degrees a day. */
export function cycloneAt({ lat, lng }: LatLng, hour: number) {
  const corners = [-1, 1].flatMap((y) => [-y, y].map((x) => ({ lat: lat + y, lng: lng + x })));
  const position = {
    lat,
    lng,
    timeMs: RUN + hour * HOUR_MS,
    windKn: 80,
    gustKn: 95,
    category: '1',
    development: '',
  };
  const measured = { ...position, timeMs: RUN, lng: foldLongitude(lng - (10 * hour) / 24) };
  const cyclone = { id: 'AL01', name: 'ANA', basin: 'AL', advisoryMs: RUN, towardsDeg: 0, speedKn: 10 };
  const advisories = noCyclones(RUN);
  const run = {
    ...advisories.run,
    cyclones: [{ ...cyclone, positions: [measured, position] }],
    cones: [{ cycloneId: 'AL01', polygons: [[keepOut(corners)]], category: '1' }],
  };
  return { ...advisories, run } as typeof advisories;
}

/** Criteria that speak against no departure: a current forecast, the default limits, no land and no cyclone. */
export const judgingForTests = <Change extends Partial<Judging & PassageJudging>>(
  nowMs: number,
  change?: Change,
) => ({
  objective: 'balanced' as const,
  isClimate: false,
  limits: WEATHER_THRESHOLDS,
  never: defaultIsochroneConfig().safetyLimits,
  zones: [],
  nowMs,
  closed: { affected: [], isChecking: false },
  cyclones: noCyclones(nowMs),
  measured: null,
  ...change,
});
