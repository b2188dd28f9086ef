import { CACHE_NAME, INSTALLED_FILES, KNOWN_CACHES } from '../common/responseCaches';

/** The program's own files: digests of their content by address, relative to the page's folder. */
export type ReleaseFiles = Readonly<Record<string, string>>;

async function readInstalled(cache: Cache, scope: string): Promise<ReleaseFiles> {
  return ((await (await cache.match(scope + INSTALLED_FILES))?.json()) as ReleaseFiles | undefined) ?? {};
}

/** Built files have a digest in their names: once cached, they are never fetched again. */
const isBuilt = (file: string) => file.startsWith('assets/');

/** The reading of photographed messages takes half of all bytes, and nothing else needs it. */
const readsPhotos = (file: string) => /tesseract|traineddata/.test(file);

/** Number of built files that are fetched at once. */
const FILES_AT_ONCE = 4;

/** Fetches the built files that aren't cached yet, one by one: what has arrived stays when the network breaks off. */
async function addBuiltFiles(cache: Cache, files: readonly string[], scope: string) {
  const cachedUrls = new Set((await cache.keys()).map(({ url }) => url));
  const missing = files.filter((file) => !cachedUrls.has(scope + file));
  const addNext = async (): Promise<void> => {
    const file = missing.shift();
    if (file === undefined) return;
    await cache.add(new Request(scope + file));
    await addNext();
  };
  await Promise.all(Array.from({ length: FILES_AT_ONCE }, addNext));
}

/**
 * Caches everything that the page needs to open without a network, and rejects when a file is missing. The files without a digest
 * in their names come last and all together: until then the previous release opens.
 */
export async function installRelease(files: ReleaseFiles, scope: string): Promise<void> {
  const cache = await caches.open(CACHE_NAME);
  const names = Object.keys(files);
  await addBuiltFiles(
    cache,
    names.filter((file) => isBuilt(file) && !readsPhotos(file)),
    scope,
  );
  const others = names.filter((file) => !isBuilt(file));
  await cache.addAll(others.map((file) => new Request(scope + file, { cache: 'reload' })));
  // Not every web server has this file: the shipped addresses are the fallback.
  await cache.add(new Request(`${scope}services.json`, { cache: 'reload' })).catch(() => {});
}

/** Caches what the page can do without at first. Call it again later if it rejects. */
export async function completeRelease(files: ReleaseFiles, scope: string): Promise<void> {
  await addBuiltFiles(await caches.open(CACHE_NAME), Object.keys(files).filter(readsPhotos), scope);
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
  await cache.put(scope + INSTALLED_FILES, Response.json(files));
}
