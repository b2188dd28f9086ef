import type { LatLng } from '../../../common/sphere';
import { type WeatherOnHand, weatherAt } from '../../weather/at/weatherAt';
import type { Current } from '../../weather/passage/weatherGrid';
import { getShomCurrentAt } from '../streams/shomCurrentService';

/** All of them tell of the same water, so the first that knows a place speaks alone. */
export const CURRENT_SOURCE_ORDER = ['tide-station-shom', 'user-grib', 'open-meteo'] as const;
export type CurrentSourceId = (typeof CURRENT_SOURCE_ORDER)[number];

export interface CurrentEstimate extends Current {
  source: CurrentSourceId;
  /** The channel, the file or the service. */
  label: string;
}

type Source = (onHand: WeatherOnHand, at: LatLng, timeMs: number) => Omit<CurrentEstimate, 'source'> | null;

const ofWeather = (onHand: WeatherOnHand, at: LatLng, timeMs: number, label: string) => {
  const { current } = weatherAt(onHand, at, timeMs);
  return current && { ...current.value, label };
};

const SOURCES: Record<CurrentSourceId, Source> = {
  'tide-station-shom': (_, { lat, lng }, timeMs) => {
    const stream = getShomCurrentAt(lat, lng, timeMs);
    return stream && { velocity: stream.speed, direction: stream.direction, label: stream.station };
  },
  'user-grib': ({ file }, at, timeMs) =>
    file && ofWeather({ file, areas: [], points: [], climatology: null }, at, timeMs, file.filename),
  'open-meteo': (onHand, at, timeMs) =>
    ofWeather({ ...onHand, file: null, climatology: null }, at, timeMs, 'Open-Meteo Marine'),
};

export const currentSourceLabel: Record<CurrentSourceId, string> = {
  'tide-station-shom': 'Brivanta',
  'user-grib': 'GRIB',
  'open-meteo': 'Open-Meteo',
};

export function currentFrom(source: CurrentSourceId, ...asked: Parameters<Source>): CurrentEstimate | null {
  const found = SOURCES[source](...asked);
  return found && { ...found, source };
}

/**
 * The current at a place: the tidal stream, else what the weather on hand says. Null is unknown, which is not still
 * water.
 */
export function resolveCurrentAt(onHand: WeatherOnHand, at: LatLng, timeMs: number): CurrentEstimate | null {
  const stream = currentFrom('tide-station-shom', onHand, at, timeMs);
  if (stream) return stream;
  const { current } = weatherAt({ ...onHand, climatology: null }, at, timeMs);
  return current && currentFrom(current.source === 'file' ? 'user-grib' : 'open-meteo', onHand, at, timeMs);
}
