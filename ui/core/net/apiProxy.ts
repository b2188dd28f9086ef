import {
  FORECAST_PATH,
  FORECAST_PROXY_PATH,
  MARINE_PATH,
  MARINE_PROXY_PATH,
} from '../../../common/pointForecastRequests';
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

/** Learns once where the host's caching proxy listens. Until then, and on the web, the public addresses are used. */
export const resolveApiProxyPort = (): Promise<void> => {
  asked ??= askForPort();
  return asked;
};

const proxied = (path: string) => (port === null ? null : `http://127.0.0.1:${port}${path}`);

/** Services that answer no page are asked by the host, or by the web server that the page comes from. */
export const apiAddress = (path: string) => proxied(path) ?? path;

/** Ends before the query, as the others do. */
export const forecastApiBase = () =>
  proxied(FORECAST_PROXY_PATH) ?? `${service('openMeteo').url}${FORECAST_PATH}`;

export const marineApiBase = () =>
  proxied(MARINE_PROXY_PATH) ?? `${service('openMeteoMarine').url}${MARINE_PATH}`;

/** The geocoder wants to know who asks: the proxy names the program, which a page can't. */
export const geocoderBase = () => proxied('/api/nominatim') ?? service('nominatim').url;
