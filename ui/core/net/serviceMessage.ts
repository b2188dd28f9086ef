import type { TextLookup } from '../i18n/texts';
import type { RateLimit } from './rateLimitedFetch';
import type { ServiceStatusEntry } from './serviceStatus';
import { api, refusals } from './texts';

const NO_CONNECTION = /fetch|network|abort|ECONNREFUSED|ENOTFOUND|connection failed/i;

/** Whether the service fails only for lack of a connection. */
export const isUnreached = ({ message }: ServiceStatusEntry) => NO_CONNECTION.test(message);

/** The reason why a service fails, for the sailor. A message of the service itself is returned as it is. */
export function formatServiceMessage(entry: ServiceStatusEntry, t: TextLookup): string {
  const { message } = entry;
  if (isUnreached(entry)) return t(api.noConnection);
  const limit = /^HTTP 429 \((\w+)\)$/.exec(message)?.[1];
  if (limit && limit in refusals) return t(refusals[limit as RateLimit]);
  return /^HTTP\s/i.test(message) ? `${t(api.httpError)} (${message})` : message;
}
