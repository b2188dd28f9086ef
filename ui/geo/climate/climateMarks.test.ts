/*
 * Pins down the geometry and colours of the wind rose markup, which zones get a rose at a zoom,
 * and the arrows and widths of current lines. The SVG is checked as text, so changes to its
 * attributes or their order can break the patterns here.
 */
import { expect, test } from 'vitest';
import { currentArrowStride, currentLineWeight, windRoseSvg, zonesWithRose } from './climateMarks';
import { OCEAN_ZONES } from './oceanZones';

/**
 * The percentages run clockwise from north in steps of 45°. `direction` can be empty, because
 * `windRoseSvg` goes by position in the array.
 */
const rose = (percents: number[], avgSpeed = 15) => ({
  windRose: percents.map((percent) => ({ direction: '', percent, avgSpeed })),
});

/**
 * Only bars are polygons, so the result has one list of [x, y] corners per sector, in sector
 * order.
 */
const cornersOf = (svg: string) =>
  Array.from(svg.matchAll(/<polygon points="([^"]+)"/g), ([, points = '']) =>
    points.split(' ').map((corner) => corner.split(',').map(Number)),
  );

test('each bar of a wind rose points to where the wind comes from, and the longest reaches the outermost grid circle', () => {
  // 50 % is the maximum and gets 30 px; 25 % gets half, 15 px, so the east bar ends at x = 40 + 15
  // = 55.
  const [north, , east, , south] = cornersOf(windRoseSvg(rose([50, 0, 25, 0, 0, 0, 0, 0]), false, 0, false));
  // The centre is at 40, 40. A bar is 6 px wide, and reaches from 4 to at most 30 px from there.
  expect(north).toEqual([[37, 36], [37, 10], [43, 10], [43, 36]]); // biome-ignore format: corners
  expect(east).toEqual([[44, 37], [55, 37], [55, 43], [44, 43]]); // biome-ignore format: corners
  expect(south?.every(([, y = 0]) => y >= 40 && y <= 44)).toBe(true); // a direction with 0 % has only a stub at the centre
});

// The limits are exclusive: exactly 15 is still amber. Selection overrides the gale colours.
test.each([
  [15, true, false, '#d97706'],
  [15.1, true, false, '#dc2626'],
  [15.1, false, false, '#1e4080'],
  [15.1, true, true, '#f59e0b'],
])(
  'a month with %d percent of gales (gales coloured: %s, selected: %s) has a ring of %s',
  (gales, coloured, selected, ring) => {
    // The fill singles out the background disc, as the other circles have different fills. Without
    // a match `stroke` is undefined and the test fails.
    const [, stroke] =
      /<circle[^>]*fill="#0a162899" stroke="([^"]+)"/.exec(
        windRoseSvg(rose([1]), selected, gales, coloured),
      ) ?? [];
    expect(stroke).toBe(ring);
  },
);

test('the colours of wind speeds end at red', () => {
  // 45 knots would give a hue of 120 - 180 = -60, which is clamped to 0.
  expect(windRoseSvg(rose([1], 45), false, 0, false)).toContain('fill="hsl(0, 80%, 55%)"');
});

test('zoomed out, only every other grid point has a wind rose, and no rose overlaps that of a named zone', () => {
  const ids = (zoom: number, selected: string | null = null) =>
    zonesWithRose(OCEAN_ZONES, zoom, selected).map(({ id }) => id);
  // At zoom 3 a degree is about 5.7 px, so 10° along the equator is 57 px, less than the required
  // 80, while 20° is 114 px.
  expect(ids(3)).toEqual(expect.arrayContaining(['azores-high', 'grid-0n-20w', 'grid-40n-60w']));
  expect(ids(3)).not.toContain('grid-0n-10w');
  // The selected zone is placed even where it has no room.
  expect(ids(3, 'grid-0n-10w')).toContain('grid-0n-10w');
  expect(ids(4)).toContain('grid-0n-10w');
  expect(ids(4)).not.toContain('grid-40n-30w');
  expect(ids(6)).toHaveLength(OCEAN_ZONES.length);
});

test.each([
  [2, 4],
  [3, 3],
  [4, 2],
  [5, 1],
])('at zoom %i, one in %i segments of a current has an arrow', (zoom, stride) =>
  expect(currentArrowStride(zoom)).toBe(stride),
);

test('a faster current has a wider line, within limits', () => {
  // 0.5 knots would give 0.6 px and 6 knots 7.2 px, so both limits are tested.
  expect([0.5, 2, 6].map(currentLineWeight)).toEqual([1.2, 2.4, 4]);
});
