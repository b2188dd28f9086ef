import * as v from 'valibot';
import type { Told } from './texts';

const Pair = v.tuple([v.string(), v.string()]);

/** Checks a kept message that comes from a store. Earlier versions stored it in words. */
export const StoredTold: v.GenericSchema<unknown, Told> = v.union([
  v.string(),
  v.object({
    text: v.union([Pair, v.object({ one: Pair, other: Pair })]),
    values: v.optional(
      v.record(v.string(), v.union([v.number(), v.lazy((): v.GenericSchema<unknown, Told> => StoredTold)])),
    ),
  }),
]);
