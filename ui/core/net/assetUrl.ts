import { desktopBridge } from './desktopBridge';
import { service } from './services';

/** Of the host's asset server, with its final slash. */
let hostBase = '';

/** Call it once, before anything is shown. */
export async function findAssetServer(): Promise<void> {
  const endpoint = await desktopBridge()
    ?.assetSync?.getEndpoint()
    .catch(() => null);
  if (endpoint) hostBase = `${endpoint}/`;
}

/** Without a host the assets lie where the installation says, or beside the page. */
function assetBase(): string {
  const { url } = service('pageAssets');
  return hostBase || (url && `${url.replace(/\/+$/, '')}/`);
}

/** Where the page gets a picture or another file that an installation brings along. Whole addresses stay as they are. */
export function resolveAssetUrl(path: string): string {
  return path === '' || /^(https?|data|blob):/i.test(path) ? path : assetBase() + path.replace(/^\/+/, '');
}
