import * as v from 'valibot';
import { isLand } from '../../../common/land/landTest';
import { serialQueue } from '../../../common/serialQueue';
import { foldLongitude, type LatLng } from '../../../common/sphere';
import { DAY_MS, HOUR_MS } from '../../../common/utcTime';
import { errorMessage, TextError } from '../../core/i18n/textError';
import type { Message } from '../../core/i18n/texts';
import { loadOnce } from '../../core/loadOnce';
import { isFreshForecast } from '../../core/net/forecastAge';
import { fetchManyPoints, type PointSeries } from '../../core/net/manyPoints';
import { service } from '../../core/net/services';
import { shareRequests } from '../../core/net/shareRequests';
import { getOfflineWeather, putOfflineWeather } from '../../core/store/offlineDb';
import { ensureLandLoaded } from '../../geo/land/loadLand';
import { AIR_SERIES, SEA_SERIES } from '../areas/forecastArea';
import { columnsOfSeries, seriesOfColumns } from '../areas/hourlyColumns';
import { completeSeries, type Lattice, nodesOf } from '../passage/lattice';
import { type WeatherField, type WeatherGrid, weatherGridFromSummary } from '../passage/weatherGrid';

/** The time series to request from one service. Up to ten of them use as much of the service's quota as one. */
interface ViewRequest {
  service: 'weather' | 'marine';
  names: Partial<Record<WeatherField, string>>;
  /** Key of the stored copy, for a start without a network. */
  storageKey: string;
}

const AIR: ViewRequest = {
  service: 'weather',
  names: {
    windSpeed: AIR_SERIES.windSpeed,
    windDirection: AIR_SERIES.windDirection,
    windGust: AIR_SERIES.windGust,
    pressure: AIR_SERIES.pressure,
    temperature: 'temperature_2m',
    visibility: 'visibility',
    cape: 'cape',
  },
  storageKey: 'brivanta-view-forecast',
};

const SEA: ViewRequest = {
  service: 'marine',
  names: {
    currentVelocity: SEA_SERIES.currentVelocity,
    currentDirection: SEA_SERIES.currentDirection,
    seaLevel: 'sea_level_height_msl',
  },
  storageKey: 'brivanta-view-sea',
};

const DAYS = 7;
/** Days to fetch before today: isobars are also drawn for the hour of a satellite image, which can be yesterday's. */
const PAST_DAYS = 1;
/** About eight views, at most twenty megabytes. */
const MAX_CACHED_PLACES = 2000;

/** The forecast over the visible part of the chart: hour by hour from yesterday to the seventh day. */
export interface ViewForecast {
  grid: WeatherGrid;
  /** Epoch milliseconds at which its oldest part was fetched. */
  fetchedAt: number;
  /** The reason why some of it is stale or missing; null if it is complete. */
  problem: Message | null;
}

/**
 * Returns the forecast at the nodes of a lattice. Fetches only nodes without a fresh cached forecast, and equal requests are
 * shared. Throws a `TextError` when there is nothing at all.
 */
export type FetchView = (lattice: Lattice, signal: AbortSignal) => Promise<ViewForecast>;

const keyOf = ({ lat, lng }: LatLng) => `${lat},${foldLongitude(lng)}`;

const StoredPoints = v.array(
  v.looseObject({
    lat: v.number(),
    lng: v.number(),
    times: v.array(v.number()),
    values: v.record(v.string(), v.custom<(number | null)[]>(Array.isArray)),
    fetchedAt: v.number(),
  }),
);

/** Converts points to a grid that begins yesterday. `points` has one for each node, undefined where nothing was fetched. */
async function gridOf(
  lattice: Lattice,
  points: readonly (PointSeries | undefined)[],
  { service, names }: ViewRequest,
): Promise<WeatherGrid> {
  const startMs = (Math.floor(Date.now() / DAY_MS) - PAST_DAYS) * DAY_MS;
  const times = Float64Array.from({ length: (PAST_DAYS + DAYS) * 24 }, (_, hour) => startMs + hour * HOUR_MS);
  const columns = points.map((point, node) => ({ node, columnOf: columnsOfSeries(point, names, startMs) }));
  const fields = Object.keys(names) as WeatherField[];
  const series = await seriesOfColumns(columns, fields, points.length, times.length);
  if (service === 'marine') await completeSeries(lattice, times, series);
  const timeRange = { startMs, endMs: times.at(-1) as number };
  return weatherGridFromSummary({ ...lattice, times, series, timeRange });
}

function viewFetcher(request: ViewRequest): FetchView {
  /** The cached points by place, in the order in which they were fetched. */
  const cachedPoints = new Map<string, PointSeries>();
  const share = shareRequests<ViewForecast>();
  /** Runs requests in turn. Two charts side by side need nearly the same places, so the second finds most in the cache. */
  const inOrder = serialQueue();

  function cache(points: readonly PointSeries[]) {
    for (const point of points) {
      cachedPoints.delete(keyOf(point));
      cachedPoints.set(keyOf(point), point);
    }
    const surplus = Math.max(0, cachedPoints.size - MAX_CACHED_PLACES);
    for (const key of [...cachedPoints.keys()].slice(0, surplus)) cachedPoints.delete(key);
  }

  /** Fills the cache with the places that the last session has stored. Only the first call does anything. */
  const restore = loadOnce(async () => {
    const stored = await getOfflineWeather(request.storageKey).catch(() => null);
    const points = v.safeParse(StoredPoints, stored);
    if (points.success) cache(points.output as unknown as PointSeries[]);
  });

  async function fetchMissing(places: readonly LatLng[], signal: AbortSignal): Promise<void> {
    const missing = places.filter((place) => {
      const point = cachedPoints.get(keyOf(place));
      return !point || !isFreshForecast(point);
    });
    if (missing.length === 0) return;
    // With a day more they still have all days after midnight.
    const series = { [request.service]: Object.values(request.names), days: DAYS + 1, pastDays: PAST_DAYS };
    const pointsAtATime = service('openMeteo').pointsAtATime ?? 1;
    // One batch after the other, so that a cancelled request keeps the batches that have arrived.
    for (let first = 0; first < missing.length; first += pointsAtATime) {
      cache(await fetchManyPoints(missing.slice(first, first + pointsAtATime), series, signal));
    }
    const points = places.flatMap((place) => cachedPoints.get(keyOf(place)) ?? []);
    void putOfflineWeather(request.storageKey, points).catch(() => {}); // the copy is optional
  }

  /** The marine service has nothing for nodes on land. */
  async function placesToFetch(nodes: readonly LatLng[]): Promise<readonly LatLng[]> {
    if (request.service === 'weather') return nodes;
    await ensureLandLoaded();
    return nodes.filter(({ lat, lng }) => !isLand(lat, foldLongitude(lng)));
  }

  async function load(lattice: Lattice, signal: AbortSignal): Promise<ViewForecast> {
    await restore();
    const nodes = nodesOf(lattice);
    const places = await placesToFetch(nodes);
    signal.throwIfAborted();
    let problem: Message | null = null;
    try {
      await fetchMissing(places, signal);
    } catch (error) {
      signal.throwIfAborted();
      problem = errorMessage(error);
    }
    const points = places.flatMap((place) => cachedPoints.get(keyOf(place)) ?? []);
    if (points.length === 0) throw new TextError(problem ?? '');
    const fetchedAt = Math.min(...points.map((point) => point.fetchedAt));
    const pointOfNode = nodes.map((node) => cachedPoints.get(keyOf(node)));
    return { grid: await gridOf(lattice, pointOfNode, request), fetchedAt, problem };
  }

  return (lattice, signal) => {
    const { bounds, rows, columns, latStep, lngStep } = lattice;
    const key = [bounds.south, bounds.west, rows, columns, latStep, lngStep].join();
    return share(key, (sharedSignal) => inOrder(() => load(lattice, sharedSignal)), signal);
  };
}

/** Wind, pressure, temperature, visibility and thunder. */
export const fetchViewForecast = viewFetcher(AIR);

/** Currents and sea levels. */
export const fetchViewSea = viewFetcher(SEA);
