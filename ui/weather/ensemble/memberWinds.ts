import * as v from 'valibot';
import { isLand } from '../../../common/land/landTest';
import { type Box, foldLongitude, type LatLng } from '../../../common/sphere';
import { HOUR_MS, utcMs } from '../../../common/utcTime';
import { breather } from '../../core/breather';
import { TextError } from '../../core/i18n/textError';
import { defineTexts } from '../../core/i18n/texts';
import { ask } from '../../core/net/ask';
import { type Hourly, HourlyAnswers, seriesOf } from '../../core/net/hourlyAnswer';
import {
  completeSeries,
  emptySeries,
  type Lattice,
  latticeOver,
  nodesOf,
  withinModels,
} from '../passage/lattice';
import { type WeatherField, type WeatherGrid, weatherGridFromSummary } from '../passage/weatherGrid';
import { memberSuffixes } from './ensembleForecast';

/** With 51 members a place counts ten of the day's 10,000 calls, and a minute allows 600. */
const MOST_PLACES = 50;
export const MOST_CALLS = Math.round(MOST_PLACES * 10.2);
const PLACES_AT_A_TIME = 5;
const STEPS_DEG = [0.25, 0.5, 1, 1.5, 2, 2.5, 3, 4, 5, 6, 8, 10, 15, 20, 30];

/** Forecasts farther apart come from different runs, and their members have nothing in common. */
const MOST_APART_MS = 3 * HOUR_MS;

const texts = defineTexts({
  mixedAges: [
    'Only part of the ensemble forecast could be renewed. Try again in a few minutes.',
    "Seule une partie de la prévision d'ensemble a pu être renouvelée. Réessayez dans quelques minutes.",
  ],
});

const SPEED = 'wind_speed_10m';
const DIRECTION = 'wind_direction_10m';

interface MemberWind {
  speed: Float32Array;
  direction: Float32Array;
}

/** Each member's wind over an area, at even places and hours. NaN is unknown. */
export interface MemberWinds {
  lattice: Lattice;
  times: Float64Array;
  /** Those that have any wind. */
  members: MemberWind[];
  /** How many the ensemble has. */
  count: number;
}

/** As close as the limits allow, and where there is sea. */
export function placesOver(area: Box): { lattice: Lattice; atSea: number[] } {
  let plan = { lattice: latticeOver(area, 30), atSea: [] as number[] };
  for (const stepDeg of STEPS_DEG) {
    const lattice = latticeOver(withinModels(area), stepDeg);
    if (lattice.rows * lattice.columns > 20 * MOST_PLACES) continue;
    plan = { lattice, atSea: nodesOf(lattice).flatMap(({ lat, lng }, i) => (isLand(lat, lng) ? [] : [i])) };
    if (plan.atSea.length <= MOST_PLACES) break;
  }
  return plan;
}

const list = (places: readonly LatLng[], of: (place: LatLng) => number) =>
  places.map((place) => Number(of(place).toFixed(4))).join();

interface PlaceAnswer {
  hourly: Hourly;
  fetchedAt: number;
}

/**
 * `fetchedAt` is when the oldest part came. Throws with a text for the sailor when the service gives none, or only
 * answers of different age. The land must be loaded.
 */
export async function fetchMemberWinds(
  area: Box,
  { modelId, days }: { modelId: string; days: number },
  signal: AbortSignal,
  onProgress: (done: number, total: number, isWaiting: boolean) => void,
): Promise<MemberWinds & { fetchedAt: number }> {
  const { lattice, atSea } = placesOver(area);
  const nodes = nodesOf(lattice);
  const answers = new Map<number, PlaceAnswer>();

  async function fetchBatch(batch: readonly number[]) {
    const places = batch.map((node) => nodes[node] as LatLng);
    const query =
      `?latitude=${list(places, ({ lat }) => lat)}&longitude=${list(places, ({ lng }) => foldLongitude(lng))}` +
      `&models=${modelId}&hourly=${SPEED},${DIRECTION}&wind_speed_unit=kn&forecast_days=${days}&timezone=UTC`;
    const schema = v.pipe(HourlyAnswers, v.length(batch.length));
    const answer = await ask('openMeteoEnsemble', `/v1/ensemble${query}`, schema, {
      signal,
      isLowPriority: true,
      waitForNew: true,
      onWait: () => onProgress(answers.size, atSea.length, true),
    });
    if (answer.phase !== 'ready') throw new TextError(('reason' in answer && answer.reason) || 'no data');
    const { value, fetchedAt } = answer;
    for (const [i, node] of batch.entries()) answers.set(node, { hourly: value[i] as Hourly, fetchedAt });
    onProgress(answers.size, atSea.length, false);
  }

  const batches = Array.from({ length: Math.ceil(atSea.length / PLACES_AT_A_TIME) }, (_, i) =>
    atSea.slice(i * PLACES_AT_A_TIME, (i + 1) * PLACES_AT_A_TIME),
  );
  const fetchedAt = ([node = -1]: readonly number[]) => answers.get(node)?.fetchedAt ?? 0;
  const isOutdated = (batch: readonly number[]) =>
    Math.max(...batches.map(fetchedAt)) - fetchedAt(batch) > MOST_APART_MS;
  for (const batch of batches) await fetchBatch(batch);
  for (const batch of batches.filter(isOutdated)) await fetchBatch(batch);
  if (batches.some(isOutdated)) throw new TextError(texts.mixedAges);
  return { ...(await membersOf(lattice, answers)), fetchedAt: Math.min(...batches.map(fetchedAt)) };
}

/** Each place by its own times: a forecast that came before midnight begins a day earlier than the next one. */
async function membersOf(lattice: Lattice, answers: ReadonlyMap<number, PlaceAnswer>): Promise<MemberWinds> {
  const nodes = lattice.rows * lattice.columns;
  const timesOf = new Map([...answers].map(([node, { hourly }]) => [node, hourly.time.map(utcMs)]));
  const times = Float64Array.from(new Set([...timesOf.values()].flat())).sort();
  const hourAt = new Map(Array.from(times, (time, hour) => [time, hour]));
  const [one] = answers.values();
  const members: MemberWind[] = [];
  const breathe = breather();
  const suffixes = memberSuffixes(Object.keys(one?.hourly ?? {}));
  for (const suffix of suffixes) {
    await breathe();
    const speed = emptySeries(times.length * nodes);
    const direction = speed.slice();
    for (const [node, { hourly }] of answers) {
      const [speeds, directions] = [seriesOf(hourly, SPEED + suffix), seriesOf(hourly, DIRECTION + suffix)];
      for (const [i, time] of timesOf.get(node)?.entries() ?? []) {
        const at = (hourAt.get(time) as number) * nodes + node;
        speed[at] = speeds[i] ?? Number.NaN;
        direction[at] = directions[i] ?? Number.NaN;
      }
    }
    await completeSeries(lattice, times, { windSpeed: speed, windDirection: direction });
    if (speed.some((kn) => !Number.isNaN(kn))) members.push({ speed, direction });
  }
  return { lattice, times, members, count: suffixes.length };
}

/** What the wind does to the sea, as a share of how much it differs from the mean of all members. */
const SEA_FOLLOWS = 0.6;
const SCALE = { least: 0.3, most: 2 };

/** Says of each place on the lattice what the passage's own weather says nearest to it. */
function nearestIn(base: WeatherGrid, { lattice, times }: MemberWinds) {
  const { bounds, latStep, lngStep, rows, columns } = base;
  const near = (position: number, count: number) => Math.min(count - 1, Math.max(0, Math.round(position)));
  const nodes = nodesOf(lattice).map(
    ({ lat, lng }) =>
      near((lat - bounds.south) / latStep, rows) * columns + near((lng - bounds.west) / lngStep, columns),
  );
  const end = base.times.at(-1) ?? 0;
  const hours = Array.from(times, (time) =>
    time > end ? -1 : base.times.findLastIndex((known) => known <= time),
  );
  return (field: WeatherField): Float32Array | null => {
    const data = base.series[field];
    if (!data) return null;
    const found = emptySeries(times.length * nodes.length);
    for (const [i, hour] of hours.entries())
      if (hour >= 0)
        for (const [j, node] of nodes.entries())
          found[i * nodes.length + j] = data[hour * rows * columns + node] as number;
    return found;
  };
}

const SEA_FIELDS: readonly WeatherField[] = [
  'waveDirection',
  'wavePeriod',
  'peakPeriod',
  'windWaveDirection',
  'windWavePeriod',
  'swellHeight',
  'swellDirection',
  'swellPeriod',
  'currentVelocity',
  'currentDirection',
];

/**
 * The weather of each member: its own wind, with the sea and the gusts of the passage's weather, which grow and fall
 * with it. Null for a member without any.
 */
export function memberWeather(winds: MemberWinds, base: WeatherGrid): (member: number) => WeatherGrid | null {
  const { lattice, times, members } = winds;
  const from = nearestIn(base, winds);
  const sea = Object.fromEntries(
    SEA_FIELDS.flatMap((field) => {
      const data = from(field);
      return data ? [[field, data]] : [];
    }),
  );
  const [baseSpeed, baseGust] = [from('windSpeed'), from('windGust')];
  const heights = (['waveHeight', 'windWaveHeight'] as const).flatMap((field) => {
    const data = from(field);
    return data ? [{ field, data }] : [];
  });
  const size = times.length * lattice.rows * lattice.columns;
  const mean = new Float32Array(size);
  for (let i = 0; i < size; i++) {
    let [sum, known] = [0, 0];
    for (const { speed } of members) {
      const kn = speed[i] as number;
      if (Number.isNaN(kn)) continue;
      sum += kn;
      known++;
    }
    mean[i] = sum / known;
  }
  const [startMs = 0, endMs = 0] = [times[0], times.at(-1)];
  return (member) => {
    const own = members[member];
    if (!own) return null;
    const { speed, direction } = own;
    const grows = (i: number) => {
      const [own, usual] = [speed[i] as number, mean[i] as number];
      const scale = usual < 1 ? 1 : Math.min(SCALE.most, Math.max(SCALE.least, own / usual));
      return 1 + (scale - 1) * SEA_FOLLOWS;
    };
    const gust =
      baseSpeed && baseGust
        ? speed.map(
            (own, i) => own * Math.max(1, (baseGust[i] as number) / Math.max(1, baseSpeed[i] as number)),
          )
        : null;
    const waves = heights.map(({ field, data }) => [field, data.map((height, i) => height * grows(i))]);
    const lastKnown = lastHour(speed, times.length);
    return weatherGridFromSummary({
      ...lattice,
      times,
      series: {
        ...sea,
        ...Object.fromEntries(waves),
        windSpeed: speed,
        windDirection: direction,
        ...(gust && { windGust: gust }),
      },
      timeRange: { startMs, endMs: times[lastKnown] ?? endMs },
    });
  };
}

/** The last hour that has any value. */
function lastHour(data: Float32Array, hours: number): number {
  const last = data.findLastIndex((value) => !Number.isNaN(value));
  return Math.floor((last * hours) / data.length);
}
