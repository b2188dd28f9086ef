import type { ServiceId } from '../../../common/services';
import { TILE_RELAY_PATH } from '../../../common/tileRelay';
import { desktopBridge } from '../net/desktopBridge';
import { service } from '../net/services';

/** Whether the host fetches a service's tiles for the page, which may not read them otherwise. */
export function comesThroughHost(id: ServiceId): boolean {
  const { fromPage, viaHost } = service(id);
  return Boolean(!fromPage && viaHost && desktopBridge());
}

/**
 * By which address the chart asks a service for its tiles, with {z}, {x} and {y}. What is fetched ahead is found again
 * only under the same one, so it depends neither on the tile nor on the screen.
 */
export function tileTemplate(id: ServiceId): string {
  if (comesThroughHost(id)) return `${location.origin}${TILE_RELAY_PATH}${id}/{z}/{x}/{y}`;
  const { url, key } = service(id);
  const template = url.replace('{s}', 'a').replace('{r}', '@2x');
  return key ? `${template}?key=${encodeURIComponent(key)}` : template;
}
