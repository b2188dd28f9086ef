/*
 * Brings a folder up to date with a published manifest, one bundle after another: download,
 * unpack, then record in the local manifest. Since the record comes last and is renewed after each
 * bundle, an interrupted run repeats only the bundle that it was working on. A bundle that fails
 * is noted and the next one is tried, whereas an aborted signal ends the whole run by throwing.
 * Progress leaves through `updateStatus`, which receives only the fields that change.
 */
import { mkdir, readdir, readFile, rm, stat } from 'node:fs/promises';
import { join } from 'node:path';
import * as v from 'valibot';
import type { AssetSyncStatus } from '../../../common/assetSync';
import { boundedResponse } from '../../../common/boundedResponse';
import { wordsOf } from '../../../common/fault';
import { DamagedFile, downloadFile, request } from '../../download';
import { USER_AGENT } from '../../outgoing';
import { replaceFile } from '../../replaceFile';
import { sha256Of } from '../../sha256.mjs';
import { unpackZip } from '../../unpackZip.mjs';

const TIMEOUT_MS = 15_000;
const REPORT_EVERY_MS = 250;

const MANIFEST = 'manifest.json';
/** Folder for downloaded archives. */
const CACHE = '.cache';

/** The manifest's entry for an archive, which contains one folder. Fields that aren't used here are kept. */
const Bundle = v.looseObject({
  name: v.pipe(v.string(), v.regex(/^(?!\.\.?$)[\w.-]+$/)), // it names the folder
  url: v.string(),
  sha256: v.pipe(v.string(), v.regex(/^[\da-f]{64}$/i)),
  sizeBytes: v.pipe(v.number(), v.minValue(0)),
});
type Bundle = v.InferOutput<typeof Bundle>;
/**
 * The entries stay unchecked here, so that one invalid entry doesn't make the whole manifest
 * invalid. `isBundle` checks them one by one.
 */
const Manifest = v.looseObject({ bundles: v.array(v.unknown()) });
type Manifest = v.InferOutput<typeof Manifest>;

export interface AssetSource {
  /** The address of the folder that contains the manifest; empty if none is configured. */
  url: string;
  folder: string;
  signal: AbortSignal;
  updateStatus(change: Partial<AssetSyncStatus>): void;
}

/**
 * Installs the bundles of pictures and texts in the published manifest that are missing here or have changed. A second manifest,
 * in `folder`, lists the installed bundles.
 */
export async function syncAssets(source: AssetSource): Promise<void> {
  const { url, folder, signal, updateStatus } = source;
  const cache = join(folder, CACHE);
  // Creates `folder` as well, which `statusWithoutManifest` needs in order to list it.
  await mkdir(cache, { recursive: true });
  updateStatus({ phase: 'checking', message: ['Checking the manifest…', 'Vérification du manifest…'] });
  const manifest = url ? await fetchManifest(url, signal) : null;
  if (!manifest) return updateStatus(await statusWithoutManifest(url, folder));
  const bundles = manifest.bundles.filter(isBundle);
  const installed = await installedBundles(bundles, folder);
  // Works by identity: the set holds the same objects as `bundles`.
  const missing = bundles.filter((bundle) => !installed.has(bundle));
  // A function, because `installed` grows during the loop and each report needs the current size.
  const counts = () => ({ totalBundles: bundles.length, completedBundles: installed.size });
  if (missing.length === 0) {
    const message = ['Everything is up to date', 'Tout est à jour'] as const;
    return updateStatus({ phase: 'ready', message, ...counts() });
  }

  updateStatus({
    phase: 'downloading',
    message: [`${missing.length} bundle(s) to download`, `${missing.length} bundle(s) à télécharger`],
    ...counts(),
    totalBytesNeeded: missing.reduce((sum, { sizeBytes }) => sum + sizeBytes, 0),
    totalBytesReceived: 0,
  });
  let finishedBytes = 0;
  const failures: AssetSyncStatus['message'][] = [];
  for (const bundle of missing) {
    try {
      await installBundle(bundle, source, finishedBytes);
      installed.add(bundle);
      // Keeps the publisher's other fields, but lists only what is installed. A changed bundle
      // whose update failed is therefore absent, and the next run tries it again.
      const newManifest = { ...manifest, bundles: bundles.filter((entry) => installed.has(entry)) };
      await replaceFile(join(folder, MANIFEST), `${JSON.stringify(newManifest, null, 2)}\n`);
    } catch (error) {
      // An abort also arrives here as an error. It must end the run, not count as a failure of
      // this bundle.
      signal.throwIfAborted();
      failures.push(failureMessage(bundle.name, error));
    }
    // Failed bundles count too, so that the progress reaches the total. With sizes of 100, 50 and
    // 30, the third starts at 150 even if the second failed.
    finishedBytes += bundle.sizeBytes;
    // `currentBundle` is set to undefined explicitly, because the manager merges changes into the
    // old status and would otherwise keep the name.
    updateStatus({ ...counts(), totalBytesReceived: finishedBytes, currentBundle: undefined });
  }
  // Shows the first failure only; the log has them all. Returning here also keeps the cache, so
  // that the next run can resume partial downloads.
  if (failures[0]) return updateStatus({ phase: 'error', message: failures[0] });
  await rm(cache, { recursive: true, force: true }); // partial downloads of bundles that are no longer published
  updateStatus({ phase: 'ready', message: ['Sync finished', 'Synchronisation terminée'] });
}

async function statusWithoutManifest(url: string, folder: string): Promise<Partial<AssetSyncStatus>> {
  // The cache folder exists by now in any case. If it counted, an empty installation would be
  // reported as "ready".
  const installedNames = (await readdir(folder)).filter((name) => name !== CACHE && name !== MANIFEST);
  return {
    phase: installedNames.length > 0 ? 'ready' : 'idle',
    message: url
      ? ['Remote manifest unavailable (offline?)', 'Manifest distant indisponible (offline ?)']
      : ['No address set for offline assets', 'Aucune adresse définie pour les données hors ligne'],
  };
}

/** Downloads and unpacks a bundle. `finishedBytes` is the size of those before it, for the overall progress. */
async function installBundle(
  { name, url, sha256, sizeBytes }: Bundle,
  { folder, signal, updateStatus }: AssetSource,
  finishedBytes: number,
): Promise<void> {
  const archive = join(folder, CACHE, `${name}.zip`);
  updateStatus({
    phase: 'downloading',
    message: [`Downloading ${name}…`, `Téléchargement ${name}…`],
    currentBundle: name,
    currentBytesReceived: 0,
    currentBytesTotal: sizeBytes,
  });
  // The archive is still there if an earlier run didn't finish unpacking it.
  if ((await sha256Of(archive).catch(() => null)) !== sha256.toLowerCase()) {
    let reportedAtMs = 0;
    await downloadFile({
      url,
      path: archive,
      sha256,
      signal,
      onProgress(received, total) {
        // The first report passes, because the last time starts at 0. If calls follow it after 100
        // and 260 ms, the first of them is dropped and the second reported.
        if (Date.now() - reportedAtMs < REPORT_EVERY_MS) return;
        reportedAtMs = Date.now();
        updateStatus({
          currentBytesReceived: received,
          currentBytesTotal: total ?? 0,
          totalBytesReceived: finishedBytes + received,
        });
      },
    });
  }
  updateStatus({ phase: 'extracting', message: [`Unpacking ${name}…`, `Extraction ${name}…`] });
  await unpackZip(archive, folder, signal);
  await mkdir(join(folder, name), { recursive: true }); // `installedBundles` looks for it
  // Comes last, so that the archive outlives an unpacking that fails.
  await rm(archive, { force: true });
}

function failureMessage(name: string, error: unknown): AssetSyncStatus['message'] {
  const [english, french] = wordsOf(error);
  // Logs the error's own words, which the status replaces with a simpler phrase for a damaged
  // file.
  console.error(`[assets] ${name}: ${english}`);
  return [
    `Bundle ${name} failed: ${error instanceof DamagedFile ? 'it arrived damaged' : english}`,
    `Échec du bundle ${name} : ${french}`,
  ];
}

/** Null when the server doesn't respond, or has no valid manifest. */
async function fetchManifest(url: string, signal: AbortSignal): Promise<Manifest | null> {
  try {
    // The time in the query makes each address new, so that no cache answers with an old manifest.
    const response = await request(`${url.replace(/\/+$/, '')}/${MANIFEST}?_cb=${Date.now()}`, {
      headers: { 'User-Agent': USER_AGENT },
      signal: AbortSignal.any([signal, AbortSignal.timeout(TIMEOUT_MS)]),
    });
    // An unsuccessful response has its body cancelled, which yields undefined. The parser rejects
    // that, so it ends in the catch like an invalid manifest.
    return v.parse(
      Manifest,
      response.ok ? await boundedResponse(response).json() : await response.body?.cancel(),
    );
  } catch {
    // Tells the two signals apart: an abort by the caller is thrown on, while a timeout after 15
    // seconds gives null.
    signal.throwIfAborted();
    return null;
  }
}

function isBundle(entry: unknown): entry is Bundle {
  const { success, issues } = v.safeParse(Bundle, entry);
  if (issues) console.warn('[asset-sync] An entry of the manifest is left out:', v.summarize(issues));
  return success;
}

/** The bundles whose current version is installed. */
async function installedBundles(bundles: readonly Bundle[], folder: string): Promise<Set<Bundle>> {
  const digests = await readInstalledDigests(join(folder, MANIFEST));
  const installed = new Set<Bundle>();
  for (const bundle of bundles) {
    if (digests.get(bundle.name) !== bundle.sha256.toLowerCase()) continue;
    // The digest alone isn't proof, because the folder may have been deleted since.
    const stats = await stat(join(folder, bundle.name)).catch(() => null);
    if (stats?.isDirectory()) installed.add(bundle);
  }
  return installed;
}

/** The digests of the installed bundles, by name. */
async function readInstalledDigests(file: string): Promise<Map<string, string>> {
  try {
    const { bundles } = v.parse(Manifest, JSON.parse(await readFile(file, 'utf8')));
    return new Map(
      bundles.filter((entry) => v.is(Bundle, entry)).map(({ name, sha256 }) => [name, sha256.toLowerCase()]),
    );
  } catch {
    // A missing or unreadable list means that nothing counts as installed, so all the bundles are
    // fetched again.
    return new Map();
  }
}
