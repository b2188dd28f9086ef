import type { GribGrid } from './gribFile';
import type { GribParameterName } from './gribParameters';

/** Converts a time in UTC to epoch ms. Throws for impossible dates, which come from damaged files. */
export function gribTime(year: number, month: number, day: number, hour: number, minute: number): number {
  const time = new Date(Date.UTC(year, month - 1, day, hour, minute));
  const normalized = [time.getUTCMonth() + 1, time.getUTCDate(), time.getUTCHours(), time.getUTCMinutes()];
  if (year < 1900 || year > 2200 || `${normalized}` !== `${[month, day, hour, minute]}`)
    throw new RangeError('No such date');
  return time.getTime();
}

/** Names a model by the numbers of its centre and of its process there; undefined if one of them is missing. */
export const gribModel = (centre: number, process: number): string | undefined =>
  [255, 65535].includes(centre) || process === 255 ? undefined : `${centre}/${process}`;

/** One field of a GRIB message of either edition, with its values still packed. */
export interface GribMessageField {
  name: GribParameterName;
  /** Of fields with the same name and time, the one with the highest rank is used. A field with a rank below 0 is never used. */
  rank: number;
  model?: string;
  referenceTime: number;
  forecastHour: number;
  member?: number;
  ensembleSize?: number;
  grid: GribGrid;
  /** Number of the packing template, if it isn't supported. */
  unsupportedPacking?: number;
  /** The values in the file's own unit, row by row and eastward. */
  unpack(): Float32Array;
}
