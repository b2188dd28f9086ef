import * as v from 'valibot';
import { create } from 'zustand';
import { type Box, boxContains, haversineNm, type LatLng, placeOnLeg } from '../../../common/sphere';
import { DAY_MS, HOUR_MS } from '../../../common/utcTime';
import { loadOnce } from '../../core/loadOnce';
import type { AskOptions, Settled } from '../../core/net/ask';
import { storedResponse, storeResponse } from '../../core/net/responseStore';
import { service } from '../../core/net/services';
import { isNearLand } from '../../geo/land/landNearby';
import { ensureLandLoaded } from '../../geo/land/loadLand';
import { loadTidalStreamAtlas } from './atlas';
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
  id: string;
  waters: Box;
  /** The places that may lie near one of its stations, for when its list of them is missing. */
  mayCover(places: readonly LatLng[]): Promise<LatLng[]>;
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
  id: 'NOAA',
  waters: { south: 17, north: 72, west: -180, east: -64 },
  async mayCover(places) {
    const stations = await loadTidalStreamAtlas();
    return places.filter((place) => isBeside(stations, place));
  },
  maxDays: MAX_DAYS,
  comparedDays: 7,
  askAgainMs: HOUR_MS / 12,
  find: (near, options) => findNoaaCurrentStations(near, EARTH_NM, options),
  predict: fetchNoaaCurrentPredictions,
};

/** The British hydrographic office. Each day of a station is a request that the sailor pays for, so they are few. */
const UKHO: StreamService<UkhoStation> = {
  id: 'UKHO',
  waters: { south: 49, north: 62, west: -12, east: 4 },
  async mayCover(places) {
    await ensureLandLoaded();
    return places.filter((place) => isNearLand(place, BESIDE_NM));
  },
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
  /** Stations whose request failed are part of it, with `hasFailed`. */
  series: TidalStationSeries[];
  /** The service whose list of stations is known. */
  listed?: string;
  hasTooMany?: boolean;
}

/** Id of a place that stands for the unknown stations around it. */
const unlistedId = (service: string, { lat, lng }: LatLng) =>
  `unlisted ${service} ${lat.toFixed(1)} ${lng.toFixed(1)}`;

/** Without a list of stations, the places near which there may be one have unknown streams, unless some are on board. */
async function unlistedSeries(
  { id, mayCover }: Pick<StreamService<never>, 'id' | 'mayCover'>,
  places: readonly LatLng[],
): Promise<TidalStationSeries[]> {
  const onBoard = usePredictedStreams.getState().series.filter(({ predictions }) => predictions.length > 0);
  const stations = onBoard.map(({ station }) => station);
  const uncovered = places.filter((place) => !isBeside(stations, place));
  const covered = await mayCover(uncovered).catch(() => uncovered);
  const byId = new Map(covered.map(({ lat, lng }) => [unlistedId(id, { lat, lng }), { lat, lng }]));
  return Array.from(byId, ([id, place]) => ({
    station: { id, name: '', ...place },
    predictions: [],
    hasFailed: true,
  }));
}

/**
 * Fetches one service's predictions for the stations near the given places. Responses that arrive after the signal was aborted
 * count as failed.
 */
async function fetchStreams<S extends TidalStationSeries['station']>(
  service: StreamService<S>,
  allPlaces: readonly LatLng[],
  fromMs: number,
  toMs: number,
  signal: AbortSignal,
  { isKnown = () => false, onAsk = () => {} }: { isKnown?(station: S): boolean; onAsk?(): void } = {},
): Promise<Fetched> {
  const { id, waters, find, predict } = service;
  const places = allPlaces.filter(({ lat, lng }) => boxContains(waters, lat, lng));
  const [first] = places;
  if (!first) return { series: [] };
  const answer = await find(first, { signal }).catch(() => null);
  if (!answer || answer.phase === 'failed') return { series: await unlistedSeries(service, places) };
  const stations = answer.phase === 'ready' ? answer.value : [];
  const stationsOnWay = stationsOn(places, stations).filter((station) => !isKnown(station));
  onAsk();
  const hours = Math.ceil((toMs - fromMs) / HOUR_MS);
  const series = await Promise.all(
    stationsOnWay.slice(0, MAX_STATIONS).map(async (station) => {
      const answer = await predict(station, fromMs, hours, { signal }).catch(() => null);
      const hasFailed = !answer || answer.phase === 'failed';
      return { station, predictions: answer?.phase === 'ready' ? answer.value : [], hasFailed };
    }),
  );
  return { series, listed: id, hasTooMany: stationsOnWay.length > MAX_STATIONS };
}

/** Predictions for the built-in stations, which are French. */
const builtInSeries = (places: readonly LatLng[], fromMs: number, toMs: number) =>
  SHOM_TIDAL_STATIONS.filter((site) => isBeside(places, site)).map((site) =>
    seriesOf(site, fromMs, toMs + STEP_MS),
  );

const tableOrNull = (series: readonly TidalStationSeries[], fromMs: number, toMs: number) =>
  series.length > 0 ? streamTable(series, fromMs, toMs, STEP_MS) : null;

/** What the services have predicted, for the ways of drawn and computed passages. */
export const usePredictedStreams = create<{
  /** Those whose last request failed have `hasFailed`, and the predictions from before. */
  series: readonly TidalStationSeries[];
  /** Whether the services have been asked for a drawn way, with or without success. */
  isAsked: boolean;
  /** Number of drawn ways for which streams are awaited that weren't asked for before. */
  awaited: number;
}>()(() => ({ series: [], isAsked: false, awaited: 0 }));

/** Adds predictions to those of other days, and marks the stations that didn't answer. */
function keepPredictions(fetched: readonly Fetched[]) {
  const before = usePredictedStreams.getState().series;
  const isListed = ({ station }: TidalStationSeries) =>
    fetched.some(({ listed }) => listed && station.id.startsWith(`unlisted ${listed} `));
  const series = new Map(
    before.filter((kept) => !isListed(kept)).map((kept) => [kept.station.id, kept] as const),
  );
  for (const { station, predictions, hasFailed = false } of fetched.flatMap(({ series }) => series)) {
    const kept = series.get(station.id);
    if (predictions.length > 0) {
      const [firstMs = 0, lastMs = 0] = [predictions[0]?.time, predictions.at(-1)?.time];
      const ofOtherDays = (kept?.predictions ?? []).filter(({ time }) => time < firstMs || time > lastMs);
      const inOrder = [...ofOtherDays, ...predictions].sort((a, b) => a.time - b.time);
      series.set(station.id, { station, predictions: inOrder });
    } else if ((kept?.hasFailed ?? false) !== hasFailed)
      series.set(station.id, { station, predictions: kept?.predictions ?? [], hasFailed });
  }
  const after = [...series.values()];
  // Each change has all passages computed again.
  if (after.length === before.length && after.every((kept, i) => kept === before[i])) return;
  usePredictedStreams.setState({ series: after });
  void storePredictions(after).catch(() => {}); // they can be fetched again
}

/** Address in the store of responses, which "Clear all caches" empties. */
const storedAt = () => `${service('noaaTides').url}/predicted-tidal-streams`;
const StoredStreams = v.array(
  v.object({
    station: v.object({ id: v.string(), name: v.string(), lat: v.number(), lng: v.number() }),
    predictions: v.array(v.object({ time: v.number(), speed: v.number(), direction: v.number() })),
  }),
);

/** Stores the predictions from yesterday on, because the services' responses can be found again on the same day only. */
async function storePredictions(series: readonly TidalStationSeries[]) {
  const fetchedAt = Date.now();
  const lasting = series
    .map(({ station: { id, name, lat, lng }, predictions }) => ({
      station: { id, name, lat, lng },
      predictions: predictions.filter(({ time }) => time > fetchedAt - DAY_MS),
    }))
    .filter(({ predictions }) => predictions.length > 0);
  if (lasting.length > 0)
    await storeResponse(storedAt(), { text: JSON.stringify(lasting), fetchedAt }, MAX_DAYS);
}

/** Reads the predictions that earlier sessions have stored, once. */
const restorePredictions = loadOnce(async () => {
  const stored = await storedResponse(storedAt(), 0).catch(() => null);
  if (!stored) return;
  const { success, output } = v.safeParse(v.pipe(v.string(), v.parseJson(), StoredStreams), stored.text);
  if (success) usePredictedStreams.setState({ series: output });
});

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

/**
 * Fetches the streams along a route as drawn into `usePredictedStreams`, unless they are there. With `isForced`, for the sailor's
 * own request, stations that have just failed are asked again at once.
 */
export async function fetchStreamsAlong(
  way: readonly LatLng[],
  times: PassageTimes,
  { isForced = false } = {},
): Promise<void> {
  if (isForced) askedStations.clear();
  const places = placesOn(way);
  await restorePredictions();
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
  let isFirstRequest = false;
  const isKnown = ({ id }: S) => {
    const kept = usePredictedStreams.getState().series.find(({ station }) => station.id === id);
    const knownDays = new Set(kept?.predictions.map(({ time }) => Math.floor(time / DAY_MS)));
    if (Array.from({ length: neededDays }, (_, i) => firstDay + i).every((day) => knownDays.has(day)))
      return true;
    const key = `${id} ${firstDay} ${neededDays}`;
    const wasAsked = Math.abs(nowMs - (askedStations.get(key) ?? 0)) < askAgainMs;
    isFirstRequest ||= !askedStations.has(key);
    if (!wasAsked) askedStations.set(key, nowMs);
    return wasAsked;
  };
  const days = Math.min(maxDays, neededDays + comparedDays);
  const signal = AbortSignal.timeout(TIMEOUT_MS);
  const [fromMs, toMs] = [firstDay * DAY_MS, (firstDay + days) * DAY_MS];
  const addAwaited = (ways: 1 | -1) =>
    isFirstRequest && usePredictedStreams.setState(({ awaited }) => ({ awaited: awaited + ways }));
  const onAsk = () => addAwaited(1);
  const fetched = await fetchStreams(service, places, fromMs, toMs, signal, { isKnown, onAsk });
  keepPredictions([fetched]);
  addAwaited(-1);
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
  await restorePredictions();
  const signalOrTimeout = AbortSignal.any([signal, AbortSignal.timeout(TIMEOUT_MS)]);
  const fetched = await Promise.all([
    fetchStreams(NOAA, places, fromMs, toMs, signalOrTimeout),
    ...(isUkhoConfigured() ? [fetchStreams(UKHO, places, fromMs, toMs, signalOrTimeout)] : []),
  ]);
  signal.throwIfAborted();
  keepPredictions(fetched);
  const table = knownStreams(places, fromMs, toMs, usePredictedStreams.getState().series);
  const untilMs = departure + hours * HOUR_MS;
  return {
    table,
    isIncomplete:
      fetched.some(({ hasTooMany }) => hasTooMany) ||
      (table?.missing ?? []).some(({ knownUntilMs }) => knownUntilMs < untilMs),
  };
}
