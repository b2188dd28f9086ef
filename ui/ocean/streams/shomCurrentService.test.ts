/*
 * Checks the predicted tide at Brest, and the streams derived from it, against the known behaviour
 * of real channels. The tests of the Goulet and the Raz count their hours from the high water that
 * `brestTideAt` finds, so they depend on that tide being right.
 */
import { expect, test } from 'vitest';
import { HOUR_MS } from '../../../common/utcTime';
import { brestTideAt } from './brestTide';
import { getShomCurrentAt, getShomTidalCurrents } from './shomCurrentService';

/** A spring tide of 2015: high water at Brest at 16:50 UTC, and 7.3 m of range. */
const SPRINGS = Date.parse('2015-03-21T18:00Z');

test('high water and range at Brest agree with the tide tables', () => {
  const { highMs, rangeM } = brestTideAt(SPRINGS);
  expect(Math.abs(highMs - Date.parse('2015-03-21T16:50Z'))).toBeLessThan(10 * 60_000);
  expect(rangeM).toBeCloseTo(7.3, 0);
});

test('the stream runs into the Goulet de Brest while the tide rises there, and out while it falls', () => {
  const { highMs } = brestTideAt(SPRINGS);
  const goulet = (hours: number) => getShomCurrentAt(48.34, -4.6, highMs + hours * HOUR_MS);
  for (const hours of [-5, -3, -1]) expect(goulet(hours)?.direction).toBe(90);
  for (const hours of [1, 3, 5]) expect(goulet(hours)?.direction).toBe(270);
  // Rates grow with the range: about 7.3 / 5.6 = 1.3 times the 4.5 knots of mean springs.
  expect(goulet(-3)?.speed).toBeGreaterThan(4.5); // more than at mean springs
});

test('the Raz de Sein is slack half an hour before high water at Brest and 5½ hours after it', () => {
  const { highMs } = brestTideAt(SPRINGS);
  const raz = (hours: number) => getShomCurrentAt(48.03, -4.77, highMs + hours * HOUR_MS)?.speed ?? NaN;
  // The flood peaks 8.7 h after high water, with slack a quarter of a tide (3.1 h) either side: at
  // 5.6 h, and at 11.8 h, which is 0.6 h before the next high water.
  for (const slack of [-0.5, 5.5]) expect(raz(slack)).toBeLessThan(0.5);
  expect(raz(-3.4)).toBeGreaterThan(6);
});

test('a place has the stream of a channel within five miles; the list for its day has more distant channels too, and ends at 23:30 UTC', () => {
  // A minute of latitude is a mile, so these places lie 4.9 and 5.1 miles north of the channel.
  expect(getShomCurrentAt(49.725 + 4.9 / 60, -1.953, SPRINGS)?.station).toBe('Raz Blanchard');
  expect(getShomCurrentAt(49.725 + 5.1 / 60, -1.953, SPRINGS)).toBeNull();
  const day = getShomTidalCurrents(49.725, -1.953, SPRINGS); // the channels within some 1.5° of Raz Blanchard
  expect(day.map(({ station }) => station.name)).toEqual(['Raz Blanchard', 'Raz de Barfleur', 'Chausey']);
  expect(day[0]?.predictions.map(({ time }) => new Date(time).toISOString()).at(-1)).toBe(
    '2015-03-21T23:30:00.000Z',
  );
});
