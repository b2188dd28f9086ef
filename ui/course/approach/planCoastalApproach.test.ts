/*
 * Tests how marks are selected, ranked and paired, how a bearing is written, and how the target is
 * saved. The marks lie close to 0° N, 0° E, where a mile is 1/60 of a degree in both directions,
 * so the expected results can be worked out from the offsets.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import type { SeamarkRecord } from '../../../common/encObjects';
import { stubStorage } from '../../core/store/storageForTests';
import { formatTrueBearing, planCoastalApproach } from './planCoastalApproach';

/** A mark at the given miles east and north of the target, which is on the equator. */
const mark = (id: string, east: number, north: number, more: Partial<SeamarkRecord> = {}): SeamarkRecord => ({
  id,
  cell: 'XX1',
  type: 'landmark',
  lat: north / 60,
  lon: east / 60,
  ...more,
});
/** A flashing light with a range of 25 miles, in the codes of S-57. */
const lit = { type: 'light', litchr: 2, valnmr: 25 } as const;
/**
 * The radius is 5 NM in all these tests, so the mark at 5.1 NM falls just outside.
 */
const plan = (...records: SeamarkRecord[]) => planCoastalApproach(records, { lat: 0, lng: 0 }, 5);

test('the most visible marks come first; unlit buoys and marks beyond the radius are left out', () => {
  // "Amers" are landmarks and seamarks, in French.
  const { amers } = plan(
    mark('landmark', 3.5, 0),
    mark('light', 0, 1.5, lit),
    mark('lit buoy', 1, 1, { type: 'buoy_lateral', light: { litchr: 2 } }),
    mark('buoy', 0, 1, { type: 'buoy_lateral' }),
    mark('extinguished', 0, 1, { type: 'buoy_lateral', light: { litchr: 2, status: '11' } }),
    mark('far', 0, 5.1, lit),
  );
  // The scores are 5 for the light (3 for being lit, and a range bonus of 25 / 10 capped at 2),
  // about 2.99 for the lit buoy at 1.41 NM, and 1.7 for the landmark (2 less 0.15 × 2 for its
  // distance).
  expect(amers.map(({ id }) => id)).toEqual(['light', 'lit buoy', 'landmark']);
  expect(amers[0]).toMatchObject({
    bearingFromTarget: expect.closeTo(0, 5),
    distanceNm: expect.closeTo(1.5, 2),
  });
});

// "Three degrees" is the angle at the target; from a to b the bearing is even 6° off, and the
// larger error counts against the limit of 2.5°. The pair c:d is about 1.7° off, yet precedes the
// exact a:b because both its marks are lit.
test.each([
  { which: 'on one bearing', marks: [mark('a', 0, 1), mark('b', 0, 2)], transits: ['a:b'] },
  { which: 'too close together', marks: [mark('a', 0, 0.5), mark('b', 0, 0.55)], transits: [] },
  { which: 'three degrees apart', marks: [mark('a', 0, 1), mark('b', 0.105, 2)], transits: [] },
  {
    which: 'on two lines, one of them lit',
    marks: [mark('a', 0, 1), mark('b', 0, 2), mark('c', 1, 0, lit), mark('d', 2, 0.03, lit)],
    transits: ['c:d', 'a:b'],
  },
])('marks $which make the transits $transits', ({ marks, transits }) =>
  expect(plan(...marks).transits.map(({ id }) => id)).toEqual(transits),
);

// 359.97 is rounded to 360.0 before it is normalized; the other way round it would read "360.0°
// T".
test.each([
  [5, '005.0° T'],
  [359.97, '000.0° T'],
])('%d° reads "%s"', (degrees, text) => expect(formatTrueBearing(degrees)).toBe(text));

beforeEach(() => {
  // The store reads the saved target when its module loads, so the import below has to run the
  // module afresh.
  vi.resetModules();
});

test('the target and its radius are saved; a new target keeps the radius', async () => {
  // Has to come before the import, for the same reason.
  const storage = stubStorage();
  const { useCoastalApproach } = await import('./useCoastalApproach');
  const { setRadius, setTarget, clear } = useCoastalApproach.getState();
  setRadius(9);
  // Without a target there is nothing to hold a radius, so the 9 is dropped.
  expect(useCoastalApproach.getState().target).toBeNull();
  setTarget(43, 5);
  setRadius(7.5);
  setTarget(44, 6);
  expect(JSON.parse(storage.get('brivanta-coastal-approach') ?? '')).toEqual({
    lat: 44,
    lng: 6,
    radiusNm: 8, // rounded to whole miles
  });
  clear();
  expect(storage.has('brivanta-coastal-approach')).toBe(false);
});
