import * as v from 'valibot';
import { isLand } from '../../../common/land/landTest';
import { foldLongitude, type LatLng } from '../../../common/sphere';
import { DAY_MS, HOUR_MS } from '../../../common/utcTime';
import { TextError, toldBy } from '../../core/i18n/textError';
import type { Told } from '../../core/i18n/texts';
import { fetchManyPoints, type PointSeries } from '../../core/net/manyPoints';
import { service } from '../../core/net/services';
import { shareRequests } from '../../core/net/shareRequests';
import { getOfflineWeather, putOfflineWeather } from '../../core/store/offlineDb';
import { ensureLandLoaded } from '../../geo/land/loadLand';
import { AIR_SERIES, SEA_SERIES } from '../areas/forecastArea';
import { FRESH_MS } from '../areas/useForecastAreas';
import { completeSeries, emptySeries, type Lattice, nodesOf } from '../passage/lattice';
import { type WeatherField, type WeatherGrid, weatherGridFromSummary } from '../passage/weatherGrid';

/** What a view is asked for: up to ten series cost as much as one. */
interface Part {
  asked: 'weather' | 'marine';
  series: Partial<Record<WeatherField, string>>;
  /** Cache key of the last session's view, for a start without a network. */
  keptAs: string;
}

const AIR: Part = {
  asked: 'weather',
  series: {
    windSpeed: AIR_SERIES.windSpeed,
    windDirection: AIR_SERIES.windDirection,
    windGust: AIR_SERIES.windGust,
    pressure: AIR_SERIES.pressure,
    temperature: 'temperature_2m',
    visibility: 'visibility',
    cape: 'cape',
  },
  keptAs: 'brivanta-view-forecast',
};

const SEA: Part = {
  asked: 'marine',
  series: {
    currentVelocity: SEA_SERIES.currentVelocity,
    currentDirection: SEA_SERIES.currentDirection,
    seaLevel: 'sea_level_height_msl',
  },
  keptAs: 'brivanta-view-sea',
};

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
  problem: Told | null;
}

/**
 * The forecast over these nodes. Only those that aren't known yet are asked for, and all who want the same at a time
 * share one. Throws with a text for the sailor when there is nothing at all.
 */
export type FetchView = (lattice: Lattice, signal: AbortSignal) => Promise<ViewForecast>;

const keyOf = ({ lat, lng }: LatLng) => `${lat},${foldLongitude(lng)}`;
const isNew = (point: PointSeries | undefined) => !!point && Date.now() < point.fetchedAt + FRESH_MS;

const Kept = v.array(
  v.looseObject({
    lat: v.number(),
    lng: v.number(),
    times: v.array(v.number()),
    values: v.record(v.string(), v.custom<(number | null)[]>(Array.isArray)),
    fetchedAt: v.number(),
  }),
);

async function gridOf(
  lattice: Lattice,
  points: readonly (PointSeries | undefined)[],
  { asked, series: names }: Part,
): Promise<WeatherGrid> {
  const startMs = (Math.floor(Date.now() / DAY_MS) - PAST_DAYS) * DAY_MS;
  const times = Float64Array.from({ length: (PAST_DAYS + DAYS) * 24 }, (_, hour) => startMs + hour * HOUR_MS);
  const fields = Object.entries(names) as [WeatherField, string][];
  const all = fields.map(([field]) => [field, emptySeries(times.length * points.length)] as const);
  for (const [node, point] of points.entries()) {
    if (!point) continue;
    // One that was asked for yesterday began a day earlier.
    const first = Math.round((startMs - (point.times[0] ?? startMs)) / HOUR_MS);
    for (const [i, [, name]] of fields.entries()) {
      const [data, values] = [all[i]?.[1] as Float32Array, point.values[name]];
      for (let hour = 0; hour < times.length; hour++)
        data[hour * points.length + node] = values?.[first + hour] ?? Number.NaN;
    }
  }
  const series = Object.fromEntries(all.filter(([, data]) => data.some((value) => !Number.isNaN(value))));
  if (asked === 'marine') await completeSeries(lattice, times, series);
  const timeRange = { startMs, endMs: times.at(-1) as number };
  return weatherGridFromSummary({ ...lattice, times, series, timeRange });
}

function viewOf(part: Part): FetchView {
  /** Every place that was asked for, the latest last. */
  const known = new Map<string, PointSeries>();
  const share = shareRequests<ViewForecast>();
  /** Shared: two charts side by side want nearly the same places, so the second one asks when the first has them. */
  let before: Promise<unknown> = Promise.resolve();
  let restored: Promise<void> | undefined;

  function remember(points: readonly PointSeries[]) {
    for (const point of points) {
      known.delete(keyOf(point));
      known.set(keyOf(point), point);
    }
    for (const key of [...known.keys()].slice(0, Math.max(0, known.size - MOST_KEPT))) known.delete(key);
  }

  async function restore() {
    const kept = v.safeParse(Kept, await getOfflineWeather(part.keptAs).catch(() => null));
    if (kept.success) remember(kept.output as unknown as PointSeries[]);
  }

  async function fetchMissing(nodes: readonly LatLng[], signal: AbortSignal): Promise<void> {
    const missing = nodes.filter((node) => !isNew(known.get(keyOf(node))));
    const atATime = service('openMeteo').pointsAtATime ?? 1;
    // Serialised, so that a cancelled request keeps what has come.
    for (let first = 0; first < missing.length; first += atATime) {
      const asked = { [part.asked]: Object.values(part.series), days: DAYS, pastDays: PAST_DAYS };
      remember(await fetchManyPoints(missing.slice(first, first + atATime), asked, signal));
    }
    if (missing.length === 0) return;
    const kept = nodes.flatMap((node) => known.get(keyOf(node)) ?? []);
    void putOfflineWeather(part.keptAs, kept).catch(() => {}); // as good without a copy
  }

  /** The sea is only asked for where there is any. */
  async function placesToAsk(nodes: readonly LatLng[]): Promise<readonly LatLng[]> {
    if (part.asked === 'weather') return nodes;
    await ensureLandLoaded();
    return nodes.filter(({ lat, lng }) => !isLand(lat, foldLongitude(lng)));
  }

  async function load(lattice: Lattice, ended: AbortSignal): Promise<ViewForecast> {
    restored ??= restore();
    await restored;
    const nodes = nodesOf(lattice);
    const places = await placesToAsk(nodes);
    ended.throwIfAborted();
    let problem: Told | null = null;
    try {
      await fetchMissing(places, ended);
    } catch (error) {
      ended.throwIfAborted();
      problem = toldBy(error);
    }
    const found = places.flatMap((node) => known.get(keyOf(node)) ?? []);
    if (found.length === 0) throw new TextError(problem ?? '');
    const fetchedAt = Math.min(...found.map((point) => point.fetchedAt));
    const points = nodes.map((node) => known.get(keyOf(node)));
    return { grid: await gridOf(lattice, points, part), fetchedAt, problem };
  }

  return (lattice, signal) => {
    const { south, west } = lattice.bounds;
    const key = [south, west, lattice.rows, lattice.columns, lattice.latStep, lattice.lngStep].join();
    return share(
      key,
      (ended) => {
        const answer = before.then(() => load(lattice, ended));
        before = answer.catch(() => {});
        return answer;
      },
      signal,
    );
  };
}

export const fetchViewForecast = viewOf(AIR);

/** Currents and sea levels. */
export const fetchViewSea = viewOf(SEA);
