import * as v from 'valibot';
import { foldLongitude, type LatLng } from '../../../common/sphere';
import { DAY_MS, HOUR_MS } from '../../../common/utcTime';
import { fetchManyPoints, type PointSeries } from '../../core/net/manyPoints';
import { service } from '../../core/net/services';
import { shareRequests } from '../../core/net/shareRequests';
import { getOfflineWeather, putOfflineWeather } from '../../core/store/offlineDb';
import { AIR_SERIES } from '../areas/forecastArea';
import { FRESH_MS } from '../areas/useForecastAreas';
import { emptySeries, type Lattice, nodesOf } from '../passage/lattice';
import { type WeatherField, type WeatherGrid, weatherGridFromSummary } from '../passage/weatherGrid';

/** Up to ten series cost as much as one. */
const VIEW_SERIES: Partial<Record<WeatherField, string>> = {
  windSpeed: AIR_SERIES.windSpeed,
  windDirection: AIR_SERIES.windDirection,
  windGust: AIR_SERIES.windGust,
  pressure: AIR_SERIES.pressure,
  temperature: 'temperature_2m',
  visibility: 'visibility',
  cape: 'cape',
};
const FIELDS = Object.keys(VIEW_SERIES) as WeatherField[];
const DAYS = 7;
/** Pictures from the sky are of today and of yesterday. */
const PAST_DAYS = 1;
/** Some eight views, at most twenty megabytes. */
const MOST_KEPT = 2000;

/** The forecast of what the chart shows: hour by hour from yesterday to the seventh day. */
export interface ViewForecast {
  grid: WeatherGrid;
  /** When the service gave the oldest part of it. */
  fetchedAt: number;
  /** Why some of it is old or missing. */
  problem: string | null;
}

/** Every place that was asked for, the latest last. */
const known = new Map<string, PointSeries>();
const keyOf = ({ lat, lng }: LatLng) => `${lat},${foldLongitude(lng)}`;
const isNew = (point: PointSeries | undefined) => !!point && Date.now() < point.fetchedAt + FRESH_MS;

function remember(points: readonly PointSeries[]) {
  for (const point of points) {
    known.delete(keyOf(point));
    known.set(keyOf(point), point);
  }
  for (const key of [...known.keys()].slice(0, Math.max(0, known.size - MOST_KEPT))) known.delete(key);
}

const KEPT_AS = 'brivanta-view-forecast';
const Kept = v.array(
  v.looseObject({
    lat: v.number(),
    lng: v.number(),
    times: v.array(v.number()),
    values: v.record(v.string(), v.custom<(number | null)[]>(Array.isArray)),
    fetchedAt: v.number(),
  }),
);

/** The view of the last session, for who starts without a network. */
async function restore() {
  const kept = v.safeParse(Kept, await getOfflineWeather(KEPT_AS).catch(() => null));
  if (kept.success) remember(kept.output as unknown as PointSeries[]);
}
let restored: Promise<void> | undefined;

async function fetchMissing(nodes: readonly LatLng[], signal: AbortSignal): Promise<void> {
  const missing = nodes.filter((node) => !isNew(known.get(keyOf(node))));
  const atATime = service('openMeteo').pointsAtATime ?? 1;
  // One request after the other, so that one who leaves keeps what has come.
  for (let first = 0; first < missing.length; first += atATime) {
    const asked = { weather: Object.values(VIEW_SERIES), days: DAYS, pastDays: PAST_DAYS };
    remember(await fetchManyPoints(missing.slice(first, first + atATime), asked, signal));
  }
  if (missing.length === 0) return;
  const kept = nodes.flatMap((node) => known.get(keyOf(node)) ?? []);
  void putOfflineWeather(KEPT_AS, kept).catch(() => {}); // as good without a copy
}

function gridOfKnown(lattice: Lattice, nodes: readonly LatLng[]): WeatherGrid {
  const startMs = (Math.floor(Date.now() / DAY_MS) - PAST_DAYS) * DAY_MS;
  const times = Float64Array.from({ length: (PAST_DAYS + DAYS) * 24 }, (_, hour) => startMs + hour * HOUR_MS);
  const series = Object.fromEntries(
    FIELDS.map((field) => [field, emptySeries(times.length * nodes.length)] as const),
  );
  for (const [node, place] of nodes.entries()) {
    const point = known.get(keyOf(place));
    if (!point) continue;
    // One that was asked for yesterday began a day earlier.
    const first = Math.round((startMs - (point.times[0] ?? startMs)) / HOUR_MS);
    for (const field of FIELDS) {
      const [data, values] = [series[field] as Float32Array, point.values[VIEW_SERIES[field] as string]];
      for (let hour = 0; hour < times.length; hour++)
        data[hour * nodes.length + node] = values?.[first + hour] ?? Number.NaN;
    }
  }
  const isKnown = ([, data]: [string, Float32Array]) => data.some((value) => !Number.isNaN(value));
  return weatherGridFromSummary({
    ...{ ...lattice, times, series: Object.fromEntries(Object.entries(series).filter(isKnown)) },
    timeRange: { startMs, endMs: times.at(-1) as number },
  });
}

const share = shareRequests<ViewForecast>();
/** Two charts side by side want nearly the same places: the second one asks when the first has them. */
let before: Promise<unknown> = Promise.resolve();

/**
 * The forecast over these nodes. Only those that aren't known yet are asked for, and all who want the same at a time
 * share one. Throws with a text for the sailor when there is nothing at all.
 */
export function fetchViewForecast(lattice: Lattice, signal: AbortSignal): Promise<ViewForecast> {
  const load = async (ended: AbortSignal): Promise<ViewForecast> => {
    restored ??= restore();
    await restored;
    ended.throwIfAborted();
    const nodes = nodesOf(lattice);
    let problem: string | null = null;
    try {
      await fetchMissing(nodes, ended);
    } catch (error) {
      ended.throwIfAborted();
      problem = (error as Error).message;
    }
    const found = nodes.flatMap((node) => known.get(keyOf(node)) ?? []);
    if (found.length === 0) throw new Error(problem ?? '');
    const fetchedAt = Math.min(...found.map((point) => point.fetchedAt));
    return { grid: gridOfKnown(lattice, nodes), fetchedAt, problem };
  };
  const { south, west } = lattice.bounds;
  const key = [south, west, lattice.rows, lattice.columns, lattice.latStep, lattice.lngStep].join();
  return share(
    key,
    (ended) => {
      const answer = before.then(() => load(ended));
      before = answer.catch(() => {});
      return answer;
    },
    signal,
  );
}
