import * as v from 'valibot';
import { RAD } from '../../../common/angles';
import type { ServiceId } from '../../../common/services';
import { foldLongitude, haversineNm, type LatLng } from '../../../common/sphere';
import { HOUR_MS } from '../../../common/utcTime';
import { mhwCategoryAt } from '../../climate/heatwaves/heatwaves';
import { recentHeatwaves } from '../../climate/heatwaves/useHeatwaveSnapshot';
import { ask } from '../../core/net/ask';
import { fetchManyPoints } from '../../core/net/manyPoints';
import { pause } from '../../core/net/pause';
import {
  type CopernicusProduct,
  capabilitiesPath,
  FeatureValue,
  NewestDay,
  valuePath,
} from '../../ocean/fromSpace/copernicus';
import { obisGeometries } from '../obisArea';
import { countFishingApiCall } from './fishingBudget';
import {
  FISHING_SPECIES,
  type FishingEnvironment,
  moonPhaseFraction,
  SLOPE_DEG,
  slopeOf,
} from './fishingModel';

/** Requests a value from a service, and counts it for the day's total in the panel. Null when the service has none or fails. */
async function requestValue<T>(
  id: ServiceId,
  path: string,
  schema: v.GenericSchema<unknown, T>,
  signal: AbortSignal,
  isCounted = true,
): Promise<T | null> {
  const askedAt = Date.now();
  const answer = await ask(id, path, schema, { signal });
  // A cached response cost no request.
  if (isCounted && !(answer.phase === 'ready' && answer.fetchedAt < askedAt)) countFishingApiCall();
  return answer.phase === 'ready' ? answer.value : null;
}

async function copernicusAt(
  product: CopernicusProduct,
  variable: string,
  position: LatLng,
  signal: AbortSignal,
) {
  const day = await requestValue(product, capabilitiesPath(product), NewestDay, signal, false);
  return day === null
    ? null
    : requestValue(product, valuePath(product, variable, day, position), FeatureValue, signal);
}

/** Sea surface height at a place, and its slope. */
async function sshNear(position: LatLng, signal: AbortSignal) {
  const height = (north: number, east: number) =>
    copernicusAt(
      'copernicusSeaLevel',
      'sla',
      { lat: position.lat + north * SLOPE_DEG, lng: foldLongitude(position.lng + east * SLOPE_DEG) },
      signal,
    );
  const [sshM = null, ...around] = await Promise.all([
    height(0, 0),
    height(1, 0),
    height(-1, 0),
    height(0, 1),
    height(0, -1),
  ]);
  return { sshM, sshGradientMperKm: sshM === null ? null : slopeOf(position.lat, around) };
}

const Depths = v.pipe(
  v.object({ results: v.array(v.object({ elevation: v.nullable(v.number()) })) }),
  v.transform(({ results }) =>
    results.map(({ elevation }) => (elevation !== null && elevation < 0 ? -elevation : null)),
  ),
);

/** Depths in metres. Good enough for fish, but not for navigation. */
async function fetchDepthAt(points: readonly LatLng[], signal: AbortSignal): Promise<(number | null)[]> {
  const places = points.map(({ lat, lng }) => `${lat.toFixed(3)},${foldLongitude(lng).toFixed(3)}`).join('|');
  const depths = await requestValue('seaDepths', `?locations=${places}`, Depths, signal);
  return points.map((_, i) => depths?.[i] ?? null);
}

/** Water temperatures in °C for the present hour. */
async function temperaturesAt(points: readonly LatLng[], signal: AbortSignal): Promise<(number | null)[]> {
  const request = { marine: ['sea_surface_temperature'], days: 1 };
  const forecasts = await fetchManyPoints(points, request, signal).catch(() => {
    signal.throwIfAborted();
    return [];
  });
  const hour = Math.floor(Date.now() / HOUR_MS) * HOUR_MS;
  return points.map((_, i) => {
    const { times = [], values = {} } = forecasts[i] ?? {};
    return values.sea_surface_temperature?.[times.indexOf(hour)] ?? null;
  });
}

const TIMEOUT_MS = 8000;

/** Resolves to `unknown` after a timeout. The request itself continues, and its response is cached for the next time. */
const withTimeout = <T>(
  answer: Promise<T>,
  unknown: T,
  signal: AbortSignal,
  timeoutMs = TIMEOUT_MS,
): Promise<T> => Promise.race([answer, pause(timeoutMs, signal).then(() => unknown)]);

/** Maximum distance from a place at which a record of a species counts as near it. */
const NEAR_DEG = 5;
const NEAR_NM = 60 * NEAR_DEG;
/** Search areas are rounded to this, so that nearby places share a cached request. */
const SHARED_DEG = 2.5;
/** Maximum number of records in a response. In most seas a species has fewer. */
const MAX_RECORDS = 100;
const Records = v.pipe(
  v.object({ results: v.array(v.object({ decimalLatitude: v.number(), decimalLongitude: v.number() })) }),
  v.transform(({ results }) => ({
    places: results.map((record) => ({ lat: record.decimalLatitude, lng: record.decimalLongitude })),
  })),
);

const sharedRange = (degrees: readonly number[]) => {
  const shared = degrees.map((value) => Math.round(value / SHARED_DEG) * SHARED_DEG);
  return [Math.min(...shared), Math.max(...shared)] as const;
};

/** The area in which records count as near some places. */
function searchAreaAround(points: readonly LatLng[]) {
  const [south, north] = sharedRange(points.map(({ lat }) => lat));
  const [west, east] = sharedRange(points.map(({ lng }) => lng));
  const nearLngDeg = NEAR_DEG / Math.max(0.2, Math.cos(Math.max(-south, north) * RAD));
  return {
    box: {
      south: Math.max(-90, south - NEAR_DEG),
      north: Math.min(90, north + NEAR_DEG),
      west: west - nearLngDeg,
      east: east + nearLngDeg,
    },
    isWide: Math.max(north - south, east - west) > SHARED_DEG,
    longerSide: north - south > east - west ? ('lat' as const) : ('lng' as const),
  };
}

/**
 * Whether OBIS, a database of sightings, has a species near each of the places; null where unknown. When an area has more records
 * than one response holds, it is halved and searched again.
 */
async function isRecordedNear(
  aphiaID: number,
  points: readonly LatLng[],
  signal: AbortSignal,
): Promise<(boolean | null)[]> {
  const { box, isWide, longerSide } = searchAreaAround(points);
  // In a small area a single record counts for all places.
  const limit = isWide ? MAX_RECORDS : 1;
  const responses = await Promise.all(
    obisGeometries(box).map((area) => {
      const path = `/occurrence?taxonid=${aphiaID}&geometry=${encodeURIComponent(area)}&size=${limit}`;
      return requestValue('obis', path, Records, signal, false);
    }),
  );
  const records = responses.flatMap((response) => response?.places ?? []);
  if (!isWide && records.length > 0) return points.map(() => true);

  const isNearRecord = ({ lat, lng }: LatLng) =>
    records.some((record) => haversineNm(lat, lng, record.lat, record.lng) < NEAR_NM);
  const isRecorded: (boolean | null)[] = points.map((point) => isNearRecord(point) || null);
  if (responses.includes(null)) return isRecorded;
  const hasAllRecords = responses.every((response) => (response?.places.length ?? 0) < limit);
  if (hasAllRecords) return isRecorded.map((value) => value ?? false);

  const undecided = [...points.keys()].filter((i) => !isRecorded[i]);
  undecided.sort((i, j) => (points[i]?.[longerSide] ?? 0) - (points[j]?.[longerSide] ?? 0));
  const middle = Math.ceil(undecided.length / 2);
  await Promise.all(
    [undecided.slice(0, middle), undecided.slice(middle)].map(async (half) => {
      if (half.length === 0) return;
      const places = half.flatMap((i) => points[i] ?? []);
      const results = await isRecordedNear(aphiaID, places, signal);
      for (const [i, index] of half.entries()) isRecorded[index] = results[i] ?? null;
    }),
  );
  return isRecorded;
}

/**
 * Timeout for the records of species in a zone. A wide one takes several requests, and without their responses fish would get
 * scores where they don't live.
 */
const ZONE_RECORDS_TIMEOUT_MS = 60_000;

/** For each place, whether each species (by its id) was recorded near it. Unknown ones are left out. */
export async function recordedNear(
  points: readonly LatLng[],
  signal: AbortSignal,
): Promise<ReadonlyMap<string, boolean>[]> {
  const timeoutMs = points.length > 1 ? ZONE_RECORDS_TIMEOUT_MS : TIMEOUT_MS;
  const answers = await Promise.all(
    FISHING_SPECIES.map(async ({ id, aphiaID }) => {
      const answer = await withTimeout(isRecordedNear(aphiaID, points, signal), [], signal, timeoutMs);
      return { id, answer };
    }),
  );
  return points.map(
    (_, i) =>
      new Map(
        answers.flatMap(({ id, answer }) => {
          const isRecorded = answer[i] ?? null;
          return isRecorded === null ? [] : [[id, isRecorded] as const];
        }),
      ),
  );
}

/** Number of places whose satellite data are requested at the same time. */
const MAX_PARALLEL = 3;

/**
 * Gathers today's conditions at some places near each other. `onFound` gets each place as soon as it is ready.
 * Rejects only when aborted.
 */
export async function gatherEnvironments(
  points: readonly LatLng[],
  signal: AbortSignal,
  onFound: (environment: FishingEnvironment, index: number) => void,
): Promise<void> {
  if (points.length === 0) return;
  const [depths, temperatures, recorded, heatwaves] = await Promise.all([
    withTimeout(fetchDepthAt(points, signal), [], signal),
    temperaturesAt(points, signal),
    recordedNear(points, signal),
    recentHeatwaves(),
  ]);
  const now = Date.now();
  const waiting = [...points.entries()];
  // Satellite data have a timeout only for a single place, as the sailor waits for it. Those of a zone wait in a queue.
  const limited = <T>(answer: Promise<T>, unknown: T) =>
    points.length > 1 ? answer : withTimeout(answer, unknown, signal);
  const work = async () => {
    for (let next = waiting.shift(); next; next = waiting.shift()) {
      const [i, position] = next;
      const [ssh, chlMgM3] = await Promise.all([
        limited(sshNear(position, signal), { sshM: null, sshGradientMperKm: null }),
        limited(copernicusAt('copernicusChlorophyll', 'CHL', position, signal), null),
      ]);
      signal.throwIfAborted();
      const environment = {
        lat: position.lat,
        gatheredMs: now,
        month: new Date(now).getUTCMonth() + 1,
        moonPhase: moonPhaseFraction(now),
        ...ssh,
        chlMgM3,
        recorded: recorded[i] ?? new Map(),
        sstC: temperatures[i] ?? null,
        depthM: depths[i] ?? null,
        mhwCategory: mhwCategoryAt(heatwaves, position.lat, foldLongitude(position.lng)),
      };
      onFound(environment, i);
    }
  };
  await Promise.all(Array.from({ length: MAX_PARALLEL }, work));
}
