/*
 * Checks the texts and lines drawn for the own ship against values computed by hand, including the
 * wrap at north and at the 180° meridian.
 */
import { expect, test } from 'vitest';
import { haversineNm } from '../../../common/sphere';
import { cogVectorEnd, driftText, formatOwnShipDms, trailStretches, withTrailPoint } from './ownShipMarks';

// 43.27° has 0.27 × 60 = 16.2 minutes, so 16'12.0″. The last two rows depend on rounding: 0.036″
// becomes 0.0 but keeps its S, and 59.964″ carries over into the degrees.
test.each([
  [43.27, "43°16'12.0″N"],
  [43.3, "43°18'00.0″N"],
  [-0.00001, "0°00'00.0″S"],
  [9.99999, "10°00'00.0″N"],
])('%d° is written %s', (value, text) => expect(formatOwnShipDms(value, 'N', 'S')).toBe(text));

const moving = (movement: object) => ({ heading: null, course: null, speed: null, ...movement });

test.each([
  { heading: 350, course: 10, drift: '+20°' },
  { heading: 10, course: 350, drift: '-20°' },
  { heading: null, course: 350, drift: null },
])('with the heading $heading and the course $course, the drift is $drift', ({ drift, ...movement }) =>
  expect(driftText(moving(movement))).toBe(drift),
);

test('the course vector ends where the boat will be in six minutes', () => {
  // Ten knots for six minutes make one mile, which crosses the 180° meridian from here. A speed of
  // 0.3 kn is the limit itself and still gives no vector.
  const end = cogVectorEnd({ lat: 0, lng: 179.99 }, moving({ course: 90, speed: 10 }));
  expect(haversineNm(0, 179.99, end?.lat ?? 0, end?.lng ?? 0)).toBeCloseTo(1, 2);
  expect(cogVectorEnd({ lat: 0, lng: 0 }, moving({ course: 90, speed: 0.3 }))).toBeNull(); // hardly moves
});

test('the trail fades with its age and is gone after an hour', () => {
  const minute = 60_000;
  const points = [0, 10, 11, 55, 62].map((minutes) => ({ lat: minutes, lng: 0, ts: minutes * minute }));
  const now = 62 * minute;
  const trail = withTrailPoint(points.slice(0, -1), points[4] as (typeof points)[0]);
  expect(trail.map(({ lat }) => lat)).toEqual([10, 11, 55, 62]);
  // The ages of 52, 51, 7 and 0 minutes give the steps 10, 10, 1 and 0. Step 10 has the opacity (1
  // − 50/60) × 0.6 = 0.10.
  const stretches = trailStretches(trail, now);
  expect(stretches.map(({ path }) => path.map(({ lat }) => lat))).toEqual([[10, 11, 55], [55, 62], [62]]); // biome-ignore format: a row
  expect(stretches.map(({ opacity }) => opacity.toFixed(2))).toEqual(['0.10', '0.55', '0.60']);
});
