import { beforeAll, expect, test } from 'vitest';
import { ensureLandLoaded } from '../../geo/land/loadLand';
import { defaultIsochroneConfig } from '../isochroneConfig';
import type { IsochroneResult } from '../isochroneResult';
import { BUILTIN_POLARS } from '../polar/builtinPolars';
import type { Polar } from '../polar/polar';
import { waitsOf } from '../waits';
import { computeIsochroneRoute } from './computeIsochroneRoute';
import { START, weatherOf } from './passagesForTests';

beforeAll(ensureLandLoaded);

test.each([
  { blows: 'for 40 hours', untilHours: 40, waits: true },
  { blows: 'for ten hours, and is gone when she comes', untilHours: 10, waits: false },
])(
  'off a gale that $blows a boat waits: $waits, and never sails to and fro',
  async ({ untilHours, waits }) => {
    // It dies down within three hours, and towards the north within 30 miles.
    const part = (share: number) => Math.max(0, Math.min(1, share));
    const grid = weatherOf((lat, _lng, hours) => ({
      speed: 14 + 35 * part((47 - lat) * 2) * part((untilHours + 3 - hours) / 3),
      direction: 262,
    }));
    const way = [
      { lat: 48.1, lng: -5.2 },
      { lat: 44.5, lng: -6.5 },
    ];
    const task = {
      ...{ ways: [way], polar: BUILTIN_POLARS[0] as Polar, config: defaultIsochroneConfig(START) },
      ...{ barriers: [], keelDepthM: 1.8, fuelLph: 0, now: START },
    };
    const { optimizedRoute, directRoute } = (await computeIsochroneRoute(task, grid)) as IsochroneResult;
    expect(waitsOf(optimizedRoute).length > 0).toBe(waits);
    expect(optimizedRoute.maxWind).toBeLessThan(35);
    expect(optimizedRoute.totalDistanceNm / directRoute.totalDistanceNm).toBeLessThan(1.06);
  },
);
