import type { ServiceId } from '../../common/services';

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
