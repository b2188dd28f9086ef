import type { ServiceId } from '../../../common/services';
import { loadOnce } from '../loadOnce';
import { readSetting } from '../settings/settings';
import { desktopBridge } from './desktopBridge';
import { service } from './services';

/** Port of the host's caching proxy; null until it is known, and in a plain browser. */
let port: number | null = null;

/** Asks the host for the port of its caching proxy, once. */
export const resolveApiProxyPort = loadOnce(async (): Promise<void> => {
  try {
    port = (await desktopBridge()?.getProxyPort?.()) ?? null;
  } catch {
    port = null;
  }
});

/**
 * Base URL of a service: the address in the sailor's settings, the host's proxy, the service itself, or a relay on the web
 * server that the page comes from.
 */
export function serviceAddress(id: ServiceId): string {
  const { url, viaHost, fromPage, addressSetting } = service(id);
  if (addressSetting) return readSetting(addressSetting, '');
  if (viaHost && port !== null) return `http://127.0.0.1:${port}/api/${id}`;
  return fromPage ? url : `${RELAY}${id}`;
}

/**
 * Tells the host that a service's last response is unusable. It then serves the one before again, also at a later start without a
 * network.
 */
export function refuseResponse(id: ServiceId, path: string): void {
  const { viaHost, addressSetting } = service(id);
  if (port === null || !viaHost || addressSetting) return;
  void fetch(serviceAddress(id) + path, { method: 'DELETE' }).catch(() => {});
}

/** Relative to the page, which can lie in a folder of its web server. */
const RELAY = 'api/';

/** Whether requests to a service go through the page's own web server, which may pass on none. */
export const needsRelay = (id: ServiceId) => port === null && serviceAddress(id).startsWith(RELAY);
