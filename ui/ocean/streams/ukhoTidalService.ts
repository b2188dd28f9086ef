import * as v from 'valibot';
import { haversineNm, type LatLng } from '../../../common/sphere';
import { KNOTS_PER_MPS } from '../../../common/units';
import { type AskOptions, ask, type Settled } from '../../core/net/ask';
import { readSetting, SETTINGS_STORAGE_KEYS } from '../../core/settings/settings';
import { seriesOfStations, type TidalStationSeries } from './tidalStation';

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
        ...{ id: `ukho-${Id}`, ownId: Id, name: Name, lat, lng },
      }),
    ),
  ),
);

/** Times are UTC, with or without saying so. */
const instant = (text: string) => Date.parse(/(Z|[+-]\d\d:?\d\d)$/.test(text) ? text : `${text}Z`);

/** Metres a second, and degrees true that the water sets towards. */
const Rates = v.pipe(
  v.array(v.object({ DateTime: v.string(), Speed: v.number(), Bearing: v.number() })),
  v.transform((rates) =>
    rates.map(({ DateTime, Speed, Bearing }) => ({
      time: instant(DateTime),
      speed: Speed * KNOTS_PER_MPS,
      direction: Bearing,
    })),
  ),
);

const RADIUS_NM = 30;
const NEAREST = 5;

/** The service is paid for with the sailor's own key. */
export const isUkhoConfigured = () => readSetting(SETTINGS_STORAGE_KEYS.ukhoApiKey, '').trim() !== '';

/** The streams of the nearest British stations for the 24 hours from a moment on. */
export async function getUkhoTidalCurrents(
  { lat, lng }: LatLng,
  fromMs: number,
  options: AskOptions = {},
): Promise<Settled<TidalStationSeries[]>> {
  const found = await ask('ukTides', '/Streams', Stations, options);
  if (found.phase !== 'ready') return found;
  const near = found.value
    .map((station) => ({ station, nm: haversineNm(lat, lng, station.lat, station.lng) }))
    .filter(({ nm }) => nm < RADIUS_NM)
    .sort((a, b) => a.nm - b.nm)
    .slice(0, NEAREST)
    .map(({ station }) => station);
  const dateTime = `${new Date(fromMs).toISOString().slice(0, 19)}Z`;
  return seriesOfStations(near, ({ ownId }) => {
    const path = `/Streams/${encodeURIComponent(ownId)}/TidalStreamRates?dateTime=${dateTime}&duration=24&interval=60`;
    return ask('ukTides', path, Rates, options);
  });
}
