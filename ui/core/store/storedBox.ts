import * as v from 'valibot';
import type { Box } from '../../../common/sphere';

/** An area of the chart, as it is kept. */
export const StoredBox = v.object({
  south: v.number(),
  west: v.number(),
  north: v.number(),
  east: v.number(),
}) satisfies v.GenericSchema<unknown, Box>;
