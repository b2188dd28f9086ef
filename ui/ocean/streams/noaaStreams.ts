import * as v from 'valibot';
import { isPossible } from '../../../common/possible';
import type { LatLng } from '../../../common/sphere';
import { DAY_MS, HOUR_MS, utcMs, utcText } from '../../../common/utcTime';
import { textsIn } from '../../core/i18n/texts';
import { type AskOptions, ask, type Settled } from '../../core/net/ask';
import {
  type StreamPrediction,
  seriesOfStations,
  stationsWithin,
  type TidalStationSeries,
} from './tidalStation';

export interface NoaaStation extends LatLng {
  id: string;
  name: string;
  /** NOAA's number for the uppermost depth at which the stream is measured. */
  bin: string | null;
  /** A subordinate station: only its slacks and maxima are predicted. */
  hasExtremesOnly: boolean;
}

const TextOrNumber = v.union([v.string(), v.number()]);

const Stations = v.pipe(
  v.object({
    stations: v.array(
      v.object({
        id: v.string(),
        name: v.string(),
        lat: v.number(),
        lng: v.number(),
        type: v.optional(v.string()),
        currbin: v.nullish(TextOrNumber),
        depth: v.nullish(TextOrNumber),
      }),
    ),
  }),
  v.transform(({ stations }): NoaaStation[] => {
    // The service lists a station once for each depth at which it measures.
    const uppermost = new Map<string, (typeof stations)[number]>();
    const depth = ({ depth }: (typeof stations)[number]) => Number(depth ?? Number.POSITIVE_INFINITY);
    for (const station of stations) {
      const upper = uppermost.get(station.id);
      const isPredicted = station.type !== 'W'; // "weak and variable"
      if (isPredicted && (!upper || depth(station) < depth(upper))) uppermost.set(station.id, station);
    }
    return [...uppermost.values()].map(({ id, name, lat, lng, type, currbin }) => ({
      id,
      name,
      lat,
      lng,
      bin: currbin == null ? null : String(currbin),
      hasExtremesOnly: type === 'S',
    }));
  }),
);

/** Converts an empty text to NaN: it means a missing value, not slack water. */
const Amount = v.pipe(
  TextOrNumber,
  v.transform((value) => (value === '' ? Number.NaN : Number(value))),
);

const Rate = v.union([
  v.object({ Time: v.string(), Speed: Amount, Direction: v.nullish(TextOrNumber) }),
  // Some stations ignore the requested format, and give a rate along the axis of flood (positive) and ebb (negative).
  v.pipe(
    v.object({
      Time: v.string(),
      Velocity_Major: Amount,
      meanFloodDir: v.nullish(TextOrNumber),
      meanEbbDir: v.nullish(TextOrNumber),
    }),
    v.transform(({ Time, Velocity_Major: Speed, meanFloodDir, meanEbbDir }) => {
      return { Time, Speed, Direction: Speed < 0 ? meanEbbDir : meanFloodDir };
    }),
  ),
]);

const Predictions = v.pipe(
  v.object({ current_predictions: v.object({ cp: v.array(Rate) }) }),
  v.transform(({ current_predictions: { cp } }) =>
    cp.map(({ Time, Speed, Direction }) => ({
      time: utcMs(Time.replace(' ', 'T')),
      speed: Math.abs(Speed),
      direction: Number(Direction ?? Number.NaN),
    })),
  ),
);

const STEP_MS = HOUR_MS / 2;

/**
 * Interpolates a stream of which only slacks and maxima are predicted: the rate follows a sine between them, and the
 * direction is that of the maximum.
 */
export function streamBetweenExtremes(extremes: readonly StreamPrediction[], fromMs: number, toMs: number) {
  const predictions: StreamPrediction[] = [];
  let next = 0;
  for (let time = fromMs; time < toMs; time += STEP_MS) {
    while (next < extremes.length && (extremes[next]?.time ?? 0) <= time) next++;
    const from = extremes[next - 1];
    const to = extremes[next];
    if (!from || !to) continue; // outside the series
    if (from.speed === 0 && to.speed === 0) continue; // the maximum between two slacks is missing
    const part = (time - from.time) / (to.time - from.time);
    const stronger = from.speed > to.speed ? from : to;
    const growth = stronger === from ? Math.cos((part * Math.PI) / 2) : Math.sin((part * Math.PI) / 2);
    predictions.push({ time, speed: stronger.speed * growth, direction: stronger.direction });
  }
  return predictions;
}

/** The stations within a radius, nearest first. */
export async function findNoaaCurrentStations(
  place: LatLng,
  radiusNm = 50,
  options: AskOptions = {},
): Promise<Settled<NoaaStation[]>> {
  const path = '/mdapi/prod/webapi/stations.json?type=currentpredictions&units=english';
  const answer = await ask('noaaTides', path, Stations, options);
  if (answer.phase !== 'ready') return answer;
  const near = stationsWithin(answer.value, place, radiusNm);
  return near.length > 0 ? { ...answer, value: near } : { phase: 'nothing' };
}

/** The service's error for a station that has none, which is no failure. */
const NO_PREDICTIONS = /No Predictions data/i;

/** Margin around the requested hours, to include the slack or maximum before and after them. */
const MARGIN_MS = 8 * HOUR_MS;

/** The predictions of one station, every half hour from `fromMs` on. */
export async function fetchNoaaCurrentPredictions(
  { id, bin, hasExtremesOnly }: Pick<NoaaStation, 'id' | 'bin' | 'hasExtremesOnly'>,
  fromMs: number,
  hours = 24,
  options: AskOptions = {},
): Promise<Settled<StreamPrediction[]>> {
  const around = hasExtremesOnly ? MARGIN_MS : 0;
  const begin = utcText(fromMs - around)
    .replaceAll('-', '')
    .replace('T', '%20');
  const path =
    `/api/prod/datagetter?begin_date=${begin}&range=${hours + (2 * around) / HOUR_MS}&station=${id}` +
    `&product=currents_predictions&units=english&time_zone=gmt&application=Brivanta&format=json` +
    `&vel_type=speed_dir&interval=${hasExtremesOnly ? 'MAX_SLACK' : '30'}${bin === null ? '' : `&bin=${bin}`}`;
  const answer = await ask('noaaTides', path, Predictions, options);
  if (answer.phase === 'failed' && NO_PREDICTIONS.test(textsIn('en')(answer.reason)))
    return { phase: 'nothing' };
  if (answer.phase !== 'ready') return answer;
  const predictions = answer.value.filter(
    ({ direction, speed }) => isPossible('currentKn', speed) && (speed === 0 || !Number.isNaN(direction)), // slack water has no direction
  );
  const value = hasExtremesOnly
    ? streamBetweenExtremes(predictions, fromMs, fromMs + hours * HOUR_MS)
    : predictions.map((prediction) => ({ ...prediction, direction: prediction.direction || 0 }));
  return { ...answer, value };
}

const MAX_STATIONS = 5;
const RADIUS_NM = 30;

/** The streams of the nearest stations from the beginning of the UTC day of `timeMs` on. */
export async function fetchNoaaTidalSeries(
  place: LatLng,
  timeMs: number,
  options: AskOptions & { days?: number; stations?: number } = {},
): Promise<Settled<TidalStationSeries[]>> {
  const { days = 1, stations = MAX_STATIONS, ...askOptions } = options;
  const nearStations = await findNoaaCurrentStations(place, RADIUS_NM, askOptions);
  if (nearStations.phase !== 'ready') return nearStations;
  const fromMs = Math.floor(timeMs / DAY_MS) * DAY_MS;
  return seriesOfStations(nearStations.value.slice(0, stations), (station) =>
    fetchNoaaCurrentPredictions(station, fromMs, 24 * days, askOptions),
  );
}
