import type { Services } from '../common/services';
import { TILE_RELAY_PATH } from '../common/tileRelay';

/**
 * How a file is kept: `code` never changes under its name, `file` is another one of the program's own. From outside
 * come map tiles, and the pictures and texts of guides. Whoever asks a service for data keeps the answer by himself.
 */
export type RequestClass = 'code' | 'file' | 'tile' | 'asset' | 'other';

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
  for (const { url, tiles, assets } of Object.values(services)) {
    const hasKey = url.includes('{key}'); // the sailor's own, which gets into no store
    if ((tiles || assets) && url && !hasKey && startOf(url).test(address)) return tiles ? 'tile' : 'asset';
  }
  if (isPage) return 'file';
  const { origin, pathname } = new URL(address);
  if (origin !== new URL(scope).origin) return 'other';
  if (pathname.startsWith(TILE_RELAY_PATH)) return 'tile';
  if (address.startsWith(scope) && BUILT.test(address.slice(scope.length))) return 'code';
  return OWN_FILE.test(pathname) ? 'file' : 'other';
}
