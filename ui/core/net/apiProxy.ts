import type { ServiceId } from '../../../common/services';
import { readSetting } from '../settings/settings';
import { desktopBridge } from './desktopBridge';
import { service } from './services';

let port: number | null = null;
let asked: Promise<void> | undefined;

async function askForPort() {
  try {
    port = (await desktopBridge()?.getProxyPort?.()) ?? null;
  } catch {
    port = null; // the public addresses serve as well
  }
}

/** Finds the port of the host's caching proxy, once. Until then, and on the web, the public addresses are used. */
export const resolveApiProxyPort = (): Promise<void> => {
  asked ??= askForPort();
  return asked;
};

/**
 * Base URL of a service: the sailor's own address, the host's proxy, the service itself, or the web server that the
 * page comes from.
 */
export function serviceAddress(id: ServiceId): string {
  const { url, viaHost, fromPage, addressSetting } = service(id);
  if (addressSetting) return readSetting(addressSetting, '');
  if (viaHost && port !== null) return `http://127.0.0.1:${port}/api/${id}`;
  return fromPage ? url : `/api/${id}`;
}
