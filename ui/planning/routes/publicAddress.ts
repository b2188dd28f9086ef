import type { Service } from '../../../common/services';
import { service } from '../../core/net/services';

/**
 * The page's address for others: the one that is configured, else its own; null for the desktop program's, which opens
 * on this computer only.
 */
export function publicAddress(
  { origin, hostname, pathname }: Pick<Location, 'origin' | 'hostname' | 'pathname'> = location,
  { url }: Pick<Service, 'url'> = service('webApplication'),
): string | null {
  if (url) return url;
  return /(^|\.)localhost$/.test(hostname) ? null : origin + pathname;
}
