import type { GribGrid } from './gribFile';
import type { GribParameterName } from './gribParameters';

/** Epoch ms of a time in UTC. Throws when no forecast was ever made then. */
export function gribTime(year: number, month: number, day: number, hour: number, minute: number): number {
  const time = new Date(Date.UTC(year, month - 1, day, hour, minute));
  const found = [time.getUTCMonth() + 1, time.getUTCDate(), time.getUTCHours(), time.getUTCMinutes()];
  if (year < 1900 || year > 2200 || `${found}` !== `${[month, day, hour, minute]}`)
    throw new RangeError('No such date');
  return time.getTime();
}

/** One field of a message of either edition, not unpacked yet. */
export interface GribMessageField {
  name: GribParameterName;
  /** Among fields of one name and time the highest counts; below 0 it isn't what sailors mean by that name. */
  rank: number;
  referenceTime: number;
  forecastHour: number;
  member?: number;
  ensembleSize?: number;
  grid: GribGrid;
  /** The number of a packing that isn't understood. */
  unsupportedPacking?: number;
  /** The values in the file's own unit, row by row and eastward. */
  unpack(): Float32Array;
}
