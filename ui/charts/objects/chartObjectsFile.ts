import * as v from 'valibot';
import type { ChartCell, ChartObjects } from '../../../common/encObjects';

const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null;

const isObject = (value: unknown): boolean =>
  isRecord(value) &&
  typeof value.id === 'string' &&
  typeof value.cell === 'string' &&
  Number.isFinite(value.lat) &&
  Number.isFinite(value.lon);

const isCell = (value: unknown): boolean =>
  isRecord(value) && Number.isFinite(value.scale) && Array.isArray(value.coverage);

const objects = <T>() => v.array(v.custom<T>(isObject));

/**
 * Validates the file that the host's converter writes for each chart. Of the thousands of objects, only the id, the cell and
 * the position are checked, to save time.
 */
export const ChartObjectsFile: v.GenericSchema<unknown, ChartObjects> = v.object({
  cells: v.array(v.custom<ChartCell>(isCell)),
  seamarks: objects<ChartObjects['seamarks'][number]>(),
  wrecks: objects<ChartObjects['wrecks'][number]>(),
  regulatedAreas: objects<ChartObjects['regulatedAreas'][number]>(),
  portFeatures: objects<ChartObjects['portFeatures'][number]>(),
});
