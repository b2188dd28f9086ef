import { RAD } from '../../../common/angles';
import { haversineNm, type LatLng } from '../../../common/sphere';
import { HOUR_MS } from '../../../common/utcTime';
import { STREAM_REACH_NM, type TidalStationSeries } from './tidalStation';

/** The streams of many stations at evenly spaced times, as typed arrays that can be sent to a worker. */
export interface StreamTable {
  names: readonly string[];
  lats: Float64Array;
  lngs: Float64Array;
  fromMs: number;
  stepMs: number;
  /** Number of time steps for each station. */
  steps: number;
  /** Components in knots, station by station. NaN means unknown. */
  north: Float32Array;
  east: Float32Array;
  /** The stations that didn't answer, and until when their predictions on board reach without a gap. */
  missing: readonly (LatLng & { knownUntilMs: number })[];
}

/** Interpolates single missing values: some services predict every second time step only. */
function fillSingleGaps(values: Float32Array, steps: number) {
  for (let i = 1; i < values.length - 1; i++) {
    const isInside = i % steps !== 0 && (i + 1) % steps !== 0;
    if (isInside && Number.isNaN(values[i]))
      values[i] = ((values[i - 1] as number) + (values[i + 1] as number)) / 2;
  }
}

/** A longer pause between two predictions is a gap. */
const MAX_STEP_MS = 2 * HOUR_MS;

/** The end of the predictions that follow one another from a time on. */
function knownUntil({ predictions }: TidalStationSeries, fromMs: number): number {
  let untilMs = fromMs;
  for (const { time } of predictions) {
    if (time - untilMs > MAX_STEP_MS) break;
    untilMs = Math.max(untilMs, time);
  }
  return untilMs;
}

/** Puts the series of several stations into one table. Predictions for times that aren't in the table are left out. */
export function streamTable(
  allSeries: readonly TidalStationSeries[],
  fromMs: number,
  toMs: number,
  stepMs: number,
): StreamTable {
  const series = allSeries.filter(({ predictions }) => predictions.length > 0);
  const steps = Math.floor((toMs - fromMs) / stepMs) + 1;
  const unknown = () => new Float32Array(series.length * steps).fill(Number.NaN);
  const table: StreamTable = {
    names: series.map(({ station }) => station.name),
    lats: Float64Array.from(series, ({ station }) => station.lat),
    lngs: Float64Array.from(series, ({ station }) => station.lng),
    fromMs,
    stepMs,
    steps,
    north: unknown(),
    east: unknown(),
    missing: allSeries
      .filter(({ hasFailed }) => hasFailed)
      .map((failed) => ({
        lat: failed.station.lat,
        lng: failed.station.lng,
        knownUntilMs: knownUntil(failed, fromMs),
      })),
  };
  for (const [i, { predictions }] of series.entries())
    for (const { time, speed, direction } of predictions) {
      const step = (time - fromMs) / stepMs;
      if (!Number.isInteger(step) || step < 0 || step >= steps) continue;
      table.north[i * steps + step] = speed * Math.cos(direction * RAD);
      table.east[i * steps + step] = speed * Math.sin(direction * RAD);
    }
  for (const values of [table.north, table.east]) fillSingleGaps(values, steps);
  return table;
}

/** A stream by its components, with the name of its station. */
export interface Flow {
  name: string;
  northKn: number;
  eastKn: number;
}

/**
 * The interpolated stream of the nearest station; null when none is near enough, or nothing is known for the time.
 */
export function flowAt(table: StreamTable, lat: number, lng: number, timeMs: number): Flow | null {
  const { lats, lngs, fromMs, stepMs, steps, north, east } = table;
  const step = (timeMs - fromMs) / stepMs;
  if (!(step >= 0 && step <= steps - 1)) return null;
  let nearest = -1;
  let leastNm = STREAM_REACH_NM;
  for (let i = 0; i < lats.length; i++) {
    const stationLat = lats[i] as number;
    if (Math.abs(stationLat - lat) * 60 > leastNm) continue; // most stations are far away
    const nm = haversineNm(lat, lng, stationLat, lngs[i] as number);
    if (nm > leastNm) continue;
    nearest = i;
    leastNm = nm;
  }
  if (nearest < 0) return null;
  const before = nearest * steps + Math.floor(step);
  const part = step - Math.floor(step);
  const after = part > 0 ? before + 1 : before;
  const between = (values: Float32Array) =>
    (values[before] as number) + ((values[after] as number) - (values[before] as number)) * part;
  const northKn = between(north);
  const eastKn = between(east);
  return Number.isNaN(northKn + eastKn) ? null : { name: table.names[nearest] ?? '', northKn, eastKn };
}

/** Whether any station covers water within a distance of a place. */
export const hasStreamNear = ({ lats, lngs }: StreamTable, { lat, lng }: LatLng, withinNm: number) =>
  lats.some(
    (stationLat, i) =>
      Math.abs(stationLat - lat) * 60 <= withinNm + STREAM_REACH_NM &&
      haversineNm(lat, lng, stationLat, lngs[i] as number) <= withinNm + STREAM_REACH_NM,
  );
