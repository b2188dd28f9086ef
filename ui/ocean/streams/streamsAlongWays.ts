import { type Box, boxContains, haversineNm, type LatLng, placeOnLeg } from '../../../common/sphere';
import { DAY_MS, HOUR_MS } from '../../../common/utcTime';
import type { AskOptions, Settled } from '../../core/net/ask';
import { fetchNoaaCurrentPredictions, findNoaaCurrentStations, type NoaaStation } from './noaaStreams';
import { SHOM_TIDAL_STATIONS, seriesOf } from './shomCurrentService';
import { type StreamTable, streamTable } from './streamField';
import { STREAM_REACH_NM, type StreamPrediction, type TidalStationSeries } from './tidalStation';
import {
  fetchUkhoPredictions,
  findUkhoStations,
  isUkhoConfigured,
  type UkhoStation,
} from './ukhoTidalService';

const STEP_MS = HOUR_MS / 2;
/** Passages stray from the ways by water. */
const BESIDE_NM = 10;
/** Off an American harbour each mile can have a station of its own. */
const EVERY_NM = 2;

/** Each station is a request, and the sailor waits for the answers. New York to Newport takes 50. */
const MOST_FETCHED = 80;
const PATIENCE_MS = 15_000;
/** The service tells a month at a time. */
const MOST_DAYS = 28;
const WAITING_HOURS = 72;
const EARTH_NM = 11_000;

export const placesOn = (way: readonly LatLng[]): LatLng[] =>
  way.slice(1).flatMap((to, i) => {
    const from = way[i] as LatLng;
    const parts = Math.max(1, Math.ceil(haversineNm(from.lat, from.lng, to.lat, to.lng) / EVERY_NM));
    return Array.from({ length: parts + 1 }, (_, part) => placeOnLeg(from, to, part / parts));
  });

const isBeside = (places: readonly LatLng[], { lat, lng }: LatLng) =>
  places.some(
    (place) =>
      Math.abs(place.lat - lat) * 60 <= BESIDE_NM && haversineNm(place.lat, place.lng, lat, lng) <= BESIDE_NM,
  );

/** The stations that speak for the water on the ways, in the order in which a boat meets them. */
export function stationsOn<S extends LatLng>(places: readonly LatLng[], stations: readonly S[]): S[] {
  const met = places.flatMap((place) => {
    let nearest: S[] = [];
    let least = STREAM_REACH_NM;
    for (const station of stations) {
      if (Math.abs(place.lat - station.lat) * 60 > least) continue; // most stations are far away
      const nm = haversineNm(place.lat, place.lng, station.lat, station.lng);
      if (nm <= least) [nearest, least] = [[station], nm];
    }
    return nearest;
  });
  return [...new Set(met)];
}

/** A service that predicts the streams of some waters. */
interface StreamService<S extends TidalStationSeries['station']> {
  waters: Box;
  find(near: LatLng, options: AskOptions): Promise<Settled<S[]>>;
  predict(
    station: S,
    fromMs: number,
    hours: number,
    options: AskOptions,
  ): Promise<Settled<StreamPrediction[]>>;
}

const NOAA: StreamService<NoaaStation> = {
  waters: { south: 17, north: 72, west: -180, east: -64 },
  find: (near, options) => findNoaaCurrentStations(near, EARTH_NM, options),
  predict: fetchNoaaCurrentPredictions,
};

const UKHO: StreamService<UkhoStation> = {
  waters: { south: 49, north: 62, west: -12, east: 4 },
  find: (_, options) => findUkhoStations(options),
  predict: fetchUkhoPredictions,
};

/** Whether a service predicts the streams of these waters. */
export const hasStreamService = ({ lat, lng }: LatLng) =>
  [NOAA, ...(isUkhoConfigured() ? [UKHO] : [])].some(({ waters }) => boxContains(waters, lat, lng));

interface Fetched {
  series: TidalStationSeries[];
  isIncomplete: boolean;
}

async function fetchedStreams<S extends TidalStationSeries['station']>(
  { waters, find, predict }: StreamService<S>,
  ways: readonly LatLng[],
  fromMs: number,
  toMs: number,
  signal: AbortSignal,
): Promise<Fetched> {
  const places = ways.filter(({ lat, lng }) => boxContains(waters, lat, lng));
  const [first] = places;
  if (!first) return { series: [], isIncomplete: false };
  const found = await find(first, { signal }).catch(() => null);
  if (found?.phase !== 'ready') return { series: [], isIncomplete: true };
  const met = stationsOn(places, found.value);
  const hours = Math.ceil((toMs - fromMs) / HOUR_MS);
  const series = await Promise.all(
    met.slice(0, MOST_FETCHED).map(async (station) => {
      // When the time is up, what has come by then counts.
      const answer = await predict(station, fromMs, hours, { signal }).catch(() => null);
      const hasFailed = !answer || answer.phase === 'failed';
      return { station, predictions: answer?.phase === 'ready' ? answer.value : [], hasFailed };
    }),
  );
  return { series, isIncomplete: met.length > MOST_FETCHED || series.some(({ hasFailed }) => hasFailed) };
}

/** The streams that are worked out on board, for places along a way; null where there are none. */
export function builtInStreams(places: readonly LatLng[], fromMs: number, toMs: number): StreamTable | null {
  const series = SHOM_TIDAL_STATIONS.filter((site) => isBeside(places, site)).map((site) =>
    seriesOf(site, fromMs, toMs + STEP_MS),
  );
  return series.length > 0 ? streamTable(series, fromMs, toMs, STEP_MS) : null;
}

export interface StreamsOnTheWay {
  /** Null where no streams are known. */
  table: StreamTable | null;
  /** The service didn't tell all that it knows there, or not in time. */
  isIncomplete: boolean;
}

/** The tidal streams along the ways of a passage, for so many hours. */
export async function streamsAlongWays(
  ways: readonly (readonly LatLng[])[],
  departure: number,
  hours: number,
  signal: AbortSignal,
): Promise<StreamsOnTheWay> {
  const places = ways.flatMap(placesOn);
  const fromMs = Math.floor(departure / DAY_MS) * DAY_MS;
  const toMs = fromMs + DAY_MS * Math.min(MOST_DAYS, Math.ceil(1 + (hours + WAITING_HOURS) / 24));
  const builtIn = SHOM_TIDAL_STATIONS.filter((site) => isBeside(places, site));
  const inTime = AbortSignal.any([signal, AbortSignal.timeout(PATIENCE_MS)]);
  const fetched = await Promise.all([
    fetchedStreams(NOAA, places, fromMs, toMs, inTime),
    ...(isUkhoConfigured() ? [fetchedStreams(UKHO, places, fromMs, toMs, inTime)] : []),
  ]);
  signal.throwIfAborted();
  const series = [
    ...builtIn.map((site) => seriesOf(site, fromMs, toMs + STEP_MS)),
    ...fetched.flatMap((service) => service.series),
  ];
  return {
    table: series.length > 0 ? streamTable(series, fromMs, toMs, STEP_MS) : null,
    isIncomplete: fetched.some(({ isIncomplete }) => isIncomplete),
  };
}
