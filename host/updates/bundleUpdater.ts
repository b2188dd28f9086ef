import { readFile, rm, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import * as v from 'valibot';
import { boundedAnswer } from '../../common/boundedAnswer';
import { messageOf } from '../../common/messageOf';
import { downloadFile, request } from '../download';
import { moveFile } from '../moveFile.mjs';
import { USER_AGENT } from '../outgoing';
import { replaceFile } from '../replaceFile';
import { sha256Of } from '../sha256.mjs';
import { isNewer, isSigned, updateFiles } from './bundles.mjs';

const FIRST_CHECK_DELAY_MS = 30_000;
const CHECK_INTERVAL_MS = 6 * 3_600_000;
const PATIENCE_MS = 60_000;

const Filled = v.pipe(v.string(), v.nonEmpty());
const UpdateManifest = v.object({
  version: v.pipe(v.string(), v.regex(/^\d[\dA-Za-z.-]*$/)), // it names a file
  bundleUrl: Filled,
  sha256: v.pipe(v.string(), v.regex(/^[\da-f]{64}$/i)),
  signature: Filled,
  minBinaryVersion: v.optional(v.string()),
  releaseNotes: v.optional(v.string(), ''),
  mandatory: v.optional(v.boolean(), false),
});
export type UpdateManifest = v.InferOutput<typeof UpdateManifest>;

export interface UpdaterOptions {
  manifestUrl: string;
  publicKey: string;
  /** Of the running program, which may be an update itself. */
  version: string;
  installedVersion: string;
  userDataFolder: string;
  onAvailable(offer: Pick<UpdateManifest, 'version' | 'releaseNotes' | 'mandatory'>): void;
  /** Ends the program and lets its launcher start the new one. */
  restart(): Promise<void>;
}

export type BundleUpdater = ReturnType<typeof bundleUpdater>;

/** Looks for updates of the program, and installs the one that was offered last. */
export function bundleUpdater(options: UpdaterOptions) {
  const { manifestUrl, publicKey, version, installedVersion, userDataFolder } = options;
  const files = updateFiles(userDataFolder);
  let pendingManifest: UpdateManifest | null = null;
  let applying: Promise<void> | null = null;
  let timers: NodeJS.Timeout[] = [];

  async function fetchManifest(): Promise<UpdateManifest | null> {
    const answer = await request(manifestUrl, {
      headers: { 'User-Agent': USER_AGENT },
      signal: AbortSignal.timeout(PATIENCE_MS),
    });
    const manifest = v.safeParse(
      UpdateManifest,
      answer.status === 200 ? await boundedAnswer(answer).json() : null,
    );
    return manifest.success && isSigned(manifest.output, publicKey) ? manifest.output : null;
  }

  /** An update that didn't work here isn't offered again. */
  async function hasFailed({ sha256 }: UpdateManifest): Promise<boolean> {
    const note = await readFile(files.failed, 'utf8').catch(() => '');
    return note.includes(sha256);
  }

  async function checkOnce(): Promise<void> {
    try {
      const manifest = await fetchManifest();
      if (!manifest) return;
      if (!isNewer(manifest.version, version) || (await hasFailed(manifest))) {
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
      console.warn('[main] No news of updates:', messageOf(error));
    }
  }

  async function apply(manifest: UpdateManifest, onPercent: (percent: number) => void): Promise<void> {
    const staged = join(files.staging, `app-${manifest.version}.bundle`);
    let told = -1;
    await downloadFile({
      url: manifest.bundleUrl,
      path: staged,
      sha256: manifest.sha256,
      onProgress(received, total) {
        const percent = total ? Math.round((100 * received) / total) : told;
        if (percent !== told) onPercent(percent);
        told = percent;
      },
    });
    await keepFormer();
    await writeFile(files.trial, '');
    await moveFile(staged, files.bundle);
    const { version, sha256, signature } = manifest;
    const note = { version, appliedAt: new Date().toISOString(), sha256, signature };
    await replaceFile(files.applied, `${JSON.stringify(note, null, 2)}\n`);
    await rm(files.failed, { force: true });
    pendingManifest = null;
    await options.restart();
  }

  /** Without an update in use, the one before it stays where it is. What a killed update has left, no note vouches for. */
  async function keepFormer(): Promise<void> {
    const note = (await readFile(files.applied, 'utf8').catch(() => '')).toLowerCase();
    const isVouchedFor = (file: string) =>
      sha256Of(file).then(
        (digest) => note.includes(digest),
        () => false,
      );
    if (await isVouchedFor(files.bundle)) await moveFile(files.bundle, files.former);
    else if (!(await isVouchedFor(files.former))) return;
    await moveFile(files.applied, files.formerApplied);
  }

  return {
    checkOnce,
    /** Installs what was offered last, and starts the program anew. Rejects with the reason. */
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
