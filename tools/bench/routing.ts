import { directionOf, RAD } from '../../common/angles';
import { HOUR_MS } from '../../common/utcTime';
import { ensureLandLoaded } from '../../ui/geo/land/loadLand';
import {
  defaultIsochroneConfig,
  type IsochroneConfig,
  PARETO_WEIGHT_SETS,
} from '../../ui/routing/isochroneConfig';
import { BUILTIN_POLARS } from '../../ui/routing/polar/builtinPolars';
import type { Polar } from '../../ui/routing/polar/polar';
import { computeIsochroneRoute } from '../../ui/routing/router/computeIsochroneRoute';
import { ALL_ROUND, KNOWN_PASSAGES, START } from '../../ui/routing/router/passagesForTests';
import type { RoutingTask } from '../../ui/routing/router/routingTask';
import { memberWeather } from '../../ui/weather/ensemble/memberWeather';
import { placesOver } from '../../ui/weather/ensemble/memberWinds';
import { nodesOf } from '../../ui/weather/passage/lattice';
import { type WeatherGrid, weatherGridFromSummary } from '../../ui/weather/passage/weatherGrid';
import type { Figure } from '../bench';

// Benchmarks of weather routing: the quality of the routes, time and memory.

const STEP_DEG = 0.5;
const HOURS = 16 * 24;

/** Synthetic weather: two lows that cross the North Atlantic, hourly for 16 days. */
function atlanticGrid(): WeatherGrid {
  const bounds = { south: 30, north: 56, west: -36, east: 0 };
  const rows = (bounds.north - bounds.south) / STEP_DEG + 1;
  const columns = (bounds.east - bounds.west) / STEP_DEG + 1;
  const size = rows * columns * HOURS;
  const windSpeed = new Float32Array(size);
  const windDirection = new Float32Array(size);
  const windGust = new Float32Array(size);
  const waveHeight = new Float32Array(size);
  const waveDirection = new Float32Array(size);
  const wavePeriod = new Float32Array(size);
  let i = 0;
  for (let hour = 0; hour < HOURS; hour++) {
    for (let row = 0; row < rows; row++) {
      for (let column = 0; column < columns; column++, i++) {
        let east = 6;
        let north = 2;
        // The wind turns anticlockwise round each low, with up to 22 kn at 7° from its centre.
        for (const low of [0, 1]) {
          const centreLat = 44 + 6 * low;
          const centreLng = -50 + 0.25 * (hour - 120 * low);
          const y = bounds.south + row * STEP_DEG - centreLat;
          const x = (bounds.west + column * STEP_DEG - centreLng) * Math.cos(45 * RAD);
          const radius = Math.hypot(x, y) / 7 || 1e-6;
          const strength = (22 * Math.exp(0.5 - (radius * radius) / 2)) / 7;
          east -= y * strength;
          north += x * strength;
        }
        const speed = Math.hypot(east, north);
        windSpeed[i] = speed;
        windGust[i] = 1.3 * speed;
        windDirection[i] = directionOf(-east, -north);
        waveHeight[i] = 0.8 + speed / 12;
        waveDirection[i] = windDirection[i] as number;
        wavePeriod[i] = 7;
      }
    }
  }
  return weatherGridFromSummary({
    bounds,
    latStep: STEP_DEG,
    lngStep: STEP_DEG,
    rows,
    columns,
    times: Float64Array.from({ length: HOURS }, (_, hour) => START + hour * HOUR_MS),
    series: { windSpeed, windDirection, windGust, waveHeight, waveDirection, wavePeriod },
    timeRange: { startMs: START, endMs: START + (HOURS - 1) * HOUR_MS },
  });
}

/** Quality of the routes: how much longer they take than the best possible time, on passages where that is known. */
export async function bestTimes(): Promise<Figure[]> {
  await ensureLandLoaded();
  const figures: Figure[] = [];
  for (const { obstacle, way, weather, bestHours } of KNOWN_PASSAGES) {
    const config: IsochroneConfig = { ...defaultIsochroneConfig(START), objective: 'fastest' };
    const boat = { polar: ALL_ROUND, barriers: [], fuelLph: 0 };
    const result = await computeIsochroneRoute({ ways: [way], config, ...boat, now: START }, weather);
    const hours = result?.optimizedRoute.totalTimeHours ?? Number.POSITIVE_INFINITY;
    const measured = 100 * (hours / bestHours - 1);
    figures.push({ label: `time above the best possible, past ${obstacle}`, measured, atMost: 1, unit: '%' });
  }
  return figures;
}

/** Number of routing workers on a computer with eight cores. */
const WORKERS = 6;

/** From the Azores to Ushant, 1,000 miles. */
const TASK: RoutingTask = {
  ways: [
    [
      { lat: 38, lng: -28 },
      { lat: 48, lng: -8 },
    ],
  ],
  polar: BUILTIN_POLARS[0] as Polar,
  config: defaultIsochroneConfig(START),
  barriers: [],
  fuelLph: 0,
  now: START,
};

async function secondsFor(grid: WeatherGrid, change: Partial<RoutingTask> = {}): Promise<number> {
  const startMs = performance.now();
  const result = await computeIsochroneRoute({ ...TASK, ...change }, grid);
  if (!result || result.isPartialRoute) throw new Error('The passage was not routed');
  return (performance.now() - startMs) / 1000;
}

/**
 * Estimates the time that parallel workers need for many searches: runs them one after the other and assigns each one's
 * duration to the worker that would be idle first.
 */
async function secondsInWorkers(searches: Iterable<() => Promise<number>>): Promise<number> {
  const busy = new Array<number>(WORKERS).fill(0);
  for (const search of searches) {
    const idle = busy.indexOf(Math.min(...busy));
    busy[idle] = (busy[idle] as number) + (await search());
  }
  return Math.max(...busy);
}

const memoryMb = () => process.memoryUsage().rss / 2 ** 20;

/** Time and memory for a passage and for its trade-offs: the same passage with other weights for speed, comfort and safety. */
export async function passage(): Promise<Figure[]> {
  const memoryBefore = memoryMb();
  await ensureLandLoaded();
  const grid = atlanticGrid();
  await secondsFor(grid);
  const singleRun = await secondsFor(grid);
  const tradeOffs = await secondsInWorkers(
    PARETO_WEIGHT_SETS.map((weights) => () => secondsFor(grid, { weights })),
  );
  return [
    { label: 'one run over 1,000 NM', measured: singleRun, atMost: 2, unit: 's' },
    { label: 'seven trade-offs in six workers', measured: tradeOffs, atMost: 6, unit: 's' },
    { label: 'memory', measured: memoryMb() - memoryBefore, atMost: 500, unit: 'MB' },
  ];
}

const DEPARTURES = 8;
const MEMBERS = 51;

/**
 * Time for the same passage with departures every six hours, and with an ensemble forecast. Its members have the same
 * weather, each shifted by one hour more.
 */
export async function departuresAndMembers(): Promise<Figure[]> {
  await ensureLandLoaded();
  const grid = atlanticGrid();
  await secondsFor(grid);
  const departures = await secondsInWorkers(
    Array.from({ length: DEPARTURES }, (_, i) => () => {
      const departureTime = new Date(START + i * 6 * HOUR_MS);
      return secondsFor(grid, { config: { ...TASK.config, departureTime } });
    }),
  );
  const memoryBefore = memoryMb();
  const { lattice } = placesOver(grid.bounds);
  const places = nodesOf(lattice).map(({ lat, lng }) => ({
    lat: Math.min(grid.bounds.north, Math.max(grid.bounds.south, lat)),
    lng: Math.min(grid.bounds.east, Math.max(grid.bounds.west, lng)),
  }));
  const times = grid.times.slice(0, HOURS - MEMBERS);
  const members = Array.from({ length: MEMBERS }, (_, shiftHours) => {
    const winds = Array.from(times).flatMap((time) =>
      places.map(({ lat, lng }) => grid.getWindAt(lat, lng, time + shiftHours * HOUR_MS)),
    );
    return {
      speed: Float32Array.from(winds, (wind) => wind?.speed ?? Number.NaN),
      direction: Float32Array.from(winds, (wind) => wind?.direction ?? Number.NaN),
    };
  });
  const weatherOf = memberWeather({ lattice, times, members, count: MEMBERS }, grid);
  const ensemble = await secondsInWorkers(members.map((_, i) => () => secondsFor(weatherOf(i) ?? grid)));
  return [
    { label: 'eight departures in six workers', measured: departures, atMost: 6, unit: 's' },
    { label: '51 members in six workers', measured: ensemble, atMost: 30, unit: 's' },
    { label: 'time for one member', measured: (1000 * ensemble) / MEMBERS, atMost: 600, unit: 'ms' },
    { label: 'memory for the members', measured: memoryMb() - memoryBefore, atMost: 500, unit: 'MB' },
  ];
}
