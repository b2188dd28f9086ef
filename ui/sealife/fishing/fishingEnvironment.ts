import * as v from 'valibot';
import { RAD } from '../../../common/angles';
import type { ServiceId } from '../../../common/services';
import { foldLongitude, type LatLng } from '../../../common/sphere';
import { HOUR_MS } from '../../../common/utcTime';
import { mhwCategoryAt } from '../../climate/heatwaves/heatwaves';
import { heatwavesOfToday } from '../../climate/heatwaves/useHeatwaveSnapshot';
import { ask } from '../../core/net/ask';
import { fetchManyPoints } from '../../core/net/manyPoints';
import { pause } from '../../core/net/pause';
import {
  type CopernicusProduct,
  daysPath,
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
  const day = await answerOf(product, daysPath(product), NewestDay, signal, false);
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
const inTime = <T>(answer: Promise<T>, unknown: T, signal: AbortSignal): Promise<T> =>
  Promise.race([answer, pause(PATIENCE_MS, signal).then(() => unknown)]);

/** Some 300 miles. Places near each other share the question. */
const NEAR_DEG = 5;
const SHARED_DEG = 2.5;
const IsRecorded = v.pipe(
  v.object({ results: v.array(v.unknown()) }),
  v.transform(({ results }) => ({ isRecorded: results.length > 0 })),
);

const sharedRange = (degrees: readonly number[]) => {
  const shared = degrees.map((one) => Math.round(one / SHARED_DEG) * SHARED_DEG);
  return [Math.min(...shared), Math.max(...shared)] as const;
};

/** Whether each species was recorded around all of the places, by its id. What isn't known of each of them is left out. */
export async function recordedNear(
  points: readonly LatLng[],
  signal: AbortSignal,
): Promise<ReadonlyMap<string, boolean>> {
  const [south, north] = sharedRange(points.map(({ lat }) => lat));
  const [west, east] = sharedRange(points.map(({ lng }) => lng));
  const aside = NEAR_DEG / Math.max(0.2, Math.cos(Math.max(-south, north) * RAD));
  const areas = obisGeometries({
    south: Math.max(-90, south - NEAR_DEG),
    north: Math.min(90, north + NEAR_DEG),
    west: west - aside,
    east: east + aside,
  });
  // A record somewhere around a wide zone tells nothing of a single place in it.
  const isWide = Math.max(north - south, east - west) > SHARED_DEG;
  const found = await Promise.all(
    FISHING_SPECIES.map(async ({ id, aphiaID }) => {
      const asked = Promise.all(
        areas.map((area) =>
          answerOf(
            'obis',
            `/occurrence?taxonid=${aphiaID}&geometry=${encodeURIComponent(area)}&size=1`,
            IsRecorded,
            signal,
            false,
          ),
        ),
      );
      const answers = await inTime(asked, [null], signal);
      if (answers.some((answer) => answer?.isRecorded)) return isWide ? [] : [[id, true] as const];
      return answers.includes(null) ? [] : [[id, false] as const];
    }),
  );
  return new Map(found.flat());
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
        recorded,
        sstC: temperatures[i] ?? null,
        depthM: depths[i] ?? null,
        mhwCategory: mhwCategoryAt(heatwaves, at.lat, foldLongitude(at.lng)),
      };
      onFound(environment, i);
    }
  };
  await Promise.all(Array.from({ length: WORKERS }, work));
}
