import {
  FORECAST_PATH,
  FORECAST_PROXY_PATH,
  MARINE_PATH,
  MARINE_PROXY_PATH,
} from '../common/pointForecastRequests';
import type { ServiceId, Services } from '../common/services';

/**
 * How an answer is kept: `code` never changes under its name, `file` is another file of the program's own. What
 * comes from outside is a map tile, a picture or text that never changes, a forecast, or another answer.
 */
export type RequestClass = 'code' | 'file' | 'tile' | 'asset' | 'weather' | 'answer' | 'other';

const OUTSIDE: Partial<Record<ServiceId, RequestClass>> = {
  osmTiles: 'tile',
  cartoTiles: 'tile',
  oceanTiles: 'tile',
  seamarkTiles: 'tile',
  openMeteo: 'weather',
  openMeteoMarine: 'weather',
  openMeteoAirQuality: 'weather',
  overpass: 'answer',
  nominatim: 'answer',
};

const OWN_FILE = /\.(js|css|woff2|png|svg|ico|webmanifest|wasm|json|webp|jpg)$/;

/** Built files carry a digest of their content in their names. */
const BUILT = /^assets\//;

/** An address with places such as {z} or {s}, as the beginning of the addresses that it stands for. */
function startOf(address: string): RegExp {
  const literal = address.replace(/[.*+?^$()|[\]\\]/g, '\\$&').replace(/\{\w+\}/g, '[^/]*');
  return new RegExp(`^${literal}`);
}

/** `scope` is the address of the page's own folder. */
export function requestClass(
  address: string,
  isPage: boolean,
  scope: string,
  services: Services,
): RequestClass {
  for (const [id, kept] of Object.entries(OUTSIDE)) {
    const { url } = services[id as ServiceId];
    if (url && startOf(url).test(address)) return kept;
  }
  if (isPage) return 'file';
  const { origin, pathname } = new URL(address);
  if (origin !== new URL(scope).origin) return 'other';
  if (address.startsWith(scope) && BUILT.test(address.slice(scope.length))) return 'code';
  return OWN_FILE.test(pathname) ? 'file' : 'other';
}

/**
 * The public address of a forecast that is asked of the host's proxy. Forecasts are kept under it, so that one
 * stored for a route is found whichever way it is asked for.
 */
export function publicAddress(address: string, services: Services): string {
  const { hostname, pathname, search } = new URL(address);
  if (hostname !== '127.0.0.1') return address;
  if (pathname === FORECAST_PROXY_PATH) return services.openMeteo.url + FORECAST_PATH + search;
  if (pathname === MARINE_PROXY_PATH) return services.openMeteoMarine.url + MARINE_PATH + search;
  return address;
}
