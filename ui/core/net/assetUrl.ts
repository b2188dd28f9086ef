import { desktopBridge } from './desktopBridge';

/** Without a host the assets lie beside the page. */
let base = '';

/** Call it once, before anything is shown. */
export async function findAssetServer(): Promise<void> {
  const endpoint = await desktopBridge()
    ?.assetSync?.getEndpoint()
    .catch(() => null);
  if (endpoint) base = `${endpoint}/`;
}

/** Where the page gets a picture or another file that an installation brings along. Whole addresses stay as they are. */
export function resolveAssetUrl(path: string): string {
  return path === '' || /^(https?|data|blob):/i.test(path) ? path : base + path.replace(/^\/+/, '');
}
