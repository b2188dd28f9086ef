/*
 * Feeds uniform days of log entries to the learner and checks which speeds change in the resulting
 * record. Each test overrides a few fields of a day sailed with the wind abeam, so a changed
 * result can be traced to those fields. Entries are first filtered and corrected for current and
 * waves, then summed per table cell, and blended with the base speeds. Passing an earlier result
 * back in continues that record.
 */
import { expect, test } from 'vitest';
import { RAD } from '../../../../common/angles';
import { BUILTIN_POLARS } from '../builtinPolars';
import { type Polar, polarSpeed } from '../polar';
import { waveSpeedFactorModel } from '../waveDerating';
import { learnPolarFromCrossing } from './learnPolar';
import type { SailedEntry } from './polarSamples';

const cruiser = BUILTIN_POLARS[0] as Polar;
const learn = (entries: SailedEntry[], before: Parameters<typeof learnPolarFromCrossing>[2] = null) =>
  learnPolarFromCrossing({ sessionId: 'session-1', entries }, cruiser, before, 0);

/** A day of half-hourly log entries in 12 kn of north wind, in flat water without current. */
const day = (entry: (i: number) => Partial<SailedEntry>): SailedEntry[] =>
  Array.from({ length: 48 }, (_, i) => ({
    heading: 90,
    speedKts: 6,
    windSpeed: 12,
    windDir: 0,
    waveHeight: 0,
    currentSpeed: 0,
    currentDir: 0,
    ...entry(i),
  }));

test('entries on alternate tacks change the speed at 45°, and not the one into the wind', () => {
  // Headings 45° and 315° are both 45° off a north wind, so all 48 entries land in one row. That
  // is more than the 5 at which the observed mean fully replaces the base speed.
  const beat = learn(day((i) => ({ heading: i % 2 ? 45 : 315, speedKts: 5 })));
  expect(beat).toMatchObject({ totalObservations: 48, crossings: ['session-1'] });
  expect(polarSpeed(beat as Polar, 45, 12)).toBeCloseTo(5);
  expect(beat?.speeds[0]).toEqual(cruiser.speeds[0]);
});

test('a beat at 37°, between two rows of the table, teaches no higher speed made good than was logged', () => {
  // 37° is nearer to 30° than to 45°, so the row for 30° takes these entries. Storing the raw 5 kn
  // there would make good 5 · cos 30° = 4.33 kn, more than the logged 5 · cos 37° = 3.99 kn.
  const beat = learn(day((i) => ({ heading: i % 2 ? 37 : 323, speedKts: 5 }))) as Polar;
  const madeGood = [30, 33, 37, 41, 45].map((twa) => polarSpeed(beat, twa, 12) * Math.cos(twa * RAD));
  expect(Math.max(...madeGood)).toBeLessThan(5 * Math.cos(37 * RAD));
});

test.each([
  { what: 'under engine', entry: { isUnderEngine: true } },
  { what: 'without a measured wind', entry: { windFrom: 'forecast' } },
  { what: 'in more wind than the table has', entry: { windSpeed: 45 } },
  { what: 'straight into the wind', entry: { heading: 10, speedKts: 5 } },
  { what: 'at twice the possible speed', entry: { speedKts: 14 } },
  { what: 'at anchor in a stream', entry: { speedKts: 0.1, speedThroughWater: 3 } },
  { what: 'in an unknown current', entry: { currentSpeed: null } },
  { what: 'in unknown waves', entry: { waveHeight: null } },
])('entries $what are ignored', ({ entry }) => {
  // Null means that no entry was left. The 14 kn are refused by their ratio to the polar, 14 / 6.8
  // = 2.06, which is above the limit of 2.
  expect(learn(day(() => entry))).toBeNull();
});

test.each([
  { from: 'fair', current: { currentSpeed: 2, currentDir: 90 }, speedKts: 8 },
  { from: 'foul', current: { currentSpeed: 2, currentDir: 270 }, speedKts: 4 },
  { from: 'cross', current: { currentSpeed: 2, currentDir: 0 }, speedKts: Math.hypot(6, 2) },
])('a $from current of 2 kn is removed from the boat speed', ({ current, speedKts }) => {
  // On heading 90° the three cases give 8 − 2, 4 + 2 and √(40 − 4), each 6 kn through the water.
  expect(polarSpeed(learn(day(() => ({ ...current, speedKts }))) as Polar, 90, 12)).toBeCloseTo(6);
});

test('speed that is lost in waves goes into the wave table, and not into the polar', () => {
  const keeps = waveSpeedFactorModel(2, 9, 90);
  const swell = { waveHeight: 2, wavePeriod: 9, waveDirection: 0, speedKts: 6 * keeps };
  const once = learn(day(() => swell));
  const again = learn(
    day(() => swell),
    once,
  );
  // The second pass corrects its entries with the wave table learned in the first, so an error
  // there would show up here as a drift from 6 kn.
  expect(polarSpeed(again as Polar, 90, 12)).toBeCloseTo(6, 2);
  expect(again?.waveDerating.totalObservations).toBe(96);
  expect(again?.waveDerating.ratios[3]?.[2]?.[2]).toBeCloseTo(keeps, 2); // 2 m, 9 s, from abeam
});

// One observation of the 5 needed for full weight counts 1 / 5, which gives 6.6 kn here.
test('one observation moves the speed in the polar by a fifth of the difference', () => {
  const [entry] = day(() => ({ speedKts: 5.8 }));
  // With the wind abeam at 12 kn, the cruiser's polar has 6.8 kn.
  expect(learn([entry as SailedEntry])?.speeds[5]?.[3]).toBeCloseTo(6.8 * 0.8 + 5.8 * 0.2);
});
