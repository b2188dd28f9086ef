import type { GribGrid } from './gribFile';
import type { GribParameterName } from './gribParameters';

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
