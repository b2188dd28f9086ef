import * as v from 'valibot';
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

async function missingFiles(cache: Cache, files: readonly string[], scope: string): Promise<string[]> {
  const cachedUrls = new Set((await cache.keys()).map(({ url }) => url));
  return files.filter((file) => !cachedUrls.has(scope + file));
}

/** With fewer missing files than this, a request for each is cheaper than the bundles. */
const BUNDLES_PAY_FROM = 50;

/** The texts of scripts and style sheets by their address. */
const Bundle = v.record(v.string(), v.string());

/**
 * Caches the small built files from their bundles. A request takes four times as much of the processor as storing the file, and
 * there are 600 files. A bundle that doesn't arrive is skipped: its files are then fetched one by one.
 */
async function addBundledFiles(
  cache: Cache,
  files: readonly string[],
  bundles: readonly string[],
  scope: string,
) {
  const missing = new Set(await missingFiles(cache, files, scope));
  for (const bundle of bundles) {
    if (missing.size < BUNDLES_PAY_FROM) return;
    const response = await fetch(scope + bundle).catch(() => null);
    const texts = v.safeParse(Bundle, await response?.json().catch(() => null));
    if (!response?.ok || !texts.success) continue;
    const added = Object.entries(texts.output).filter(([file]) => missing.delete(file));
    await Promise.all(
      added.map(([file, text]) => {
        const type = file.endsWith('.css') ? 'text/css' : 'text/javascript';
        return cache.put(scope + file, new Response(text, { headers: { 'content-type': type } }));
      }),
    );
  }
}

/** Number of built files that are fetched at once. */
const FILES_AT_ONCE = 4;

/** Fetches the built files that aren't cached yet, one by one: what has arrived stays when the network breaks off. */
async function addBuiltFiles(cache: Cache, files: readonly string[], scope: string) {
  const missing = await missingFiles(cache, files, scope);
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
export async function installRelease(
  files: ReleaseFiles,
  scope: string,
  bundles: readonly string[] = [],
): Promise<void> {
  const cache = await caches.open(CACHE_NAME);
  const names = Object.keys(files);
  const builtFiles = names.filter((file) => isBuilt(file) && !readsPhotos(file));
  await addBundledFiles(cache, builtFiles, bundles, scope);
  await addBuiltFiles(cache, builtFiles, scope);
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
