import { resolveAssetUrl } from './assetUrl';

/** Reads a JSON file from the installation's assets. Null if it is missing or unreadable. */
export async function readInstalledFile(path: string): Promise<unknown> {
  try {
    const response = await fetch(resolveAssetUrl(path), { cache: 'no-cache' });
    return response.ok ? await response.json() : null;
  } catch {
    return null;
  }
}
