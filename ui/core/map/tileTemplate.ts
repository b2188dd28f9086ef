import type { ServiceId } from '../../../common/services';
import { TILE_RELAY_PATH } from '../../../common/tileRelay';
import { desktopBridge } from '../net/desktopBridge';
import { service } from '../net/services';

/** Whether the page gets a service's tiles through the host, because the service doesn't allow CORS. */
export function comesThroughHost(id: ServiceId): boolean {
  const { fromPage, viaHost } = service(id);
  return Boolean(!fromPage && viaHost && desktopBridge());
}

/**
 * The URL template of a service's tiles, with {z}, {x} and {y}. It is the same for every tile and screen, because preloaded
 * tiles are only found in the cache under the same URL.
 */
export function tileTemplate(id: ServiceId): string {
  if (comesThroughHost(id)) return `${location.origin}${TILE_RELAY_PATH}${id}/{z}/{x}/{y}`;
  const { url, key } = service(id);
  const template = url.replace('{s}', 'a').replace('{r}', '@2x');
  return key ? `${template}?key=${encodeURIComponent(key)}` : template;
}
