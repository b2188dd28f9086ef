/*
 * Renders a strip one pixel high, so that each expected colour can be worked out from the distance
 * to two points.
 */
import { expect, test } from 'vitest';
import { clearLand, renderHeatmap, waveHeatmapColor, windHeatmapColor } from './heatmap';

/** Ten degrees along the equator with a pixel for each. The wind is 10 kn in the west and 50 kn in the middle. */
const request = {
  type: 'wind',
  dataPoints: [
    { lat: 0.5, lng: 0.5, value: 10 },
    { lat: 0.5, lng: 4.5, value: 50 },
  ],
  w: 10,
  h: 1,
  view: { south: 0, west: 0, north: 1, east: 10 },
  reachDeg: 2.5,
  opacity: 1,
} as const;

const pixels = (bytes: Uint8ClampedArray) =>
  Array.from({ length: bytes.length / 4 }, (_, i) => [...bytes.slice(4 * i, 4 * i + 4)]);

// The pixel at 2.5° E is equally far from both points and gets their mean, 30 knots. Colour ends a
// third of the reach beyond the outer point, at about 5.3° E, although the reach itself goes
// further.
test('colours are interpolated between points, and the sea beyond the outermost points is transparent', () => {
  const row = pixels(renderHeatmap(request));
  expect(row[0]).toEqual([...windHeatmapColor(10)]);
  expect(row[2]).toEqual([...windHeatmapColor(30)]);
  expect(row[4]).toEqual([...windHeatmapColor(50)]);
  expect(row.slice(6)).toEqual([6, 7, 8, 9].map(() => [0, 0, 0, 0]));
});

// Only the first pixel is cleared as land; the last five were already transparent.
test('land is transparent', () => {
  const bytes = renderHeatmap(request);
  clearLand(bytes, request, (_, lng) => lng < 1);
  expect(pixels(bytes).map(([, , , alpha]) => alpha === 0)).toEqual([
    true,
    ...Array(4).fill(false),
    ...Array(5).fill(true),
  ]);
});

test('values beyond a scale have its last colour', () => {
  expect([windHeatmapColor(0), windHeatmapColor(80)]).toEqual([
    [20, 60, 140, 60],
    [220, 38, 127, 180],
  ]);
  // The last wave colour starts at 8 m.
  expect(waveHeatmapColor(12)).toEqual([200, 30, 140, 185]);
});
