import { createHash } from 'node:crypto';
import { mkdir, readFile, rm, stat } from 'node:fs/promises';
import { dirname, join } from 'node:path';
import * as v from 'valibot';
import { Fault, wordsOf } from '../../../common/fault';
import { isPageForData } from '../../../common/reportsFailure';
import type { ServiceMessage } from '../../../common/servicesRegistry';
import { downloadFile, editionOf, request } from '../../download';
import { moveFile } from '../../moveFile.mjs';
import { failureReason, LOGIN_PAGE, USER_AGENT } from '../../outgoing';
import { replaceFile } from '../../replaceFile';
import { type ClimateFiles, type ClimateMeta, readMeta } from './climateFiles';

const TIMEOUT_MS = 15_000;

/** Thrown if the server doesn't respond, for example without a network. */
export class Unreachable extends Fault {}

export interface ClimateSource {
  /** The address of the data's folder on the server. */
  url: string;
  files: ClimateFiles;
  signal: AbortSignal;
  /** Called before each download, with a text for the service's status. */
  onDownload(message: ServiceMessage): void;
}

/** Like `request`, but throws `Unreachable` if there is no response, or a network's login page instead. */
export async function requestFromServer(
  address: string,
  signal: AbortSignal,
  method?: 'HEAD',
): Promise<Response> {
  const response = await request(address, {
    method,
    headers: { 'User-Agent': USER_AGENT, 'Accept-Encoding': 'identity', 'Cache-Control': 'no-cache' },
    signal: AbortSignal.any([signal, AbortSignal.timeout(TIMEOUT_MS)]),
  }).catch((error) => {
    throw new Unreachable(failureReason(error));
  });
  if (isPageForData(response)) {
    await response.body?.cancel();
    throw new Unreachable(LOGIN_PAGE);
  }
  return response;
}

/** A complete download that hasn't been installed yet. */
export interface DownloadedFile {
  /** Path in the data folder, where `install` will move it. */
  path: string;
  /** Its temporary path. */
  file: string;
  edition: string | null;
  meta: ClimateMeta;
}

export type ClimateServer = Awaited<ReturnType<typeof openClimateServer>>;

/** Downloads the files of a climate server that have changed. Files are compared by edition: the server's ETag or date. */
export async function openClimateServer({ url, files, signal, onDownload }: ClimateSource) {
  const downloads = join(files.folder, '.new');
  const editionsFile = join(files.folder, 'editions.json');
  const editions = await readEditions(editionsFile);
  let hasData = false;

  async function ask(path: string, method?: 'HEAD'): Promise<Response> {
    const response = await requestFromServer(`${url}/${path}`, signal, method);
    if (response.ok) hasData = true;
    return response;
  }

  return {
    ask,
    /** Whether any file was found on the server. */
    hasData: () => hasData,

    /** Downloads a file if the server has another edition than the one on board, else returns null. */
    async downloadIfChanged(path: string, message: ServiceMessage): Promise<DownloadedFile | null> {
      const { status, headers } = await ask(path, 'HEAD');
      if (status === 404) return null;
      const edition = editionOf(headers);
      if (edition && editions[path] === edition && (await files.find(path))) return null;
      const file = join(downloads, createHash('sha256').update(`${url}/${path} ${edition}`).digest('hex'));
      if (!edition || !(await stat(file).catch(() => null))) {
        onDownload(message);
        await downloadFile({ url: `${url}/${path}`, path: file, signal });
      }
      try {
        return { path, file, edition, meta: await readMeta(file) };
      } catch (error) {
        await rm(file, { force: true });
        const [english, french] = wordsOf(error);
        throw new Fault([`${path} can't be read: ${english}`, `${path} est illisible : ${french}`]);
      }
    },

    /** Moves a downloaded file to its place. */
    async install({ path, file, edition }: DownloadedFile): Promise<void> {
      const place = join(files.folder, path);
      await mkdir(dirname(place), { recursive: true });
      await moveFile(file, place);
      editions[path] = edition ?? '';
    },

    /** Declines a download: the file on board stays, and this edition isn't downloaded again. */
    skip({ path, edition }: DownloadedFile): void {
      if (edition) editions[path] = edition;
    },

    async saveEditions(): Promise<void> {
      await mkdir(files.folder, { recursive: true });
      await replaceFile(editionsFile, JSON.stringify(editions));
    },

    deleteDownloads: () => rm(downloads, { recursive: true, force: true }),
  };
}

/** The edition of each file on board, by path. */
async function readEditions(file: string): Promise<Record<string, string>> {
  try {
    return v.parse(v.record(v.string(), v.string()), JSON.parse(await readFile(file, 'utf8')));
  } catch {
    return {};
  }
}
