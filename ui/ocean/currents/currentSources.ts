import type { LatLng } from '../../../common/sphere';
import { type WeatherOnHand, weatherAt } from '../../weather/at/weatherAt';
import type { Current } from '../../weather/passage/weatherGrid';
import { getShomCurrentAt } from '../streams/shomCurrentService';

/** By priority. Values aren't mixed: the first source that covers a place is used alone. */
export const CURRENT_SOURCE_ORDER = ['tide-station-shom', 'user-grib', 'open-meteo'] as const;
export type CurrentSourceId = (typeof CURRENT_SOURCE_ORDER)[number];

/** A current, and where it comes from. */
export interface CurrentEstimate extends Current {
  source: CurrentSourceId;
  /** Name of the channel, the file or the service. */
  label: string;
}

type Source = (onHand: WeatherOnHand, at: LatLng, timeMs: number) => Omit<CurrentEstimate, 'source'> | null;

const currentFromWeather = (onHand: WeatherOnHand, at: LatLng, timeMs: number, label: string) => {
  const { current } = weatherAt(onHand, at, timeMs);
  return current && { ...current.value, label };
};

const SOURCES: Record<CurrentSourceId, Source> = {
  'tide-station-shom': (_, { lat, lng }, timeMs) => {
    const stream = getShomCurrentAt(lat, lng, timeMs);
    return stream && { velocity: stream.speed, direction: stream.direction, label: stream.station };
  },
  'user-grib': ({ file }, at, timeMs) =>
    file && currentFromWeather({ file, areas: [], points: [], climatology: null }, at, timeMs, file.filename),
  'open-meteo': (onHand, at, timeMs) =>
    currentFromWeather({ ...onHand, file: null, climatology: null }, at, timeMs, 'Open-Meteo Marine'),
};

export const currentSourceLabel: Record<CurrentSourceId, string> = {
  'tide-station-shom': 'Brivanta',
  'user-grib': 'GRIB',
  'open-meteo': 'Open-Meteo',
};

/** The current at a place from one source; null when it has none. */
export function currentFrom(source: CurrentSourceId, ...args: Parameters<Source>): CurrentEstimate | null {
  const current = SOURCES[source](...args);
  return current && { ...current, source };
}

/** The current at a place: the tidal stream, else the forecast on hand. Null means unknown, not still water. */
export function resolveCurrentAt(onHand: WeatherOnHand, at: LatLng, timeMs: number): CurrentEstimate | null {
  const stream = currentFrom('tide-station-shom', onHand, at, timeMs);
  if (stream) return stream;
  const { current } = weatherAt({ ...onHand, climatology: null }, at, timeMs);
  return current && currentFrom(current.source === 'file' ? 'user-grib' : 'open-meteo', onHand, at, timeMs);
}
