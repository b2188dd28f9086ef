import type { TextLookup } from '../i18n/texts';
import type { ServiceStatusEntry } from './serviceStatus';
import { api } from './texts';

const NO_CONNECTION = /fetch|network|abort|ECONNREFUSED|ENOTFOUND|connection failed/i;

/** What the sailor reads about a failing service. A reason that isn't the connection's fault stays as it is. */
export function formatServiceMessage({ message }: ServiceStatusEntry, t: TextLookup): string {
  if (NO_CONNECTION.test(message)) return t(api.connectionFailed);
  return /^HTTP\s/i.test(message) ? `${t(api.httpError)} (${message})` : message;
}
