import type { LatLng } from '../../../common/sphere';
import { type LoadedWeather, weatherAt } from '../../weather/at/weatherAt';
import type { Current } from '../../weather/passage/weatherGrid';
import { getShomCurrentAt } from '../streams/shomCurrentService';

/** Sources of currents, best first. They are never averaged. */
export const CURRENT_SOURCE_ORDER = ['tide-station-shom', 'user-grib', 'open-meteo'] as const;
export type CurrentSourceId = (typeof CURRENT_SOURCE_ORDER)[number];

/** A current, and where it comes from. */
export interface CurrentEstimate extends Current {
  source: CurrentSourceId;
  /** Name of the tidal channel, the forecast file or the service. */
  label: string;
}

type CurrentLookup = (
  onHand: LoadedWeather,
  place: LatLng,
  timeMs: number,
) => Omit<CurrentEstimate, 'source'> | null;

const currentFromWeather = (onHand: LoadedWeather, place: LatLng, timeMs: number, label: string) => {
  const { current } = weatherAt(onHand, place, timeMs);
  return current && { ...current.value, label };
};

const SOURCES: Record<CurrentSourceId, CurrentLookup> = {
  'tide-station-shom': (_, { lat, lng }, timeMs) => {
    const stream = getShomCurrentAt(lat, lng, timeMs);
    return stream && { velocity: stream.speed, direction: stream.direction, label: stream.station };
  },
  'user-grib': ({ file }, place, timeMs) =>
    file && currentFromWeather({ file, areas: [], points: [] }, place, timeMs, file.filename),
  'open-meteo': (onHand, place, timeMs) =>
    currentFromWeather({ ...onHand, file: null }, place, timeMs, 'Open-Meteo Marine'),
};

/**
 * Short names of the sources. The streams of the French channels have the program's own name, because it calculates them itself.
 */
export const currentSourceLabel: Record<CurrentSourceId, string> = {
  'tide-station-shom': 'Brivanta',
  'user-grib': 'GRIB',
  'open-meteo': 'Open-Meteo',
};

/** The current at a place from one source; null when it has none. */
export function currentFrom(
  source: CurrentSourceId,
  ...args: Parameters<CurrentLookup>
): CurrentEstimate | null {
  const current = SOURCES[source](...args);
  return current && { ...current, source };
}

/**
 * The current at a place: the tidal stream, else the current of the loaded forecast. Null means unknown, not still
 * water.
 */
export function resolveCurrentAt(
  onHand: LoadedWeather,
  place: LatLng,
  timeMs: number,
): CurrentEstimate | null {
  const stream = currentFrom('tide-station-shom', onHand, place, timeMs);
  if (stream) return stream;
  const { current } = weatherAt({ ...onHand }, place, timeMs);
  return (
    current && currentFrom(current.source === 'file' ? 'user-grib' : 'open-meteo', onHand, place, timeMs)
  );
}
