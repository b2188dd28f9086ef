/*
 * Builds synthetic shores, passes them through `shareShores` and `landIn`, and reduces each
 * resulting path to the middle of its extent, so that places can be compared without regard to
 * exact outlines.
 */
import { expect, test } from 'vitest';
import { UNITS_PER_DEG } from '../../common/land/packedLand';
import { landIn } from './movedLand';
import { shareShores } from './shores';

const TILE = { south: 0, west: 0, north: 5, east: 10 };

/** A closed shore around a position, with headlands and bays. */
function shoreAround(lng: number, lat: number, radiusDeg: number, points: number): Float64Array {
  const shore = Array.from({ length: points + 1 }, (_, i) => {
    // The remainder makes the last point repeat the first exactly, which a computed sine of a full
    // turn would not.
    const angle = (2 * Math.PI * (i % points)) / points;
    // The factor stays between 0.7 and 1.3, so the outline cannot cross itself.
    const radius = radiusDeg * (1 + 0.2 * Math.sin(3 * angle) + 0.1 * Math.cos(7 * angle));
    return [lng + radius * Math.cos(angle), lat + radius * Math.sin(angle)];
  });
  return Float64Array.from(shore.flat());
}

/** The middle of each piece of land, the westernmost first, to a hundredth of a degree. */
const middles = (sources: Parameters<typeof landIn>[0]) =>
  landIn(sources, TILE)
    .map((path) => {
      const middle = (axis: 'x' | 'y') => {
        const values = path.map((point) => point[axis] / UNITS_PER_DEG);
        return Number(((Math.min(...values) + Math.max(...values)) / 2).toFixed(2));
      };
      return [middle('x'), middle('y')];
    })
    .sort(([a = 0], [b = 0]) => a - b);

test('an islet moves with the coast beside it; islets and islands that only the older coastline has stay where they are', () => {
  // The first shore lies 0.03 degrees east of the true coast, so its islet should go from 2.23 to
  // 2.2.
  const older = [
    shoreAround(2.03, 2, 0.1, 300),
    shoreAround(2.23, 2.02, 0.002, 12),
    shoreAround(7, 3, 0.002, 12),
    shoreAround(8, 3, 0.02, 60),
  ];
  const coast = shareShores([shoreAround(2, 2, 0.1, 100)]);
  const [island = [], ...islets] = middles({ older: shareShores(older), coast, dry: coast });
  // Without older shores the island must have the same middle: the older outline adds no land that
  // shifts it.
  expect(island).toEqual(middles({ older: shareShores([]), coast, dry: coast })[0]);
  expect(islets).toEqual([
    [2.2, 2.02],
    [7, 3],
    [8, 3],
  ]);
});
