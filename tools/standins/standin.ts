import * as v from 'valibot';
import type { ServiceId } from '../../common/services';

/** One answer of the language model, as a test wants it. */
export const ModelTurn = v.strictObject({
  /** Only for a request that holds these words. */
  to: v.optional(v.string()),
  text: v.optional(v.string()),
  /** Tools that it asks for, each with its arguments. */
  calls: v.optional(v.array(v.tuple([v.string(), v.record(v.string(), v.unknown())]))),
  /** After the text it dies, or says nothing more. */
  end: v.optional(v.picklist(['broken', 'silent'])),
  /** How far it has read before its first word, 0 to 1, where that is asked for. */
  read: v.optional(v.array(v.number())),
  status: v.optional(v.number()),
});
export type ModelTurn = v.InferOutput<typeof ModelTurn>;

export interface Ask {
  /** Where the stand-in itself is asked. */
  address: string;
  /** What follows the service's address. */
  path: string;
  query: URLSearchParams;
  body: string;
  /** The part of a file that was asked for, as its header tells it. */
  range?: string;
  /** The share of values to leave out, 0 to 1. */
  gaps: number;
  /** What the language model is to say next; an answer takes its own out. */
  says?: ModelTurn[];
}

export interface Reply {
  status?: number;
  type?: string;
  /** A record is sent as JSON, a sequence piece by piece. */
  body: object | string | Uint8Array | AsyncIterable<Uint8Array>;
}

/** Plays one outside service. */
export interface StandIn {
  answer(ask: Ask): Reply;
  /** What follows the stand-in's address where the shipped configuration names none. */
  base?: string;
  /** Counts, and refuses what is too much: the program keeps the service's limits with it, too. */
  hasLimits?: boolean;
  /** Refuses callers that don't say who they are, with this status. */
  refusesUnnamed?: number;
}

export type StandIns = Partial<Record<ServiceId, StandIn>>;
