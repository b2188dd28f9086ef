import type { TextLookup } from '../i18n/texts';
import type { ServiceStatusEntry } from './serviceStatus';
import { api } from './texts';

const NO_CONNECTION = /fetch|network|abort|ECONNREFUSED|ENOTFOUND|connection failed/i;

export const isUnreached = ({ message }: ServiceStatusEntry) => NO_CONNECTION.test(message);

/** What the sailor reads about a failing service. A reason that isn't the connection's fault stays as it is. */
export function formatServiceMessage(entry: ServiceStatusEntry, t: TextLookup): string {
  const { message } = entry;
  if (isUnreached(entry)) return t(api.noConnection);
  return /^HTTP\s/i.test(message) ? `${t(api.httpError)} (${message})` : message;
}
