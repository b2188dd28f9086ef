import * as v from 'valibot';
import { isLand } from '../../../common/land/landTest';
import type { Box, LatLng } from '../../../common/sphere';
import { HOUR_MS, utcMs } from '../../../common/utcTime';
import { breather } from '../../core/breather';
import { TextError } from '../../core/i18n/textError';
import { defineTexts } from '../../core/i18n/texts';
import { ask } from '../../core/net/ask';
import { type Hourly, HourlyResponses, seriesOf } from '../../core/net/hourlyResponse';
import { placesQuery } from '../models/modelComparison';
import {
  completeSeries,
  emptySeries,
  type Lattice,
  latticeOver,
  nodesOf,
  withinModels,
} from '../passage/lattice';
import { memberSuffixes } from './ensembleForecast';

/**
 * Maximum number of places to fetch. With 51 members each costs 10.2 calls, and the service allows 600 a minute and 10,000 a
 * day.
 */
const MAX_PLACES = 50;
/** Maximum number of calls that one ensemble forecast costs. Shown to the user beforehand. */
export const MAX_CALLS = Math.round(MAX_PLACES * 10.2);
const PLACES_AT_A_TIME = 5;
const STEPS_DEG = [0.25, 0.5, 1, 1.5, 2, 2.5, 3, 4, 5, 6, 8, 10, 15, 20, 30];

/** Batches fetched farther apart come from different model runs, whose members can't be combined. */
const MAX_AGE_DIFFERENCE_MS = 3 * HOUR_MS;

const texts = defineTexts({
  mixedAges: [
    'Only part of the ensemble forecast could be renewed. Try again in a few minutes.',
    'Seule une partie de la prévision d’ensemble a pu être renouvelée. Réessayez dans quelques minutes.',
  ],
});

const SPEED = 'wind_speed_10m';
const DIRECTION = 'wind_direction_10m';

interface MemberWind {
  speed: Float32Array;
  direction: Float32Array;
}

/** Each member's wind over an area, hour by hour at the nodes of a lattice. NaN is unknown. */
export interface MemberWinds {
  lattice: Lattice;
  times: Float64Array;
  /** The members that have any wind. */
  members: MemberWind[];
  /** Number of members in the ensemble. */
  count: number;
}

/** The finest lattice over an area that is within the service's limits, and its nodes at sea. */
export function placesOver(area: Box): { lattice: Lattice; atSea: number[] } {
  let plan = { lattice: latticeOver(area, 30), atSea: [] as number[] };
  for (const stepDeg of STEPS_DEG) {
    const lattice = latticeOver(withinModels(area), stepDeg);
    if (lattice.rows * lattice.columns > 20 * MAX_PLACES) continue; // too many even if most of them are on land
    plan = { lattice, atSea: nodesOf(lattice).flatMap(({ lat, lng }, i) => (isLand(lat, lng) ? [] : [i])) };
    if (plan.atSea.length <= MAX_PLACES) break;
  }
  return plan;
}

interface PlaceForecast {
  hourly: Hourly;
  fetchedAt: number;
}

/**
 * Fetches the winds of all members over an area. `fetchedAt` is the time of the oldest batch. Throws a `TextError` if the
 * service fails, or only part of the ensemble could be renewed. The land data must be loaded.
 */
export async function fetchMemberWinds(
  area: Box,
  { modelId, days }: { modelId: string; days: number },
  signal: AbortSignal,
  onProgress: (done: number, total: number, isWaiting: boolean) => void,
): Promise<MemberWinds & { fetchedAt: number }> {
  const { lattice, atSea } = placesOver(area);
  const nodes = nodesOf(lattice);
  const forecasts = new Map<number, PlaceForecast>();

  async function fetchBatch(batch: readonly number[]) {
    const places = batch.map((node) => nodes[node] as LatLng);
    const query =
      `?${placesQuery(places, 4)}&models=${modelId}&hourly=${SPEED},${DIRECTION}` +
      `&wind_speed_unit=kn&forecast_days=${days}&timezone=UTC`;
    const schema = v.pipe(HourlyResponses, v.length(batch.length));
    const answer = await ask('openMeteoEnsemble', `/v1/ensemble${query}`, schema, {
      signal,
      isLowPriority: true,
      waitForNew: true,
      onWait: () => onProgress(forecasts.size, atSea.length, true),
    });
    if (answer.phase !== 'ready') throw new TextError(('reason' in answer && answer.reason) || 'no data');
    const { value, fetchedAt } = answer;
    for (const [i, node] of batch.entries()) forecasts.set(node, { hourly: value[i] as Hourly, fetchedAt });
    onProgress(forecasts.size, atSea.length, false);
  }

  const batches = Array.from({ length: Math.ceil(atSea.length / PLACES_AT_A_TIME) }, (_, i) =>
    atSea.slice(i * PLACES_AT_A_TIME, (i + 1) * PLACES_AT_A_TIME),
  );
  const fetchedAt = ([node = -1]: readonly number[]) => forecasts.get(node)?.fetchedAt ?? 0;
  const isOutdated = (batch: readonly number[]) =>
    Math.max(...batches.map(fetchedAt)) - fetchedAt(batch) > MAX_AGE_DIFFERENCE_MS;
  for (const batch of batches) await fetchBatch(batch);
  for (const batch of batches.filter(isOutdated)) await fetchBatch(batch);
  if (batches.some(isOutdated)) throw new TextError(texts.mixedAges);
  return { ...(await joinForecasts(lattice, forecasts)), fetchedAt: Math.min(...batches.map(fetchedAt)) };
}

/** Joins the forecasts by time, since batches that were fetched before midnight begin a day earlier than the others. */
async function joinForecasts(
  lattice: Lattice,
  answers: ReadonlyMap<number, PlaceForecast>,
): Promise<MemberWinds> {
  const nodes = lattice.rows * lattice.columns;
  const timesByNode = new Map([...answers].map(([node, { hourly }]) => [node, hourly.time.map(utcMs)]));
  const times = Float64Array.from(new Set([...timesByNode.values()].flat())).sort();
  const hourAt = new Map(Array.from(times, (time, hour) => [time, hour]));
  const [anyForecast] = answers.values();
  const members: MemberWind[] = [];
  const breathe = breather();
  const suffixes = memberSuffixes(Object.keys(anyForecast?.hourly ?? {}));
  for (const suffix of suffixes) {
    await breathe();
    const speed = emptySeries(times.length * nodes);
    const direction = speed.slice();
    for (const [node, { hourly }] of answers) {
      const speeds = seriesOf(hourly, SPEED + suffix);
      const directions = seriesOf(hourly, DIRECTION + suffix);
      for (const [i, time] of timesByNode.get(node)?.entries() ?? []) {
        const index = (hourAt.get(time) as number) * nodes + node;
        speed[index] = speeds[i] ?? Number.NaN;
        direction[index] = directions[i] ?? Number.NaN;
      }
    }
    await completeSeries(lattice, times, { windSpeed: speed, windDirection: direction });
    if (speed.some((kn) => !Number.isNaN(kn))) members.push({ speed, direction });
  }
  return { lattice, times, members, count: suffixes.length };
}
