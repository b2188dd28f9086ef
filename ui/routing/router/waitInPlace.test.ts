/*
 * Runs the whole route search on made-up wind fields and checks when the finished route contains
 * waits. Land data is loaded once beforehand, then each test turns a formula for the wind into a
 * grid and routes one way through it. The assertions look at waits, wind and distance, not at
 * exact positions.
 */
import { beforeAll, expect, test } from 'vitest';
import type { LatLng } from '../../../common/sphere';
import { ensureLandLoaded } from '../../geo/land/loadLand';
import type { WeatherGrid } from '../../weather/passage/weatherGrid';
import type { IsochroneResult } from '../isochroneResult';
import { hoursWaited, waitsOf } from '../waits';
import { computeIsochroneRoute } from './computeIsochroneRoute';
import { CRUISER_TASK, weatherOf } from './passagesForTests';

beforeAll(ensureLandLoaded);

async function computeRoute(way: LatLng[], grid: WeatherGrid): Promise<IsochroneResult> {
  const task = { ...CRUISER_TASK, ways: [way] };
  return (await computeIsochroneRoute(task, grid)) as IsochroneResult;
}

test.each([
  { duration: '40 hours', untilHours: 40, waits: true },
  { duration: 'ten hours, which ends shortly before she arrives', untilHours: 10, waits: false },
])(
  'a boat never sails to and fro off a gale of $duration; she waits: $waits',
  async ({ untilHours, waits }) => {
    // The gale fades out within three hours, and over 30 miles towards the north.
    const clamp01 = (value: number) => Math.max(0, Math.min(1, value));
    // North of 47° the wind stays at 14 kn; from 46.5° southwards it is 49 kn until `untilHours`,
    // and 31.5 kn halfway through the fading.
    const grid = weatherOf((lat, _lng, hours) => ({
      speed: 14 + 35 * clamp01((47 - lat) * 2) * clamp01((untilHours + 3 - hours) / 3),
      direction: 262,
    }));
    const way = [
      { lat: 48.1, lng: -5.2 },
      { lat: 44.5, lng: -6.5 },
    ];
    const { optimizedRoute, directRoute } = await computeRoute(way, grid);
    expect(waitsOf(optimizedRoute).length > 0).toBe(waits);
    expect(optimizedRoute.maxWind).toBeLessThan(35);
    // A wait adds hours but no miles, so sailing to and fro would show up as extra distance.
    expect(optimizedRoute.totalDistanceNm / directRoute.totalDistanceNm).toBeLessThan(1.06);
  },
);

test('a boat finds her way between moving gales with few hours of waiting', async () => {
  // The sum ranges from -8 to 44, hence `Math.abs`; the direction swings between 100° and 300°.
  const grid = weatherOf((lat, lng, hours) => ({
    speed: Math.abs(18 + 26 * Math.sin(lat / 3 + hours / 22 + 1) * Math.cos(lng / 4 + hours / 31 + 1)),
    direction: (560 + 100 * Math.sin(lng / 5 + hours / 28 + 1)) % 360,
  }));
  const way = [
    { lat: 38, lng: -26 },
    { lat: 48, lng: -8 },
  ];
  const { optimizedRoute, isPartialRoute } = await computeRoute(way, grid);
  expect(isPartialRoute).toBeUndefined();
  expect(hoursWaited(optimizedRoute)).toBeLessThan(6);
});
