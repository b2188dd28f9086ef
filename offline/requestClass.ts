import type { Services } from '../common/services';
import { TILE_RELAY_PATH } from '../common/tileRelay';

/**
 * Decides how a request is cached. `code` is a built file, which never changes; `file` is any other file of the program. `tile`
 * is a map tile of an outside service, `asset` a picture or text of the guides. `other` isn't cached here: the page caches the
 * data of services itself.
 */
export type RequestClass = 'code' | 'file' | 'tile' | 'asset' | 'other';

const OWN_FILE = /\.(js|css|woff2|png|svg|ico|webmanifest|wasm|json|webp|jpg)$/;

/** Built files have a digest of their content in their names. */
const BUILT_FILE = /^assets\//;

/** Matches the addresses that begin like a template, such as "https://{s}.tile.org/{z}". */
function templatePattern(address: string): RegExp {
  const literal = address.replace(/[.*+?^$()|[\]\\]/g, '\\$&').replace(/\{\w+\}/g, '[^/]*');
  return new RegExp(`^${literal}`);
}

/** Classifies a request. `scope` is the address of the page's own folder. */
export function requestClass(
  address: string,
  isPage: boolean,
  scope: string,
  services: Services,
): RequestClass {
  for (const { url, tiles, assets } of Object.values(services)) {
    const hasKey = url.includes('{key}'); // the address contains the sailor's own key, which must not be cached
    if ((tiles || assets) && url && !hasKey && templatePattern(url).test(address))
      return tiles ? 'tile' : 'asset';
  }
  if (isPage) return 'file';
  const { origin, pathname } = new URL(address);
  if (origin !== new URL(scope).origin) return 'other';
  if (pathname.startsWith(TILE_RELAY_PATH)) return 'tile';
  if (pathname.startsWith('/api/') || address.startsWith(`${scope}api/`)) return 'other'; // an outside service's data, through the host
  if (address.startsWith(scope) && BUILT_FILE.test(address.slice(scope.length))) return 'code';
  return OWN_FILE.test(pathname) ? 'file' : 'other';
}
