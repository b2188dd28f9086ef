import * as v from 'valibot';
import type shipped from '../config/services.json';

/** Ids of the outside services, the keys of `config/services.json`. */
export type ServiceId = keyof typeof shipped;

/**
 * Address, terms of use and caching of an outside service. What a record doesn't mention is not allowed, or has no limit.
 */
export const Service = v.object({
  /** Name shown to the user. */
  name: v.optional(v.string()),
  /** Base address; empty when this installation has none. */
  url: v.string(),
  /** Identifier of the dataset to ask for. It changes with each release of the data. */
  dataset: v.optional(v.string()),
  /** API key of the installation, the same for all users. */
  key: v.optional(v.string()),
  /** Checksum of the program or model file that is downloaded from here. Without it nothing is downloaded. */
  sha256: v.optional(v.string()),
  /** Setting with the user's own API key, which replaces {key} in requests. */
  keySetting: v.optional(v.string()),
  /** Name of the header that carries the user's own API key, for services that don't take it in the address. */
  keyHeader: v.optional(v.string()),

  /** Setting with the address of a server that the user runs. The page asks it directly. */
  addressSetting: v.optional(v.string()),
  /** Fallback services with the same interface, in this order. A server that the user runs is tried before all others. */
  others: v.optional(v.array(v.string())),

  /**
   * Allows requests from a web page (CORS). Without it, requests must go through the host or the web server that serves the
   * page.
   */
  fromPage: v.optional(v.boolean()),
  /** Requests go through the host where there is one: it can set a User-Agent, and caches the responses for every page. */
  viaHost: v.optional(v.boolean()),
  /** Responds with HTML. The code that reads it must recognise a captive portal's login page by its content. */
  pages: v.optional(v.boolean()),
  /** Its failure is shown in place of its data, and not in the list of failing services. */
  tellsItself: v.optional(v.boolean()),
  /** `Referer` header that the desktop program sends; by default the page's own address. */
  referer: v.optional(v.string()),

  /** Allows a search at each key (autocomplete). */
  searchWhileTyping: v.optional(v.boolean()),
  /** Allows requests for whatever is under the pointer. */
  lookUpOnHover: v.optional(v.boolean()),
  /** Allows downloads for later use offline. */
  downloadAhead: v.optional(v.boolean()),
  /** Maximum number of positions in a request. */
  pointsAtATime: v.optional(v.number()),
  /** Maximum number of concurrent requests. */
  requestsAtATime: v.optional(v.number()),
  /** Pause after each response. */
  pauseMs: v.optional(v.number()),
  /** Rate limit per minute, in the units of `requestWeight`. */
  callsAMinute: v.optional(v.number()),
  /** Daily quota. Counted and shown, not enforced. */
  callsADay: v.optional(v.number()),
  /** Id of the service whose limits it shares. */
  sharesLimitsWith: v.optional(v.string()),

  /** Cache lifetime. A stale response is shown with its age. Without this, responses are not cached. */
  trueForMinutes: v.optional(v.number()),
  /** How long a stale response is kept for when the service fails; a week by default. */
  keptDays: v.optional(v.number()),
  /**
   * A cached response also serves positions this close to its own, measured as the sum of the differences in latitude and
   * longitude.
   */
  servesAroundDeg: v.optional(v.number()),
  /** Serves map tiles. Each tile shown is cached for offline use. */
  tiles: v.optional(v.boolean()),
  /** Serves images and texts of guides. They are cached for offline use and refreshed after a month. */
  assets: v.optional(v.boolean()),
});
export type Service = v.InferOutput<typeof Service>;

export const Services = v.record(v.string(), Service);
export type Services = Record<ServiceId, Service>;

/**
 * Merges another file's entries into the shipped services, field by field. A tile server at another address isn't bound by the
 * public one's terms: tiles may be downloaded ahead from it, unless its entry forbids that.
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
