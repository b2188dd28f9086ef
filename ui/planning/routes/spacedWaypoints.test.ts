import { expect, test } from 'vitest';
import { mercatorX, mercatorY } from '../../core/map/canvas/mercator';
import { spacedWaypoints } from './spacedWaypoints';

test('marks don’t cover each other, also where a route leads round the Earth many times; both ends have one', () => {
  const scattered = Array.from({ length: 3000 }, (_, i) => ({
    id: `${i}`,
    lat: ((i * 37) % 120) - 60,
    lng: ((i * 101) % 360) - 180,
  }));
  const worldPx = 1024;
  const marks = spacedWaypoints(scattered, worldPx);
  expect([marks[0]?.index, marks.at(-1)?.index]).toEqual([0, 2999]);
  const places = marks.map(({ lat, lng }) => [worldPx * mercatorX(lng), worldPx * mercatorY(lat)] as const);
  const areApart = places.every(([x, y], i) =>
    places
      .slice(i + 1)
      .every(([otherX, otherY]) => Math.max(Math.abs(x - otherX), Math.abs(y - otherY)) >= 24),
  );
  expect(areApart).toBe(true);
  expect(marks.length).toBeGreaterThan(100);
});
