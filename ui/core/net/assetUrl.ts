import { desktopBridge } from './desktopBridge';
import { service } from './services';

/** Base URL of the host's asset server, with a final slash; empty without a host. */
let hostBase = '';

/** Asks the host for its asset server. Called once, before anything is shown. */
export async function findAssetServer(): Promise<void> {
  const endpoint = await desktopBridge()
    ?.assetSync?.getEndpoint()
    .catch(() => null);
  if (endpoint) hostBase = `${endpoint}/`;
}

/** Without a host, assets come from the address in `services.json`, or from the page's own folder. */
function assetBase(): string {
  const { url } = service('pageAssets');
  return hostBase || (url && `${url.replace(/\/+$/, '')}/`);
}

/** URL of an image or another file that comes with the installation. A path that is a whole URL is returned as it is. */
export function resolveAssetUrl(path: string): string {
  return path === '' || /^(https?|data|blob):/i.test(path) ? path : assetBase() + path.replace(/^\/+/, '');
}
