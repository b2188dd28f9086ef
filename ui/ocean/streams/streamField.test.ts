import { expect, test } from 'vitest';
import { HOUR_MS } from '../../../common/utcTime';
import { flowAt, hasStreamNear, streamTable } from './streamField';

/** A tidal stream that goes from 4 knots north to 2 knots south within an hour, and is unknown afterwards. */
const RACE = {
  station: { id: 'race', name: 'Race', lat: 49, lng: 179.98 },
  predictions: [
    { time: 0, speed: 4, direction: 0 },
    { time: HOUR_MS, speed: 2, direction: 180 },
  ],
};
const TABLE = streamTable([RACE], 0, 3 * HOUR_MS, HOUR_MS);

test('a stream that turns passes through slack, and is unknown outside its predictions', () => {
  const north = (hours: number) => flowAt(TABLE, 49, 179.98, hours * HOUR_MS)?.northKn;
  expect(north(0)).toBeCloseTo(4);
  expect(north(0.5)).toBeCloseTo(1);
  expect(north(1)).toBeCloseTo(-2);
  expect(north(1.5)).toBeUndefined();
  expect(north(-0.1)).toBeUndefined();
  expect(north(4)).toBeUndefined();
});

test('a station covers the five miles around it, also across 180°', () => {
  expect(flowAt(TABLE, 49, -179.98, 0)).not.toBeNull();
  expect(flowAt(TABLE, 49.09, 179.98, 0)).toBeNull();
  expect(hasStreamNear(TABLE, { lat: 49.2, lng: -179.99 }, 10)).toBe(true); // 12 miles from the station, 7 from its waters
  expect(hasStreamNear(TABLE, { lat: 49.3, lng: -179.99 }, 10)).toBe(false);
});
