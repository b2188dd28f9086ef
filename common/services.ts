import * as v from 'valibot';
import type shipped from '../config/services.json';

/** Every outside service that Brivanta knows. Its address and terms are configuration. */
export type ServiceId = keyof typeof shipped;

/** An outside service, and what its terms allow. What isn't said is not allowed, or has no limit. */
export const Service = v.object({
  /** Empty when this installation names none. */
  url: v.string(),
  /** As the sailor reads it. */
  name: v.optional(v.string()),
  /** How long an answer is true. An older one is shown with its age. */
  trueForMinutes: v.optional(v.number()),
  /** A key that belongs to the installation, not to the sailor. */
  key: v.optional(v.string()),
  /** May be asked while the sailor is typing. */
  searchWhileTyping: v.optional(v.boolean()),
  /** May be asked for whatever lies under the pointer. */
  lookUpOnHover: v.optional(v.boolean()),
  /** May be asked for what is only needed later. */
  downloadAhead: v.optional(v.boolean()),
  /** Answers a page directly; otherwise only the host can ask. */
  fromPage: v.optional(v.boolean()),
  /** The most points in one request. */
  pointsAtATime: v.optional(v.number()),
  /** The public web address that the program's window names as the sender; without one the page's own. */
  referer: v.optional(v.string()),
  /** The pause it wants between two requests. */
  pauseMs: v.optional(v.number()),
});
export type Service = v.InferOutput<typeof Service>;

export const Services = v.record(v.string(), Service);
export type Services = Record<ServiceId, Service>;

/** The shipped services with another file's entries laid over them; an entry wins field by field. */
export function withOverrides(services: Services, overrides: unknown): Services {
  const entries = v.parse(v.record(v.string(), v.partial(Service)), overrides);
  const merged = Object.entries(services).map(([id, service]) => [id, { ...service, ...entries[id] }]);
  return Object.fromEntries(merged) as Services;
}
