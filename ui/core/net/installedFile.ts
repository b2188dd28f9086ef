import { resolveAssetUrl } from './assetUrl';

/** Data that this installation has beside its page or on its asset server. Null when there is none that can be read. */
export async function readInstalledFile(path: string): Promise<unknown> {
  try {
    const answer = await fetch(resolveAssetUrl(path), { cache: 'no-cache' });
    return answer.ok ? await answer.json() : null;
  } catch {
    return null;
  }
}
