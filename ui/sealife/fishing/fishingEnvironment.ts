import * as v from 'valibot';
import { RAD } from '../../../common/angles';
import type { ServiceId } from '../../../common/services';
import { foldLongitude, haversineNm, type LatLng } from '../../../common/sphere';
import { HOUR_MS } from '../../../common/utcTime';
import { mhwCategoryAt } from '../../climate/heatwaves/heatwaves';
import { heatwavesOfToday } from '../../climate/heatwaves/useHeatwaveSnapshot';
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

/** Null when nothing is there, and when nobody answers. */
async function answerOf<T>(
  id: ServiceId,
  path: string,
  schema: v.GenericSchema<unknown, T>,
  signal: AbortSignal,
  isCounted = true,
): Promise<T | null> {
  const askedAt = Date.now();
  const answer = await ask(id, path, schema, { signal });
  // What was on board cost no request.
  if (isCounted && !(answer.phase === 'ready' && answer.fetchedAt < askedAt)) countFishingApiCall();
  return answer.phase === 'ready' ? answer.value : null;
}

async function copernicusAt(product: CopernicusProduct, variable: string, at: LatLng, signal: AbortSignal) {
  const day = await answerOf(product, capabilitiesPath(product), NewestDay, signal, false);
  return day === null ? null : answerOf(product, valuePath(product, variable, day, at), FeatureValue, signal);
}

async function sshAt(at: LatLng, signal: AbortSignal) {
  const height = (north: number, east: number) =>
    copernicusAt(
      'copernicusSeaLevel',
      'sla',
      { lat: at.lat + north * SLOPE_DEG, lng: foldLongitude(at.lng + east * SLOPE_DEG) },
      signal,
    );
  const [sshM = null, ...around] = await Promise.all([
    height(0, 0),
    height(1, 0),
    height(-1, 0),
    height(0, 1),
    height(0, -1),
  ]);
  return { sshM, sshGradientMperKm: sshM === null ? null : slopeOf(at.lat, around) };
}

const Depths = v.pipe(
  v.object({ results: v.array(v.object({ elevation: v.nullable(v.number()) })) }),
  v.transform(({ results }) =>
    results.map(({ elevation }) => (elevation !== null && elevation < 0 ? -elevation : null)),
  ),
);

/** Metres, for fish: no keel may go by them. */
async function fetchDepthAt(points: readonly LatLng[], signal: AbortSignal): Promise<(number | null)[]> {
  const places = points.map(({ lat, lng }) => `${lat.toFixed(3)},${foldLongitude(lng).toFixed(3)}`).join('|');
  const found = await answerOf('seaDepths', `?locations=${places}`, Depths, signal);
  return points.map((_, i) => found?.[i] ?? null);
}

/** °C at this hour. */
async function temperaturesAt(points: readonly LatLng[], signal: AbortSignal): Promise<(number | null)[]> {
  const request = { marine: ['sea_surface_temperature'], days: 1 };
  const found = await fetchManyPoints(points, request, signal).catch(() => {
    signal.throwIfAborted();
    return [];
  });
  const hour = Math.floor(Date.now() / HOUR_MS) * HOUR_MS;
  return points.map((_, i) => {
    const { times = [], values = {} } = found[i] ?? {};
    return values.sea_surface_temperature?.[times.indexOf(hour)] ?? null;
  });
}

const PATIENCE_MS = 8000;

/** What takes longer isn't known yet. Its answer is kept, and serves the next press. */
const inTime = <T>(
  answer: Promise<T>,
  unknown: T,
  signal: AbortSignal,
  patienceMs = PATIENCE_MS,
): Promise<T> => Promise.race([answer, pause(patienceMs, signal).then(() => unknown)]);

/** Some 300 miles. Places near each other share the question. */
const NEAR_DEG = 5;
const NEAR_NM = 60 * NEAR_DEG;
const SHARED_DEG = 2.5;
/** All that most seas have of a species. */
const MOST_RECORDS = 100;
const Records = v.pipe(
  v.object({ results: v.array(v.object({ decimalLatitude: v.number(), decimalLongitude: v.number() })) }),
  v.transform(({ results }) => ({
    places: results.map((record) => ({ lat: record.decimalLatitude, lng: record.decimalLongitude })),
  })),
);

const sharedRange = (degrees: readonly number[]) => {
  const shared = degrees.map((one) => Math.round(one / SHARED_DEG) * SHARED_DEG);
  return [Math.min(...shared), Math.max(...shared)] as const;
};

/** Whether a species was recorded near each of the places; null where nobody tells. */
async function isRecordedNear(
  aphiaID: number,
  points: readonly LatLng[],
  signal: AbortSignal,
): Promise<(boolean | null)[]> {
  const [south, north] = sharedRange(points.map(({ lat }) => lat));
  const [west, east] = sharedRange(points.map(({ lng }) => lng));
  const aside = NEAR_DEG / Math.max(0.2, Math.cos(Math.max(-south, north) * RAD));
  const areas = obisGeometries({
    south: Math.max(-90, south - NEAR_DEG),
    north: Math.min(90, north + NEAR_DEG),
    west: west - aside,
    east: east + aside,
  });
  const isWide = Math.max(north - south, east - west) > SHARED_DEG;
  const most = isWide ? MOST_RECORDS : 1;
  const answers = await Promise.all(
    areas.map((area) => {
      const path = `/occurrence?taxonid=${aphiaID}&geometry=${encodeURIComponent(area)}&size=${most}`;
      return answerOf('obis', path, Records, signal, false);
    }),
  );
  const records = answers.flatMap((answer) => answer?.places ?? []);
  if (!isWide && records.length > 0) return points.map(() => true);
  const isNear = ({ lat, lng }: LatLng) =>
    records.some((record) => haversineNm(lat, lng, record.lat, record.lng) < NEAR_NM);
  const found: (boolean | null)[] = points.map((point) => isNear(point) || null);
  if (answers.includes(null)) return found;
  if (answers.every((answer) => (answer?.places.length ?? 0) < most))
    return found.map((isFound) => isFound ?? false);

  // There are more records than were told: the places without one are looked at more closely.
  const side = north - south > east - west ? 'lat' : 'lng';
  const left = [...points.keys()].filter((i) => !found[i]);
  left.sort((i, j) => (points[i]?.[side] ?? 0) - (points[j]?.[side] ?? 0));
  const middle = Math.ceil(left.length / 2);
  await Promise.all(
    [left.slice(0, middle), left.slice(middle)].map(async (half) => {
      if (half.length === 0) return;
      const places = half.flatMap((i) => points[i] ?? []);
      for (const [at, isFound] of (await isRecordedNear(aphiaID, places, signal)).entries())
        found[half[at] ?? -1] = isFound;
    }),
  );
  return found;
}

/** A wide zone takes several questions, and without their answers fish would score where they don't live. */
const ZONE_PATIENCE_MS = 60_000;

/** Whether each species was recorded near each of the places, by its id. What isn't known is left out. */
export async function recordedNear(
  points: readonly LatLng[],
  signal: AbortSignal,
): Promise<ReadonlyMap<string, boolean>[]> {
  const patienceMs = points.length > 1 ? ZONE_PATIENCE_MS : PATIENCE_MS;
  const found = await Promise.all(
    FISHING_SPECIES.map(async ({ id, aphiaID }) => {
      const answer = await inTime(isRecordedNear(aphiaID, points, signal), [], signal, patienceMs);
      return { id, answer };
    }),
  );
  return points.map(
    (_, i) =>
      new Map(
        found.flatMap(({ id, answer }) => {
          const isFound = answer[i] ?? null;
          return isFound === null ? [] : [[id, isFound] as const];
        }),
      ),
  );
}

const WORKERS = 3;

/**
 * What is known today of places near each other. Each is told as soon as it is known. Rejects only when it was cancelled.
 */
export async function gatherEnvironments(
  points: readonly LatLng[],
  signal: AbortSignal,
  onFound: (environment: FishingEnvironment, index: number) => void,
): Promise<void> {
  if (points.length === 0) return;
  const [depths, temperatures, recorded, heatwaves] = await Promise.all([
    inTime(fetchDepthAt(points, signal), [], signal),
    temperaturesAt(points, signal),
    recordedNear(points, signal),
    heatwavesOfToday(),
  ]);
  const now = Date.now();
  const waiting = [...points.entries()];
  // Somebody waits for a single place; the many of a zone queue for their answers.
  const soon = <T>(answer: Promise<T>, unknown: T) =>
    points.length > 1 ? answer : inTime(answer, unknown, signal);
  const work = async () => {
    for (let next = waiting.shift(); next; next = waiting.shift()) {
      const [i, at] = next;
      const [ssh, chlMgM3] = await Promise.all([
        soon(sshAt(at, signal), { sshM: null, sshGradientMperKm: null }),
        soon(copernicusAt('copernicusChlorophyll', 'CHL', at, signal), null),
      ]);
      signal.throwIfAborted();
      const environment = {
        lat: at.lat,
        gatheredMs: now,
        month: new Date(now).getUTCMonth() + 1,
        moonPhase: moonPhaseFraction(now),
        ...ssh,
        chlMgM3,
        recorded: recorded[i] ?? new Map(),
        sstC: temperatures[i] ?? null,
        depthM: depths[i] ?? null,
        mhwCategory: mhwCategoryAt(heatwaves, at.lat, foldLongitude(at.lng)),
      };
      onFound(environment, i);
    }
  };
  await Promise.all(Array.from({ length: WORKERS }, work));
}
