import { readFile, rm, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import * as v from 'valibot';
import { boundedResponse } from '../../common/boundedResponse';
import { messageOf } from '../../common/messageOf';
import { downloadFile, request } from '../download';
import { moveFile } from '../moveFile.mjs';
import { USER_AGENT } from '../outgoing';
import { replaceFile } from '../replaceFile';
import { sha256Of } from '../sha256.mjs';
import { isNewer, isSigned, updateFiles } from './bundles.mjs';

const FIRST_CHECK_DELAY_MS = 30_000;
const CHECK_INTERVAL_MS = 6 * 3_600_000;
const TIMEOUT_MS = 60_000;

const NonEmpty = v.pipe(v.string(), v.nonEmpty());
const UpdateManifest = v.object({
  version: v.pipe(v.string(), v.regex(/^\d[\dA-Za-z.-]*$/)), // it names a file
  bundleUrl: NonEmpty,
  sha256: v.pipe(v.string(), v.regex(/^[\da-f]{64}$/i)),
  signature: NonEmpty,
  /** The oldest installed version that can run the update. */
  minBinaryVersion: v.optional(v.string()),
  releaseNotes: v.optional(v.string(), ''),
  mandatory: v.optional(v.boolean(), false),
});
export type UpdateManifest = v.InferOutput<typeof UpdateManifest>;

export interface UpdaterOptions {
  manifestUrl: string;
  publicKey: string;
  /** Version of the running program, which may be an update itself. */
  version: string;
  installedVersion: string;
  userDataFolder: string;
  onAvailable(offer: Pick<UpdateManifest, 'version' | 'releaseNotes' | 'mandatory'>): void;
  /** Ends the program and lets its launcher start the new one. */
  restart(): Promise<void>;
}

export type BundleUpdater = ReturnType<typeof bundleUpdater>;

/** Checks for updates of the program, and installs the one that was offered last. */
export function bundleUpdater(options: UpdaterOptions) {
  const { manifestUrl, publicKey, version, installedVersion, userDataFolder } = options;
  const files = updateFiles(userDataFolder);
  let pendingManifest: UpdateManifest | null = null;
  let applying: Promise<void> | null = null;
  let timers: NodeJS.Timeout[] = [];

  async function checkOnce(): Promise<void> {
    try {
      const manifest = await fetchManifest(manifestUrl, publicKey);
      if (!manifest) return;
      if (!isNewer(manifest.version, version) || (await hasFailed(files, manifest))) {
        pendingManifest = null;
        return;
      }
      const { minBinaryVersion, releaseNotes, mandatory } = manifest;
      if (minBinaryVersion && isNewer(minBinaryVersion, installedVersion)) {
        console.log(
          `[main] Version ${manifest.version} needs ${minBinaryVersion} installed; this is ${installedVersion}`,
        );
        return;
      }
      pendingManifest = manifest;
      options.onAvailable({ version: manifest.version, releaseNotes, mandatory });
    } catch (error) {
      console.warn('[main] The check for updates has failed:', messageOf(error));
    }
  }

  async function apply(manifest: UpdateManifest, onPercent: (percent: number) => void): Promise<void> {
    await install(files, await downloadBundle(files, manifest, onPercent), manifest);
    pendingManifest = null;
    await options.restart();
  }

  return {
    checkOnce,
    /** Installs the offered update and restarts the program. Rejects with the reason when that fails. */
    async applyPendingUpdate(onPercent: (percent: number) => void): Promise<void> {
      if (!applying && !pendingManifest) throw new Error('No pending update');
      applying ??= apply(pendingManifest as UpdateManifest, onPercent).finally(() => {
        applying = null;
      });
      return applying;
    },
    startUpdateChecks(): void {
      timers = [setTimeout(checkOnce, FIRST_CHECK_DELAY_MS), setInterval(checkOnce, CHECK_INTERVAL_MS)];
    },
    stopUpdateChecks(): void {
      for (const timer of timers) clearTimeout(timer);
    },
  };
}

type UpdateFiles = ReturnType<typeof updateFiles>;

/** Null when there is no valid manifest with the publisher's signature. */
async function fetchManifest(url: string, publicKey: string): Promise<UpdateManifest | null> {
  const response = await request(url, {
    headers: { 'User-Agent': USER_AGENT },
    signal: AbortSignal.timeout(TIMEOUT_MS),
  });
  const manifest = v.safeParse(
    UpdateManifest,
    response.status === 200 ? await boundedResponse(response).json() : null,
  );
  return manifest.success && isSigned(manifest.output, publicKey) ? manifest.output : null;
}

/** Whether the launcher has rolled this update back before: then it isn't offered again. */
async function hasFailed(files: UpdateFiles, { sha256 }: UpdateManifest): Promise<boolean> {
  const failedUpdates = await readFile(files.failed, 'utf8').catch(() => '');
  return failedUpdates.includes(sha256);
}

/** Returns the path of the downloaded bundle. */
async function downloadBundle(
  files: UpdateFiles,
  manifest: UpdateManifest,
  onPercent: (percent: number) => void,
): Promise<string> {
  const path = join(files.staging, `app-${manifest.version}.bundle`);
  let reportedPercent = -1;
  await downloadFile({
    url: manifest.bundleUrl,
    path,
    sha256: manifest.sha256,
    onProgress(received, total) {
      const percent = total ? Math.round((100 * received) / total) : reportedPercent;
      if (percent !== reportedPercent) onPercent(percent);
      reportedPercent = percent;
    },
  });
  return path;
}

/** Puts the bundle in place, on trial: the launcher rolls it back if it doesn't work. */
async function install(files: UpdateFiles, bundle: string, manifest: UpdateManifest): Promise<void> {
  await keepFormerUpdate(files);
  await writeFile(files.trial, '');
  await moveFile(bundle, files.bundle);
  const { version, sha256, signature } = manifest;
  const note = { version, appliedAt: new Date().toISOString(), sha256, signature };
  await replaceFile(files.applied, `${JSON.stringify(note, null, 2)}\n`);
  await rm(files.failed, { force: true });
}

/**
 * Moves the installed update aside for a rollback: first its bundle, then the note with the bundle's digest. An
 * earlier installation may have been killed between these steps. Then the note fits the bundle that was already
 * moved, and only the note is moved. If it fits no bundle, nothing is moved.
 */
async function keepFormerUpdate(files: UpdateFiles): Promise<void> {
  const note = (await readFile(files.applied, 'utf8').catch(() => '')).toLowerCase();
  const isInNote = (bundle: string) =>
    sha256Of(bundle).then(
      (digest) => note.includes(digest),
      () => false,
    );
  if (await isInNote(files.bundle)) await moveFile(files.bundle, files.former);
  else if (!(await isInNote(files.former))) return;
  await moveFile(files.applied, files.formerApplied);
}
