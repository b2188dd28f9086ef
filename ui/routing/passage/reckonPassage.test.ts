import { beforeAll, expect, test } from 'vitest';
import type { LatLng } from '../../../common/sphere';
import { KNOTS_PER_MPS } from '../../../common/units';
import { DAY_MS, HOUR_MS } from '../../../common/utcTime';
import { ensureLandLoaded } from '../../geo/land/loadLand';
import { WEATHER_THRESHOLDS } from '../../weather/alertThresholds';
import type { WeatherOnHand } from '../../weather/at/weatherAt';
import type { GribFile } from '../../weather/grib/decode/gribFile';
import { gribToWeatherGrid } from '../../weather/passage/gribWeatherGrid';
import type { WeatherGrid } from '../../weather/passage/weatherGrid';
import { judgedDeparture } from '../departures/judgedDeparture';
import { defaultIsochroneConfig } from '../isochroneConfig';
import { BUILTIN_POLARS } from '../polar/builtinPolars';
import type { Polar } from '../polar/polar';
import { computePassage } from '../router/computePassage';
import { type PassageToReckon, reckonPassage } from './reckonPassage';

const RUN = Date.UTC(2026, 5, 1);
const USHANT = { lat: 48.3, lng: -5.6 };
const CORUNNA = { lat: 43.6, lng: -8.4 };

type Weather = (at: LatLng, hour: number) => { windKn: number; wavesM: number };

/** North wind over Biscay, at every half degree. */
function fileOf(weather: Weather, lastHour: number): GribFile {
  const [rows, columns] = [17, 17];
  const field = (of: (at: LatLng) => number) =>
    Float32Array.from({ length: rows * columns }, (_, i) =>
      of({ lat: 42 + Math.floor(i / columns) / 2, lng: -12 + (i % columns) / 2 }),
    );
  return {
    filename: 'biscay.grb2',
    parameters: [],
    timeSteps: Array.from({ length: lastHour / 6 + 1 }, (_, i) => ({
      referenceTime: RUN,
      forecastHour: 6 * i,
      grid: { rows, columns, firstLat: 42, firstLng: -12, latStep: 0.5, lngStep: 0.5 },
      fields: {
        windU: new Float32Array(rows * columns),
        windV: field((at) => -weather(at, 6 * i).windKn / KNOTS_PER_MPS),
        waveHeight: field((at) => weather(at, 6 * i).wavesM),
      },
    })),
  };
}

const wanted = (file: GribFile | null, change: Partial<PassageToReckon> = {}): PassageToReckon => ({
  legs: [[USHANT, CORUNNA]],
  departureMs: RUN,
  speedKn: 6,
  polar: null,
  onHand: { file, areas: [], points: [], climatology: null } satisfies WeatherOnHand,
  limits: WEATHER_THRESHOLDS,
  never: defaultIsochroneConfig().safetyLimits,
  ...change,
});
const judging = {
  objective: 'balanced',
  isClimate: false,
  isOld: false,
  limits: WEATHER_THRESHOLDS,
} as const;

const calm: Weather = () => ({ windKn: 12, wavesM: 1 });
const storm: Weather = ({ lat }) =>
  Math.abs(lat - 46) < 0.2 ? { windKn: 50, wavesM: 8 } : { windKn: 8, wavesM: 1 };

beforeAll(ensureLandLoaded);

test('a storm between two waypoints is met where and when the boat is there, and is no GO', () => {
  const passage = reckonPassage(wanted(fileOf(storm, 96)));
  const worst = passage.legs[0]?.worst;
  expect(worst?.lat).toBeCloseTo(46, 0);
  expect(worst?.weather.wind?.value.speed).toBeGreaterThan(48); // it blows 50 at a node
  const sailedNm = (6 * ((worst?.timeMs ?? 0) - RUN)) / HOUR_MS;
  expect(Math.abs(sailedNm - passage.distanceNm / 2)).toBeLessThan(45);
  expect(judgedDeparture(passage.found, RUN, judging)).toMatchObject({ verdict: 'WAIT', reason: 'rough' });
  const fair = reckonPassage(wanted(fileOf(calm, 96)));
  expect(judgedDeparture(fair.found, RUN, judging)).toMatchObject({
    reason: 'gustUnknown',
    verdict: 'CAUTION',
  });
});

test('where the forecast ends on the way its part is judged, and without any nothing is', () => {
  const half = reckonPassage(wanted(fileOf(calm, 24)));
  expect(judgedDeparture(half.found, RUN, judging)).toMatchObject({
    verdict: 'CAUTION',
    reason: 'weatherEnds',
  });
  expect(half.knownUntilMs).toBe(RUN + DAY_MS);
  const blind = reckonPassage(wanted(null));
  expect(judgedDeparture(blind.found, RUN, judging)).toMatchObject({ verdict: 'WAIT', reason: 'noWeather' });
  expect((blind.arrivalMs - RUN) / HOUR_MS).toBeCloseTo(blind.distanceNm / 6);
});

test('the passage takes the hours of the direct way that the router finds in the same weather', async () => {
  const polar = BUILTIN_POLARS[0] as Polar;
  const file = fileOf(({ lat }, hour) => ({ windKn: 10 + lat - 43 + hour / 10, wavesM: 1 }), 96);
  const passage = reckonPassage(wanted(file, { polar }));
  const config = { ...defaultIsochroneConfig(RUN), maxSteps: 60 };
  const task = {
    legs: [[[USHANT, CORUNNA]]],
    polar,
    config,
    barriers: [],
    keelDepthM: 1.8,
    fuelLph: 0,
    now: RUN,
  };
  const grid = (await gribToWeatherGrid(file, [USHANT, CORUNNA], RUN)) as WeatherGrid;
  const routed = await computePassage(task, grid);
  const hours = (passage.arrivalMs - RUN) / HOUR_MS;
  expect(hours / (routed?.directRoute.totalTimeHours ?? 0)).toBeCloseTo(1, 2);
});
