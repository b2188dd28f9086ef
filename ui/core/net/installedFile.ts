import { resolveAssetUrl } from './assetUrl';

/** Reads a JSON file from the installation's assets. Null if it is missing or unreadable. */
export async function readInstalledFile(path: string): Promise<unknown> {
  try {
    const answer = await fetch(resolveAssetUrl(path), { cache: 'no-cache' });
    return answer.ok ? await answer.json() : null;
  } catch {
    return null;
  }
}
