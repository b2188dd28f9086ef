import { beforeAll, expect, test } from 'vitest';
import { readLand } from '../../../common/land/readLand';
import { leeShoreOf } from './leeShore';

beforeAll(() => readLand());

const from = (fromDeg: number, speedKn = 25) => ({ fromDeg, speedKn });

// Off Cassis, whose coast lies to the north.
test.each([
  { why: 'close by, with an onshore wind', position: [43.19, 5.54], wind: from(180), severity: 'critical' },
  { why: 'close by, in light air', position: [43.19, 5.54], wind: from(180, 4.9), severity: undefined },
  {
    why: 'a few miles off, with an offshore wind',
    position: [43.15, 5.54],
    wind: from(0),
    severity: undefined,
  },
  { why: 'a few miles off', position: [43.15, 5.54], wind: from(180), severity: 'warning' },
  { why: 'farther off', position: [43.07, 5.54], wind: from(180), severity: 'info' },
  { why: 'beyond 10 miles', position: [42, 5], wind: from(180), severity: undefined },
])('a coast $why: $severity', ({ position: [lat = 0, lng = 0], wind, severity }) => {
  const shore = leeShoreOf({ position: { lat, lng }, wind });
  expect(shore === 'onLand' ? shore : shore?.severity).toBe(severity);
});

test('the coast downwind is given, although a nearer one lies to windward', () => {
  // Between Belle-Île, 2.3 miles to the south, and Quiberon.
  const shore = leeShoreOf({ position: { lat: 47.4, lng: -3.15 }, wind: from(180) });
  expect(shore).toMatchObject({ severity: 'warning', bearing: 10, coastNm: expect.closeTo(4.4, 1) });
});

test('there is no severity for a boat that lies on land by the coarse built-in coastline', () => {
  expect(leeShoreOf({ position: { lat: 43.5, lng: 6 }, wind: from(180) })).toBe('onLand');
});

test('an uncertain position is judged as if the boat were as near to the coast as she can be', () => {
  const position = { lat: 43.15, lng: 5.54 };
  expect(leeShoreOf({ position, wind: from(180), uncertaintyNm: 3 })).toMatchObject({ severity: 'critical' });
});
