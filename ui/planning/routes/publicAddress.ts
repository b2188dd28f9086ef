import type { Service } from '../../../common/services';
import { service } from '../../core/net/services';

/**
 * The configured address at which others can open this program, else the page's own. Null if that is the desktop program's, which
 * opens on this computer only.
 */
export function publicAddress(
  { origin, hostname, pathname }: Pick<Location, 'origin' | 'hostname' | 'pathname'> = location,
  { url }: Pick<Service, 'url'> = service('webApplication'),
): string | null {
  if (url) return url;
  return /(^|\.)localhost$/.test(hostname) ? null : origin + pathname;
}
