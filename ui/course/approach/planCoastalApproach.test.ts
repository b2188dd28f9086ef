import { beforeEach, expect, test, vi } from 'vitest';
import type { SeamarkRecord } from '../../../common/encObjects';
import { stubStorage } from '../../core/store/storageForTests';
import { formatTrueBearing, planCoastalApproach } from './planCoastalApproach';

/** A mark so many miles east and north of the target, on the equator. */
const mark = (id: string, east: number, north: number, more: Partial<SeamarkRecord> = {}): SeamarkRecord => ({
  id,
  cell: 'XX1',
  type: 'landmark',
  lat: north / 60,
  lon: east / 60,
  ...more,
});
const lit = { type: 'light', litchr: 2, valnmr: 25 } as const;
const plan = (...records: SeamarkRecord[]) => planCoastalApproach(records, { lat: 0, lng: 0 }, 5);

test('the marks that show best come first; unlit and extinguished buoys and what lies beyond the radius are left out', () => {
  const { amers } = plan(
    mark('landmark', 3.5, 0),
    mark('light', 0, 1.5, lit),
    mark('lit buoy', 1, 1, { type: 'buoy_lateral', light: { litchr: 2 } }),
    mark('buoy', 0, 1, { type: 'buoy_lateral' }),
    mark('extinguished', 0, 1, { type: 'buoy_lateral', light: { litchr: 2, status: '11' } }),
    mark('far', 0, 5.1, lit),
  );
  expect(amers.map(({ id }) => id)).toEqual(['light', 'lit buoy', 'landmark']);
  expect(amers[0]).toMatchObject({
    bearingFromTarget: expect.closeTo(0, 5),
    distanceNm: expect.closeTo(1.5, 2),
  });
});

test.each([
  { why: 'on one bearing', marks: [mark('a', 0, 1), mark('b', 0, 2)], found: ['a:b'] },
  { why: 'too close together', marks: [mark('a', 0, 0.5), mark('b', 0, 0.55)], found: [] },
  { why: 'three degrees apart', marks: [mark('a', 0, 1), mark('b', 0.105, 2)], found: [] },
  {
    why: 'on two lines, one of them lit',
    marks: [mark('a', 0, 1), mark('b', 0, 2), mark('c', 1, 0, lit), mark('d', 2, 0.03, lit)],
    found: ['c:d', 'a:b'],
  },
])('marks $why are in line: $found', ({ marks, found }) =>
  expect(plan(...marks).transits.map(({ id }) => id)).toEqual(found),
);

test.each([
  [5, '005.0° T'],
  [359.97, '000.0° T'],
])('%d° reads "%s"', (degrees, text) => expect(formatTrueBearing(degrees)).toBe(text));

beforeEach(() => void vi.resetModules());

test('the place and its radius are kept; a new place keeps the radius', async () => {
  const kept = stubStorage();
  const { useCoastalApproach } = await import('./useCoastalApproach');
  const { setRadius, setTarget, clear } = useCoastalApproach.getState();
  setRadius(9);
  expect(useCoastalApproach.getState().target).toBeNull();
  setTarget(43, 5);
  setRadius(7.5);
  setTarget(44, 6);
  expect(JSON.parse(kept.get('brivanta-coastal-approach') ?? '')).toEqual({ lat: 44, lng: 6, radiusNm: 8 });
  clear();
  expect(kept.has('brivanta-coastal-approach')).toBe(false);
});
