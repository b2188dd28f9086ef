import { createHash } from 'node:crypto';
import { mkdir, readFile, rm, stat } from 'node:fs/promises';
import { dirname, join } from 'node:path';
import * as v from 'valibot';
import { boundedAnswer } from '../../../common/boundedAnswer';
import { isPageForData } from '../../../common/reportsFailure';
import type { ServiceMessage } from '../../../common/servicesRegistry';
import { downloadFile, editionOf, request } from '../../download';
import { moveFile } from '../../moveFile.mjs';
import { failureReason, USER_AGENT } from '../../outgoing';
import { replaceFile } from '../../replaceFile';
import {
  type ClimateFiles,
  type ClimateMeta,
  HEATWAVES,
  INDICES,
  MANIFEST,
  readMeta,
  SeasonalManifest,
} from './climateFiles';

/** Number of seasonal forecasts that are kept up to date. */
const ISSUES = 3;
const PATIENCE_MS = 15_000;
const PLAIN_NAME = /^[\w-][\w.-]*$/;

const SEASONAL_COMES = [
  'Downloading seasonal forecast...',
  'Téléchargement de la prévision saisonnière...',
] as const;

/** No response, as without a network. */
export class Unreachable extends Error {}

export interface ClimateSource {
  /** The folder's address on the server. */
  url: string;
  files: ClimateFiles;
  signal: AbortSignal;
  /** Before a download. */
  tell(message: ServiceMessage): void;
}

/** A file that has come whole, and waits for its place. */
interface Newer {
  path: string;
  file: string;
  edition: string | null;
  meta: ClimateMeta;
}

/**
 * Fetches what has changed on the server. Rejects when something couldn't be had; what has come until then isn't fetched
 * again. A seasonal forecast is announced by its manifest only when all its files are here.
 */
export async function syncClimateData({ url, files, signal, tell }: ClimateSource): Promise<void> {
  const waiting = join(files.folder, '.new');
  const editionsFile = join(files.folder, 'editions.json');
  const editions = await readEditions(editionsFile);
  let isPublished = false;

  async function ask(path: string, method?: 'HEAD'): Promise<Response> {
    const answer = await request(`${url}/${path}`, {
      method,
      headers: { 'User-Agent': USER_AGENT, 'Accept-Encoding': 'identity', 'Cache-Control': 'no-cache' },
      signal: AbortSignal.any([signal, AbortSignal.timeout(PATIENCE_MS)]),
    }).catch((error) => {
      throw new Unreachable(failureReason(error));
    });
    if (isPageForData(answer)) {
      await answer.body?.cancel();
      throw new Unreachable('The network answers with a page');
    }
    if (answer.ok) isPublished = true;
    return answer;
  }

  /** Null when the file here is the server's, or the server has none. */
  async function fetchNewer(path: string, message: ServiceMessage): Promise<Newer | null> {
    const { status, headers } = await ask(path, 'HEAD');
    if (status === 404) return null;
    const edition = editionOf(headers);
    if (edition && editions[path] === edition && (await files.find(path))) return null;
    const file = join(waiting, createHash('sha256').update(`${url}/${path} ${edition}`).digest('hex'));
    if (!edition || !(await stat(file).catch(() => null))) {
      tell(message);
      await downloadFile({ url: `${url}/${path}`, path: file, signal });
    }
    try {
      return { path, file, edition, meta: await readMeta(file) };
    } catch (error) {
      await rm(file, { force: true });
      throw new Error(`${path} can't be read: ${failureReason(error)}`);
    }
  }

  async function put({ path, file, edition }: Newer): Promise<void> {
    const place = join(files.folder, path);
    await mkdir(dirname(place), { recursive: true });
    await moveFile(file, place);
    editions[path] = edition ?? '';
  }

  async function syncSeasonal(): Promise<void> {
    const answer = await ask(`${MANIFEST}?t=${Date.now()}`);
    const text = await boundedAnswer(answer).text();
    if (answer.status === 404) return;
    if (!answer.ok) throw new Error(`HTTP ${answer.status} for ${url}/${MANIFEST}`);
    const { latest, issues, variables, updatedAt } = v.parse(SeasonalManifest, JSON.parse(text));
    const known = await files.manifest();
    const isNew = known?.latest !== latest || (updatedAt !== '' && known.updatedAt !== updatedAt);
    const newest = [...new Set([latest, ...issues])].slice(0, ISSUES);
    const newer: Newer[] = [];
    for (const issue of newest) {
      for (const name of [issue, ...variables.map((variable) => `${issue}-${variable}`)]) {
        if (!PLAIN_NAME.test(name)) continue;
        const path = `seasonal/${name}.json`;
        const isKept = (await files.find(path)) && !(isNew && issue === latest);
        const file = isKept ? null : await fetchNewer(path, SEASONAL_COMES);
        if (file) newer.push(file);
      }
    }
    for (const file of newer) await put(file);
    if (!isNew) return;
    const isHere = async (name: string) => (await files.find(`seasonal/${name}.json`)) !== null;
    for (const variable of variables.length > 0 ? variables : ['wind']) {
      // The wind may stand in the issue's own file.
      if ((await isHere(`${latest}-${variable}`)) || (variable === 'wind' && (await isHere(latest))))
        continue;
      throw new Error(`The forecast ${latest} isn’t whole yet: ${variable} is missing`);
    }
    await mkdir(join(files.folder, 'seasonal'), { recursive: true });
    await replaceFile(join(files.folder, MANIFEST), text);
  }

  /** A server that lags behind doesn't replace what is newer here. */
  async function syncDated(path: string, message: ServiceMessage): Promise<void> {
    const newer = await fetchNewer(path, message);
    if (!newer) return;
    // The day observed comes first: old observations can have been published anew.
    const stampOf = (meta: ClimateMeta | null) => [meta?.date, meta?.generatedAt].filter(Boolean).join(' ');
    const [theirs, ours] = [stampOf(newer.meta), stampOf(await files.meta(path))];
    if (!theirs || !ours || theirs > ours) await put(newer);
    else if (newer.edition) editions[path] = newer.edition;
  }

  async function syncHeatwaves(): Promise<void> {
    await syncDated(HEATWAVES, ['Downloading MHW snapshot...', 'Téléchargement des vagues de chaleur...']);
    await syncDated('mhw/outlook.json', [
      'Downloading MHW outlook...',
      'Téléchargement des vagues de chaleur à venir...',
    ]);
  }

  const ends = await Promise.allSettled([
    syncSeasonal(),
    syncHeatwaves(),
    syncDated(INDICES, ['Downloading climate indices...', 'Téléchargement des indices climatiques...']),
  ]);
  await mkdir(files.folder, { recursive: true });
  await replaceFile(editionsFile, JSON.stringify(editions));
  const failures = ends.flatMap((end) => (end.status === 'rejected' ? [end.reason] : []));
  if (failures.length > 0) throw failures.find((failure) => !(failure instanceof Unreachable)) ?? failures[0];
  if (!isPublished) throw new Error(`There is none at ${url}`);
  await rm(waiting, { recursive: true, force: true });
}

/** The edition of each file that is here, as its server named it. */
async function readEditions(file: string): Promise<Record<string, string>> {
  try {
    return v.parse(v.record(v.string(), v.string()), JSON.parse(await readFile(file, 'utf8')));
  } catch {
    return {};
  }
}
