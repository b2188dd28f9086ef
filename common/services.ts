import * as v from 'valibot';
import type shipped from '../config/services.json';

/** Every outside service that Brivanta knows. Its address and terms are configuration. */
export type ServiceId = keyof typeof shipped;

/**
 * An outside service: what its terms allow, and what its answers are worth. What isn't said is not allowed, or has no
 * limit.
 */
export const Service = v.object({
  /** As the sailor reads it. */
  name: v.optional(v.string()),
  /** Empty when this installation names none. */
  url: v.string(),
  /** Which of its products is asked for. Its name changes with each release. */
  dataset: v.optional(v.string()),
  /** A key that belongs to the installation, not to the sailor. */
  key: v.optional(v.string()),
  /** Of the one file that it gives, which is a program or runs in one. Without it nothing is fetched. */
  sha256: v.optional(v.string()),
  /** The setting that holds the sailor's own key. What is asked has {key} in its place. */
  keySetting: v.optional(v.string()),
  /** The sailor's own key goes with each request under this name, in place of {key}. */
  keyHeader: v.optional(v.string()),

  /** The setting that holds its address: one of the sailor's own, which the page itself asks. */
  addressSetting: v.optional(v.string()),
  /** Services that answer the same, and are asked in this order when it fails. One of the sailor's own goes first. */
  others: v.optional(v.array(v.string())),

  /** Answers a page directly; otherwise only the host can ask, or the web server that the page comes from. */
  fromPage: v.optional(v.boolean()),
  /**
   * Requests go through the host where there is one: it can set a User-Agent, and caches the answers for every page.
   */
  viaHost: v.optional(v.boolean()),
  /** Answers with a web page. Whoever reads it must tell it from a harbour's login page. */
  pages: v.optional(v.boolean()),
  /** Its failure stands where its data would, and not in the list of failing services. */
  tellsItself: v.optional(v.boolean()),
  /** The public web address that the program's window names as the sender; without one the page's own. */
  referer: v.optional(v.string()),

  /** May be asked while the sailor is typing. */
  searchWhileTyping: v.optional(v.boolean()),
  /** May be asked for whatever lies under the pointer. */
  lookUpOnHover: v.optional(v.boolean()),
  /** May be asked for what is only needed later. */
  downloadAhead: v.optional(v.boolean()),
  /** The most points in one request. */
  pointsAtATime: v.optional(v.number()),
  /** The most requests that may wait for their answer together. */
  requestsAtATime: v.optional(v.number()),
  /** The pause that it wants after each answer. */
  pauseMs: v.optional(v.number()),
  /** Rate limit for a minute, in the units of `requestWeight`. */
  callsAMinute: v.optional(v.number()),
  /** Daily quota. Counted and shown, not enforced. */
  callsADay: v.optional(v.number()),
  /** The service that it shares these limits with. */
  sharesLimitsWith: v.optional(v.string()),

  /** Cache lifetime. An older answer is shown with its age. Without this, answers are not stored. */
  trueForMinutes: v.optional(v.number()),
  /** How long a stale answer is better than none; a week when absent. */
  keptDays: v.optional(v.number()),
  /** A stored answer for one position also serves this far around it, in degrees of latitude and longitude together. */
  servesAroundDeg: v.optional(v.number()),
  /** Gives map tiles: each one seen stays for when there is no network. */
  tiles: v.optional(v.boolean()),
  /** Gives pictures and texts of guides: they stay too, and are looked up anew after a month. */
  assets: v.optional(v.boolean()),
});
export type Service = v.InferOutput<typeof Service>;

export const Services = v.record(v.string(), Service);
export type Services = Record<ServiceId, Service>;

/**
 * The shipped services with another file's entries laid over them; an entry wins field by field. Terms belong to an
 * address: whoever names a tile server of his own may ask it ahead, unless the entry forbids it.
 */
export function withOverrides(services: Services, overrides: unknown): Services {
  const entries = v.parse(v.record(v.string(), v.partial(Service)), overrides);
  const merged = Object.entries(services).map(([id, service]) => {
    const entry = entries[id];
    const isOwn = service.tiles && entry?.url !== undefined && entry.url !== service.url;
    return [id, { ...service, ...(isOwn && { downloadAhead: true }), ...entry }];
  });
  return Object.fromEntries(merged) as Services;
}
