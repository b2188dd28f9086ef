import { create } from 'zustand';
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
  UKHO_MAX_DAYS,
  type UkhoStation,
} from './ukhoTidalService';

const STEP_MS = HOUR_MS / 2;
/** Maximum distance between the way and a built-in station: a passage won't follow the way exactly. */
const BESIDE_NM = 10;
/** Spacing of the places for which stations are looked up. Off an American harbour, stations can be a mile apart. */
const SAMPLE_NM = 2;

/** Maximum number of stations. Each one costs a request that the sailor waits for; New York to Newport needs 50. */
const MAX_STATIONS = 80;
const TIMEOUT_MS = 15_000;
/** Maximum number of days that are fetched. */
const MAX_DAYS = 28;
/** Hours that are predicted beyond the passage's expected end, for waiting and delays. */
const WAITING_HOURS = 72;
/** Half the earth's circumference, so all stations are within it. */
const EARTH_NM = 11_000;

/** Places along a way, `SAMPLE_NM` apart. */
export const placesOn = (way: readonly LatLng[]): LatLng[] =>
  way.slice(1).flatMap((to, i) => {
    const from = way[i] as LatLng;
    const parts = Math.max(1, Math.ceil(haversineNm(from.lat, from.lng, to.lat, to.lng) / SAMPLE_NM));
    return Array.from({ length: parts + 1 }, (_, part) => placeOnLeg(from, to, part / parts));
  });

const isBeside = (places: readonly LatLng[], { lat, lng }: LatLng) =>
  places.some(
    (place) =>
      Math.abs(place.lat - lat) * 60 <= BESIDE_NM && haversineNm(place.lat, place.lng, lat, lng) <= BESIDE_NM,
  );

/** The stations that are nearest to one of the places and near enough to cover it, in the order of the places. */
export function stationsOn<S extends LatLng>(places: readonly LatLng[], stations: readonly S[]): S[] {
  const nearestStations = places.flatMap((place) => {
    let nearest: S | null = null;
    let leastNm = STREAM_REACH_NM;
    for (const station of stations) {
      if (Math.abs(place.lat - station.lat) * 60 > leastNm) continue; // most stations are far away
      const nm = haversineNm(place.lat, place.lng, station.lat, station.lng);
      if (nm > leastNm) continue;
      nearest = station;
      leastNm = nm;
    }
    return nearest ?? [];
  });
  return [...new Set(nearestStations)];
}

/** A service that predicts the streams of some waters. */
interface StreamService<S extends TidalStationSeries['station']> {
  waters: Box;
  /** Maximum number of days that it predicts for a passage. */
  maxDays: number;
  /** Days that are fetched besides those of a drawn passage, because its other departures are compared. */
  comparedDays: number;
  /** Time after which a station without predictions is asked again. Some never have any. */
  askAgainMs: number;
  find(near: LatLng, options: AskOptions): Promise<Settled<S[]>>;
  predict(
    station: S,
    fromMs: number,
    hours: number,
    options: AskOptions,
  ): Promise<Settled<StreamPrediction[]>>;
}

/** The American service. */
const NOAA: StreamService<NoaaStation> = {
  waters: { south: 17, north: 72, west: -180, east: -64 },
  maxDays: MAX_DAYS,
  comparedDays: 7,
  askAgainMs: HOUR_MS / 12,
  find: (near, options) => findNoaaCurrentStations(near, EARTH_NM, options),
  predict: fetchNoaaCurrentPredictions,
};

/** The British hydrographic office. Each day of a station is a request that the sailor pays for, so they are few. */
const UKHO: StreamService<UkhoStation> = {
  waters: { south: 49, north: 62, west: -12, east: 4 },
  maxDays: UKHO_MAX_DAYS,
  comparedDays: UKHO_MAX_DAYS - 1,
  askAgainMs: HOUR_MS,
  find: (_, options) => findUkhoStations(options),
  predict: fetchUkhoPredictions,
};

/** Whether a place lies in the waters of an outside service that predicts streams. */
export const hasStreamService = ({ lat, lng }: LatLng) =>
  [NOAA, ...(isUkhoConfigured() ? [UKHO] : [])].some(({ waters }) => boxContains(waters, lat, lng));

interface Fetched {
  series: TidalStationSeries[];
  isIncomplete: boolean;
}

/**
 * Fetches one service's predictions for the stations near the given places. Responses that arrive after the signal was aborted
 * count as missing.
 */
async function fetchStreams<S extends TidalStationSeries['station']>(
  { waters, find, predict }: StreamService<S>,
  allPlaces: readonly LatLng[],
  fromMs: number,
  toMs: number,
  signal: AbortSignal,
  isKnown: (station: S) => boolean = () => false,
): Promise<Fetched> {
  const places = allPlaces.filter(({ lat, lng }) => boxContains(waters, lat, lng));
  const [first] = places;
  if (!first) return { series: [], isIncomplete: false };
  const answer = await find(first, { signal }).catch(() => null);
  if (answer?.phase !== 'ready') return { series: [], isIncomplete: true };
  const stationsOnWay = stationsOn(places, answer.value).filter((station) => !isKnown(station));
  const hours = Math.ceil((toMs - fromMs) / HOUR_MS);
  const series = await Promise.all(
    stationsOnWay.slice(0, MAX_STATIONS).map(async (station) => {
      const answer = await predict(station, fromMs, hours, { signal }).catch(() => null);
      const hasFailed = !answer || answer.phase === 'failed';
      return { station, predictions: answer?.phase === 'ready' ? answer.value : [], hasFailed };
    }),
  );
  return {
    series,
    isIncomplete: stationsOnWay.length > MAX_STATIONS || series.some(({ hasFailed }) => hasFailed),
  };
}

/** Predictions for the built-in stations, which are French. */
const builtInSeries = (places: readonly LatLng[], fromMs: number, toMs: number) =>
  SHOM_TIDAL_STATIONS.filter((site) => isBeside(places, site)).map((site) =>
    seriesOf(site, fromMs, toMs + STEP_MS),
  );

const tableOrNull = (series: readonly TidalStationSeries[], fromMs: number, toMs: number) =>
  series.length > 0 ? streamTable(series, fromMs, toMs, STEP_MS) : null;

/** What the services have predicted since the program's start, for the ways of drawn and computed passages. */
export const usePredictedStreams = create<{
  series: readonly TidalStationSeries[];
  /** Whether the services have been asked for a drawn way, with or without success. */
  isAsked: boolean;
}>()(() => ({ series: [], isAsked: false }));

/** Adds predictions to those of other days. */
function keepPredictions(fetched: readonly TidalStationSeries[]) {
  const series = new Map(usePredictedStreams.getState().series.map((kept) => [kept.station.id, kept]));
  const known = fetched.filter(({ predictions }) => predictions.length > 0);
  if (known.length === 0) return;
  for (const { station, predictions } of known) {
    const [firstMs = 0, lastMs = 0] = [predictions[0]?.time, predictions.at(-1)?.time];
    const ofOtherDays = (series.get(station.id)?.predictions ?? []).filter(
      ({ time }) => time < firstMs || time > lastMs,
    );
    const inOrder = [...ofOtherDays, ...predictions].sort((a, b) => a.time - b.time);
    series.set(station.id, { station, predictions: inOrder });
  }
  usePredictedStreams.setState({ series: [...series.values()] });
}

/** The streams along a way that are known without a request: the built-in ones and `predicted`. Null where there are none. */
export function knownStreams(
  places: readonly LatLng[],
  departure: number,
  toMs: number,
  predicted: readonly TidalStationSeries[],
): StreamTable | null {
  const fromMs = Math.floor(departure / STEP_MS) * STEP_MS; // when the services' predictions are for
  const near = predicted.filter(({ station }) => isBeside(places, station));
  return tableOrNull([...builtInSeries(places, fromMs, toMs), ...near], fromMs, toMs);
}

/** Stations that were asked, with the days and the time. */
const askedStations = new Map<string, number>();

interface PassageTimes {
  departureMs: number;
  arrivalMs: number;
  nowMs: number;
}

/** Fetches the streams along a route as drawn into `usePredictedStreams`, unless they are there. */
export async function fetchStreamsAlong(way: readonly LatLng[], times: PassageTimes): Promise<void> {
  const places = placesOn(way);
  await Promise.all([
    fetchMissingStreams(NOAA, places, times),
    isUkhoConfigured() && fetchMissingStreams(UKHO, places, times),
  ]).finally(() => usePredictedStreams.setState({ isAsked: true }));
}

async function fetchMissingStreams<S extends TidalStationSeries['station']>(
  service: StreamService<S>,
  places: readonly LatLng[],
  { departureMs, arrivalMs, nowMs }: PassageTimes,
): Promise<void> {
  const { maxDays, comparedDays, askAgainMs } = service;
  const [today, departureDay, lastDay] = [Math.min(nowMs, departureMs), departureMs, arrivalMs].map(
    (timeMs) => Math.floor(timeMs / DAY_MS),
  ) as [number, number, number];
  const isSoon = departureDay - today < comparedDays && lastDay - today < maxDays;
  const firstDay = isSoon ? today : departureDay;
  const neededDays = Math.min(maxDays, lastDay - firstDay + 1);
  const isKnown = ({ id }: S) => {
    const kept = usePredictedStreams.getState().series.find(({ station }) => station.id === id);
    const knownDays = new Set(kept?.predictions.map(({ time }) => Math.floor(time / DAY_MS)));
    if (Array.from({ length: neededDays }, (_, i) => firstDay + i).every((day) => knownDays.has(day)))
      return true;
    const key = `${id} ${firstDay} ${neededDays}`;
    const wasAsked = Math.abs(nowMs - (askedStations.get(key) ?? 0)) < askAgainMs;
    if (!wasAsked) askedStations.set(key, nowMs);
    return wasAsked;
  };
  const days = Math.min(maxDays, neededDays + comparedDays);
  const signal = AbortSignal.timeout(TIMEOUT_MS);
  const [fromMs, toMs] = [firstDay * DAY_MS, (firstDay + days) * DAY_MS];
  const { series } = await fetchStreams(service, places, fromMs, toMs, signal, isKnown);
  keepPredictions(series);
}

export interface StreamsOnTheWay {
  /** Null where no streams are known. */
  table: StreamTable | null;
  /** There were too many stations, or a service failed or was too slow. */
  isIncomplete: boolean;
}

/**
 * The tidal streams along the possible ways of a passage, from the departure's UTC day to beyond the expected end.
 */
export async function streamsAlongWays(
  ways: readonly (readonly LatLng[])[],
  departure: number,
  hours: number,
  signal: AbortSignal,
): Promise<StreamsOnTheWay> {
  const places = ways.flatMap(placesOn);
  const fromMs = Math.floor(departure / DAY_MS) * DAY_MS;
  const toMs = fromMs + DAY_MS * Math.min(MAX_DAYS, Math.ceil(1 + (hours + WAITING_HOURS) / 24));
  const signalOrTimeout = AbortSignal.any([signal, AbortSignal.timeout(TIMEOUT_MS)]);
  const fetched = await Promise.all([
    fetchStreams(NOAA, places, fromMs, toMs, signalOrTimeout),
    ...(isUkhoConfigured() ? [fetchStreams(UKHO, places, fromMs, toMs, signalOrTimeout)] : []),
  ]);
  signal.throwIfAborted();
  const predicted = fetched.flatMap(({ series }) => series);
  keepPredictions(predicted);
  const series = [...builtInSeries(places, fromMs, toMs), ...predicted];
  return {
    table: tableOrNull(series, fromMs, toMs),
    isIncomplete: fetched.some(({ isIncomplete }) => isIncomplete),
  };
}
