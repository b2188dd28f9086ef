import { beforeAll, expect, test } from 'vitest';
import { readLand } from '../../../common/land/readLand';
import { leeShoreOf } from './leeShore';

beforeAll(() => readLand());

const from = (fromDeg: number, speedKn = 25) => ({ fromDeg, speedKn });

// Off Cassis, whose coast lies to the north.
test.each([
  { why: 'close by, with an onshore wind', at: [43.19, 5.54], wind: from(180), severity: 'critical' },
  { why: 'close by, in light air', at: [43.19, 5.54], wind: from(180, 4.9), severity: undefined },
  {
    why: 'a few miles off, with an offshore wind',
    at: [43.15, 5.54],
    wind: from(0),
    severity: undefined,
  },
  { why: 'a few miles off', at: [43.15, 5.54], wind: from(180), severity: 'warning' },
  { why: 'farther off', at: [43.07, 5.54], wind: from(180), severity: 'info' },
  { why: 'far out', at: [42, 5], wind: from(180), severity: undefined },
])('a coast $why: $severity', ({ at: [lat = 0, lng = 0], wind, severity }) => {
  const shore = leeShoreOf({ at: { lat, lng }, wind });
  expect(shore === 'onLand' ? shore : shore?.severity).toBe(severity);
});

test('the coast downwind is given, although a nearer one lies to windward', () => {
  // Between Belle-Île, 2.3 miles to the south, and Quiberon.
  const shore = leeShoreOf({ at: { lat: 47.4, lng: -3.15 }, wind: from(180) });
  expect(shore).toMatchObject({ severity: 'warning', bearing: 10, coastNm: expect.closeTo(4.8, 1) });
});

test('a boat on land, by the coarse built-in coast, is not judged', () => {
  expect(leeShoreOf({ at: { lat: 43.5, lng: 6 }, wind: from(180) })).toBe('onLand');
});

test('an uncertain position is judged by its smallest distance to the coast', () => {
  const at = { lat: 43.15, lng: 5.54 };
  expect(leeShoreOf({ at, wind: from(180), doubtNm: 3 })).toMatchObject({ severity: 'critical' });
});
