import { CACHE_NAME, KNOWN_CACHES } from '../common/responseCaches';

/** The program's own files: digests of their content by address, relative to the page's folder. */
export type ReleaseFiles = Readonly<Record<string, string>>;

/** Cache entry with the `ReleaseFiles` of the installed release. No file has this address. */
const INSTALLED = 'installed-files';

async function readInstalled(cache: Cache, scope: string): Promise<ReleaseFiles> {
  return ((await (await cache.match(scope + INSTALLED))?.json()) as ReleaseFiles | undefined) ?? {};
}

/**
 * Caches everything that the page needs to open without a network. Fetches only what has changed since the previous release,
 * and rejects when a file is missing.
 */
export async function installRelease(files: ReleaseFiles, scope: string): Promise<void> {
  const cache = await caches.open(CACHE_NAME);
  const installed = await readInstalled(cache, scope);
  const cachedUrls = new Set((await cache.keys()).map(({ url }) => url));
  const changed = Object.keys(files).filter(
    (file) => installed[file] !== files[file] || !cachedUrls.has(scope + file),
  );
  await cache.addAll(changed.map((file) => new Request(scope + file, { cache: 'reload' })));
  // Not every web server has this file: the shipped addresses are the fallback.
  await cache.add(new Request(`${scope}services.json`, { cache: 'reload' })).catch(() => {});
}

/**
 * Deletes old caches and the files of old releases, except for the previous one: a page that was opened with it may still load
 * some of its files.
 */
export async function removeOldReleases(files: ReleaseFiles, scope: string): Promise<void> {
  for (const name of await caches.keys()) {
    if (!(KNOWN_CACHES as readonly string[]).includes(name)) await caches.delete(name);
  }
  const cache = await caches.open(CACHE_NAME);
  const filesInUse = { ...(await readInstalled(cache, scope)), ...files };
  for (const { url } of await cache.keys()) {
    if (url.startsWith(`${scope}assets/`) && !(url.slice(scope.length) in filesInUse))
      await cache.delete(url);
  }
  await cache.put(scope + INSTALLED, Response.json(files));
}
