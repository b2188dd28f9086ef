import { beforeAll, expect, test } from 'vitest';
import { readLand } from '../../../common/land/readLand';
import { leeShoreOf } from './leeShore';

beforeAll(() => readLand());

const from = (fromDeg: number, speedKn = 25) => ({ fromDeg, speedKn });

// Off Cassis, whose coast lies to the north.
test.each([
  { why: 'close in, with the wind ashore', at: [43.19, 5.54], wind: from(180), severity: 'critical' },
  { why: 'close in, in a breath of air', at: [43.19, 5.54], wind: from(180, 4.9), severity: undefined },
  {
    why: 'a few miles off, with the wind off the land',
    at: [43.15, 5.54],
    wind: from(0),
    severity: undefined,
  },
  { why: 'a few miles off', at: [43.15, 5.54], wind: from(180), severity: 'warning' },
  { why: 'farther off', at: [43.07, 5.54], wind: from(180), severity: 'info' },
  { why: 'far out', at: [42, 5], wind: from(180), severity: undefined },
])('$why: $severity', ({ at: [lat = 0, lng = 0], wind, severity }) => {
  const shore = leeShoreOf({ at: { lat, lng }, wind });
  expect(shore === 'onLand' ? shore : shore?.severity).toBe(severity);
});

test('the coast downwind warns, though a nearer one lies to windward', () => {
  // Between Belle-Île, 2.3 miles to the south, and Quiberon.
  const shore = leeShoreOf({ at: { lat: 47.4, lng: -3.15 }, wind: from(180) });
  expect(shore).toMatchObject({ severity: 'warning', bearing: 10, coastNm: expect.closeTo(4.8, 1) });
});

test('a boat in a harbour that the coarse coast calls land is not judged', () => {
  expect(leeShoreOf({ at: { lat: 43.5, lng: 6 }, wind: from(180) })).toBe('onLand');
});

test('a boat that may be anywhere within a mile is warned as if it were the nearest to the coast', () => {
  const at = { lat: 43.15, lng: 5.54 };
  expect(leeShoreOf({ at, wind: from(180), doubtNm: 3 })).toMatchObject({ severity: 'critical' });
});
