import * as v from 'valibot';
import { isPossible } from '../../../common/possible';
import type { LatLng } from '../../../common/sphere';
import { KNOTS_PER_MPS } from '../../../common/units';
import { DAY_MS, instantMs } from '../../../common/utcTime';
import { type AskOptions, ask, type Settled } from '../../core/net/ask';
import { readSetting, SETTINGS_STORAGE_KEYS } from '../../core/settings/settings';
import {
  type StreamPrediction,
  seriesOfStations,
  stationsWithin,
  type TidalStationSeries,
} from './tidalStation';

const Stations = v.pipe(
  v.object({
    features: v.array(
      v.object({
        properties: v.object({ Id: v.string(), Name: v.string() }),
        geometry: v.object({ coordinates: v.tuple([v.number(), v.number()]) }),
      }),
    ),
  }),
  v.transform(({ features }) =>
    features.map(
      ({
        properties: { Id, Name },
        geometry: {
          coordinates: [lng, lat],
        },
      }) => ({
        id: `ukho-${Id}`,
        serviceId: Id,
        name: Name,
        lat,
        lng,
      }),
    ),
  ),
);

/** Schema of a day's rates, which the service gives in metres per second. */
const DayOfRates = v.pipe(
  v.array(v.object({ DateTime: v.string(), Speed: v.number(), Bearing: v.number() })),
  v.transform((rates) =>
    rates
      .map(({ DateTime, Speed, Bearing }) => ({
        time: instantMs(DateTime),
        speed: Speed * KNOTS_PER_MPS,
        direction: Bearing,
      }))
      .filter(({ speed }) => isPossible('currentKn', speed)),
  ),
);

const RADIUS_NM = 30;
const MAX_STATIONS = 5;

/** Whether the sailor has entered a key for the service of the British hydrographic office (UKHO), which costs money. */
export const isUkhoConfigured = () => readSetting(SETTINGS_STORAGE_KEYS.ukhoApiKey, '').trim() !== '';

export type UkhoStation = v.InferOutput<typeof Stations>[number];

let stations: Settled<UkhoStation[]> | null = null;

/** All stations. They hardly change, so they are asked for once. */
export async function findUkhoStations(options: AskOptions = {}): Promise<Settled<UkhoStation[]>> {
  if (stations?.phase !== 'ready') stations = await ask('ukTides', '/Streams', Stations, options);
  return stations;
}

/** Maximum number of requests for a station. Each covers one day and has to be paid for. */
export const UKHO_MAX_DAYS = 4;

/** The predictions of one station, every hour from `fromMs` on, for whole days. */
export async function fetchUkhoPredictions(
  { serviceId }: Pick<UkhoStation, 'serviceId'>,
  fromMs: number,
  hours = 24,
  options: AskOptions = {},
): Promise<Settled<StreamPrediction[]>> {
  const days = Array.from({ length: Math.min(UKHO_MAX_DAYS, Math.ceil(hours / 24)) }, (_, day) => {
    const dateTime = `${new Date(fromMs + day * DAY_MS).toISOString().slice(0, 19)}Z`;
    const path = `/Streams/${encodeURIComponent(serviceId)}/TidalStreamRates?dateTime=${dateTime}&duration=24&interval=60`;
    return ask('ukTides', path, DayOfRates, options);
  });
  const answers = await Promise.all(days);
  const [first] = answers;
  const missingAnswer = answers.find(({ phase }) => phase !== 'ready');
  if (missingAnswer || first?.phase !== 'ready') return missingAnswer ?? { phase: 'nothing' };
  return { ...first, value: answers.flatMap((answer) => (answer.phase === 'ready' ? answer.value : [])) };
}

/** The streams of the nearest British stations, for `days` days from `fromMs` on. */
export async function getUkhoTidalCurrents(
  place: LatLng,
  fromMs: number,
  { days = 1, ...options }: AskOptions & { days?: number } = {},
): Promise<Settled<TidalStationSeries[]>> {
  const stations = await findUkhoStations(options);
  if (stations.phase !== 'ready') return stations;
  const nearStations = stationsWithin(stations.value, place, RADIUS_NM).slice(0, MAX_STATIONS);
  return seriesOfStations(nearStations, (station) =>
    fetchUkhoPredictions(station, fromMs, 24 * days, options),
  );
}
