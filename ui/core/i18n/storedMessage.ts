import * as v from 'valibot';
import type { Message } from './texts';

const Pair = v.tuple([v.string(), v.string()]);

/** The schema of a stored `Message`. Earlier versions stored plain strings. */
export const StoredMessage: v.GenericSchema<unknown, Message> = v.union([
  v.string(),
  v.object({
    text: v.union([Pair, v.object({ one: Pair, other: Pair })]),
    values: v.optional(
      v.record(
        v.string(),
        v.union([v.number(), v.lazy((): v.GenericSchema<unknown, Message> => StoredMessage)]),
      ),
    ),
  }),
]);
