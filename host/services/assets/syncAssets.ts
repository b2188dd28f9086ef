import { mkdir, readdir, readFile, rm, stat } from 'node:fs/promises';
import { join } from 'node:path';
import * as v from 'valibot';
import type { AssetSyncStatus } from '../../../common/assetSync';
import { boundedAnswer } from '../../../common/boundedAnswer';
import { hostWordsInFrench } from '../../../common/hostWordsInFrench';
import { messageOf } from '../../../common/messageOf';
import { downloadFile, request } from '../../download';
import { USER_AGENT } from '../../outgoing';
import { replaceFile } from '../../replaceFile';
import { sha256Of } from '../../sha256.mjs';
import { unpackZip } from '../../unpackZip.mjs';

const PATIENCE_MS = 15_000;
const TELL_EVERY_MS = 250;

const MANIFEST = 'manifest.json';
/** Where archives arrive. */
const CACHE = '.cache';

/** The archive of one folder. What else is said of it is kept as it came. */
const Bundle = v.looseObject({
  name: v.pipe(v.string(), v.regex(/^(?!\.\.?$)[\w.-]+$/)), // it names the folder
  url: v.string(),
  sha256: v.pipe(v.string(), v.regex(/^[\da-f]{64}$/i)),
  sizeBytes: v.pipe(v.number(), v.minValue(0)),
});
type Bundle = v.InferOutput<typeof Bundle>;
const Manifest = v.looseObject({ bundles: v.array(v.unknown()) });

export interface AssetSource {
  /** The folder of the manifest on its server; empty when this installation names none. */
  url: string;
  folder: string;
  signal: AbortSignal;
  tell(change: Partial<AssetSyncStatus>): void;
}

/** Fetches the bundles that are new, have changed or are missing here. Each counts as soon as it is unpacked. */
export async function syncAssets({ url, folder, signal, tell }: AssetSource): Promise<void> {
  const cache = join(folder, CACHE);
  await mkdir(cache, { recursive: true });
  tell({ phase: 'checking', message: ['Checking the manifest…', 'Vérification du manifest…'] });
  const manifest = url ? await readPublished(url, signal) : null;
  if (!manifest) {
    const others = (await readdir(folder)).filter((name) => name !== CACHE && name !== MANIFEST);
    return tell({
      phase: others.length > 0 ? 'ready' : 'idle',
      message: url
        ? ['Remote manifest unavailable (offline?)', 'Manifest distant indisponible (offline ?)']
        : ['No address set for offline assets', 'Aucune adresse définie pour les données hors ligne'],
    });
  }
  const bundles = manifest.bundles.filter(isUsable);
  const known = await readKnown(join(folder, MANIFEST));
  const here = new Set<Bundle>();
  for (const bundle of bundles) {
    const isSame = known.get(bundle.name) === bundle.sha256.toLowerCase();
    if (isSame && (await stat(join(folder, bundle.name)).catch(() => null))?.isDirectory()) here.add(bundle);
  }
  const missing = bundles.filter((bundle) => !here.has(bundle));
  const counts = () => ({ totalBundles: bundles.length, completedBundles: here.size });
  if (missing.length === 0) {
    return tell({ phase: 'ready', message: ['Everything is up to date', 'Tout est à jour'], ...counts() });
  }

  let passed = 0; // bytes of the bundles that are behind us
  const failures: AssetSyncStatus['message'][] = [];
  tell({
    phase: 'downloading',
    message: [`${missing.length} bundle(s) to download`, `${missing.length} bundle(s) à télécharger`],
    ...counts(),
    totalBytesNeeded: missing.reduce((sum, { sizeBytes }) => sum + sizeBytes, 0),
    totalBytesReceived: 0,
  });
  for (const bundle of missing) {
    const { name, sizeBytes } = bundle;
    try {
      await fetchBundle(bundle);
      here.add(bundle);
      const kept = { ...manifest, bundles: bundles.filter((other) => here.has(other)) };
      await replaceFile(join(folder, MANIFEST), `${JSON.stringify(kept, null, 2)}\n`);
    } catch (error) {
      signal.throwIfAborted();
      const reason = messageOf(error);
      console.error(`[assets] ${name}: ${reason}`);
      const isDamaged = reason.startsWith('Checksum mismatch');
      failures.push([
        `Bundle ${name} failed: ${isDamaged ? 'it came damaged' : reason}`,
        `Échec du bundle ${name} : ${isDamaged ? 'il est arrivé endommagé' : hostWordsInFrench(reason)}`,
      ]);
    }
    passed += sizeBytes;
    tell({ ...counts(), totalBytesReceived: passed, currentBundle: undefined });
  }
  if (failures[0]) return tell({ phase: 'error', message: failures[0] });
  await rm(cache, { recursive: true, force: true }); // what broke off of bundles that are no more
  tell({ phase: 'ready', message: ['Sync finished', 'Synchronisation terminée'] });

  async function fetchBundle({ name, url, sha256, sizeBytes }: Bundle): Promise<void> {
    const archive = join(cache, `${name}.zip`);
    tell({
      phase: 'downloading',
      message: [`Downloading ${name}…`, `Téléchargement ${name}…`],
      currentBundle: name,
      currentBytesReceived: 0,
      currentBytesTotal: sizeBytes,
    });
    // It is there already when the program ended while it was being unpacked.
    if ((await sha256Of(archive).catch(() => null)) !== sha256.toLowerCase()) {
      let toldMs = 0;
      await downloadFile({
        url,
        path: archive,
        sha256,
        signal,
        onProgress(received, total) {
          if (Date.now() - toldMs < TELL_EVERY_MS) return;
          toldMs = Date.now();
          tell({
            currentBytesReceived: received,
            currentBytesTotal: total ?? 0,
            totalBytesReceived: passed + received,
          });
        },
      });
    }
    tell({ phase: 'extracting', message: [`Unpacking ${name}…`, `Extraction ${name}…`] });
    await unpackZip(archive, folder, signal);
    await mkdir(join(folder, name), { recursive: true }); // it is known by its folder
    await rm(archive, { force: true });
  }
}

/** Null when nobody answers, or something else than a manifest. */
async function readPublished(
  url: string,
  signal: AbortSignal,
): Promise<v.InferOutput<typeof Manifest> | null> {
  try {
    const answer = await request(`${url.replace(/\/+$/, '')}/${MANIFEST}?_cb=${Date.now()}`, {
      headers: { 'User-Agent': USER_AGENT },
      signal: AbortSignal.any([signal, AbortSignal.timeout(PATIENCE_MS)]),
    });
    return v.parse(Manifest, answer.ok ? await boundedAnswer(answer).json() : await answer.body?.cancel());
  } catch {
    signal.throwIfAborted();
    return null;
  }
}

function isUsable(entry: unknown): entry is Bundle {
  const { success, issues } = v.safeParse(Bundle, entry);
  if (issues) console.warn('[asset-sync] An entry of the manifest is left out:', v.summarize(issues));
  return success;
}

/** The digests of the bundles that are here, by name. */
async function readKnown(file: string): Promise<Map<string, string>> {
  try {
    const { bundles } = v.parse(Manifest, JSON.parse(await readFile(file, 'utf8')));
    return new Map(
      bundles.filter((entry) => v.is(Bundle, entry)).map(({ name, sha256 }) => [name, sha256.toLowerCase()]),
    );
  } catch {
    return new Map();
  }
}
