import * as v from 'valibot';
import type { ServiceId } from '../../common/services';

/** A reply that a test prescribes to the language model. */
export const ModelTurn = v.strictObject({
  /** The reply is used only for a request that contains this text. */
  to: v.optional(v.string()),
  text: v.optional(v.string()),
  /** Tool calls, each with its arguments. */
  calls: v.optional(v.array(v.tuple([v.string(), v.record(v.string(), v.unknown())]))),
  /** After the text the connection breaks, or stays open without further data. */
  end: v.optional(v.picklist(['broken', 'silent'])),
  /** Progress reports before the first word, if requested: the share of the prompt that the model has read, from 0 to 1. */
  read: v.optional(v.array(v.number())),
  status: v.optional(v.number()),
});
export type ModelTurn = v.InferOutput<typeof ModelTurn>;

/**
 * Weather that a test prescribes for a part of the sea, in place of the synthetic one. Values have the names of `Air` and `Sea` in
 * `atmosphere.ts`.
 */
export const MadeWeather = v.strictObject({
  /** South, west, north, east; the whole world if absent. */
  area: v.optional(v.tuple([v.number(), v.number(), v.number(), v.number()])),
  /** The first and the last hour from now; always if absent. */
  hours: v.optional(v.tuple([v.number(), v.number()])),
  values: v.record(v.string(), v.number()),
});
export type MadeWeather = v.InferOutput<typeof MadeWeather>;

/** A request to a stand-in. */
export interface StandInRequest {
  /** Base address of the stand-in. */
  address: string;
  /** Path below the service's address. */
  path: string;
  query: URLSearchParams;
  body: string;
  /** The `Range` header. */
  range?: string;
  /** Fraction of the values to leave out, from 0 to 1. */
  gaps: number;
  /** The weather models stand still: the response holds their run of so many days ago. */
  runDaysAgo?: number;
  /** Prescribed weather. Where several apply, the last value counts. */
  weather?: readonly MadeWeather[];
  /** Prescribed replies of the language model. The stand-in removes those that it has used. */
  says?: ModelTurn[];
}

export interface Reply {
  status?: number;
  type?: string;
  /** A plain object is sent as JSON, an async iterable piece by piece. */
  body: object | string | Uint8Array | AsyncIterable<Uint8Array>;
}

/** A stand-in for one outside service. To add one, export it from a file in `services`, with the service's id as its name. */
export interface StandIn {
  answer(request: StandInRequest): Reply;
  /** Path to append to the stand-in's address, for a service that has no address in the shipped configuration. */
  base?: string;
  /** It enforces the service's rate limits, so the program has to keep them in tests too. */
  hasLimits?: boolean;
  /** Status for clients that don't identify themselves by Referer or User-Agent. */
  refusesUnnamed?: number;
}

export type StandIns = Partial<Record<ServiceId, StandIn>>;
