import * as v from 'valibot';
import type { Box } from '../../../common/sphere';

/** Schema of a stored area of the chart. */
export const StoredBox = v.object({
  south: v.number(),
  west: v.number(),
  north: v.number(),
  east: v.number(),
}) satisfies v.GenericSchema<unknown, Box>;
