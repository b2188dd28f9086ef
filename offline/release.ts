import { CACHE_NAME, KNOWN_CACHES } from '../common/responseCaches';

/** The application's own files, by their address in the page's folder, each with a digest of its content. */
export type ReleaseFiles = Readonly<Record<string, string>>;

/** Not a file: says which release is installed. */
const INSTALLED = 'installed-files';

async function readInstalled(cache: Cache, scope: string): Promise<ReleaseFiles> {
  return ((await (await cache.match(scope + INSTALLED))?.json()) as ReleaseFiles | undefined) ?? {};
}

/**
 * Stores everything that the page needs to open without a network. Fetches only what has changed since the
 * release before, and fails as a whole when a file is missing.
 */
export async function installRelease(files: ReleaseFiles, scope: string): Promise<void> {
  const cache = await caches.open(CACHE_NAME);
  const installed = await readInstalled(cache, scope);
  const held = new Set((await cache.keys()).map(({ url }) => url));
  const changed = Object.keys(files).filter(
    (file) => installed[file] !== files[file] || !held.has(scope + file),
  );
  await cache.addAll(changed.map((file) => new Request(scope + file, { cache: 'reload' })));
  // Not every web server has one: the shipped addresses serve then.
  await cache.add(new Request(`${scope}services.json`, { cache: 'reload' })).catch(() => {});
}

/**
 * Deletes what nobody needs any more. The built files of the release before stay: a page that was opened with
 * it may still load some of them.
 */
export async function removeOldReleases(files: ReleaseFiles, scope: string): Promise<void> {
  for (const name of await caches.keys()) {
    if (!(KNOWN_CACHES as readonly string[]).includes(name)) await caches.delete(name);
  }
  const cache = await caches.open(CACHE_NAME);
  const needed = { ...(await readInstalled(cache, scope)), ...files };
  for (const { url } of await cache.keys()) {
    if (url.startsWith(`${scope}assets/`) && !(url.slice(scope.length) in needed)) await cache.delete(url);
  }
  await cache.put(scope + INSTALLED, Response.json(files));
}
