import { mkdir } from 'node:fs/promises';
import { join } from 'node:path';
import * as v from 'valibot';
import { boundedResponse } from '../../../common/boundedResponse';
import { Fault } from '../../../common/fault';
import type { ServiceMessage } from '../../../common/servicesRegistry';
import { HttpFault } from '../../download';
import { replaceFile } from '../../replaceFile';
import {
  type ClimateFiles,
  type ClimateMeta,
  HEATWAVES,
  INDICES,
  MANIFEST,
  SeasonalManifest,
} from './climateFiles';
import {
  type ClimateServer,
  type ClimateSource,
  type DownloadedFile,
  openClimateServer,
  Unreachable,
} from './climateServer';

/** Number of seasonal forecasts to download, the newest first. */
const ISSUES = 3;
const PLAIN_NAME = /^[\w-][\w.-]*$/;

/**
 * Downloads what has changed on the server. Rejects when a download has failed; the next call doesn't repeat the successful
 * ones.
 */
export async function syncClimateData(source: ClimateSource): Promise<void> {
  const { url, files } = source;
  const server = await openClimateServer(source);
  const results = await Promise.allSettled([
    syncSeasonalForecasts(server, files, url),
    syncHeatwaveFiles(server, files),
    syncDatedFile(server, files, INDICES, [
      'Downloading climate indices...',
      'Téléchargement des indices climatiques...',
    ]),
  ]);
  await server.saveEditions();
  const failures = results.flatMap((result) => (result.status === 'rejected' ? [result.reason] : []));
  if (failures.length > 0) throw failures.find((failure) => !(failure instanceof Unreachable)) ?? failures[0];
  if (!server.hasData())
    throw new Fault([`There are no climate data at ${url}`, `Aucune donnée climatique à l’adresse ${url}`]);
  await server.deleteDownloads();
}

/**
 * Updates the seasonal forecasts. The manifest is replaced last, once all files of the newest forecast are on board, because
 * the page loads the forecasts that it lists.
 */
async function syncSeasonalForecasts(server: ClimateServer, files: ClimateFiles, url: string): Promise<void> {
  const response = await server.ask(`${MANIFEST}?t=${Date.now()}`);
  const text = await boundedResponse(response).text();
  if (response.status === 404) return;
  if (!response.ok) throw new HttpFault(response.status, `${url}/${MANIFEST}`);
  const published = v.parse(SeasonalManifest, JSON.parse(text));
  const { latest, updatedAt } = published;
  const onBoard = await files.manifest();
  const isNew = onBoard?.latest !== latest || (updatedAt !== '' && onBoard.updatedAt !== updatedAt);
  for (const file of await downloadForecasts(server, files, published, isNew)) await server.install(file);
  if (!isNew) return;
  await ensureComplete(files, published);
  await mkdir(join(files.folder, 'seasonal'), { recursive: true });
  await replaceFile(join(files.folder, MANIFEST), text);
}

/** Downloads the missing files of the newest forecasts. If the latest forecast `isNew`, also downloads its changed files. */
async function downloadForecasts(
  server: ClimateServer,
  files: ClimateFiles,
  { latest, issues, variables }: SeasonalManifest,
  isNew: boolean,
): Promise<DownloadedFile[]> {
  const downloaded: DownloadedFile[] = [];
  for (const issue of [...new Set([latest, ...issues])].slice(0, ISSUES)) {
    for (const name of [issue, ...variables.map((variable) => `${issue}-${variable}`)]) {
      if (!PLAIN_NAME.test(name)) continue;
      const path = `seasonal/${name}.json`;
      const isUpToDate = (await files.find(path)) && !(isNew && issue === latest);
      if (isUpToDate) continue;
      const file = await server.downloadIfChanged(path, [
        'Downloading seasonal forecast...',
        'Téléchargement de la prévision saisonnière...',
      ]);
      if (file) downloaded.push(file);
    }
  }
  return downloaded;
}

/** Throws when a variable of the latest forecast isn't on board. */
async function ensureComplete(files: ClimateFiles, { latest, variables }: SeasonalManifest): Promise<void> {
  const isOnBoard = async (name: string) => (await files.find(`seasonal/${name}.json`)) !== null;
  for (const variable of variables.length > 0 ? variables : ['wind']) {
    if (await isOnBoard(`${latest}-${variable}`)) continue;
    if (variable === 'wind' && (await isOnBoard(latest))) continue; // the forecast's main file can contain the wind
    throw new Fault([
      `The forecast ${latest} is still incomplete: ${variable} is missing`,
      `La prévision ${latest} est encore incomplète : il manque ${variable}`,
    ]);
  }
}

async function syncHeatwaveFiles(server: ClimateServer, files: ClimateFiles): Promise<void> {
  await syncDatedFile(server, files, HEATWAVES, [
    'Downloading MHW snapshot...',
    'Téléchargement des vagues de chaleur...',
  ]);
  await syncDatedFile(server, files, 'mhw/outlook.json', [
    'Downloading MHW outlook...',
    'Téléchargement des vagues de chaleur à venir...',
  ]);
}

/** Replaces a file if the server's is newer than the one on board. */
async function syncDatedFile(
  server: ClimateServer,
  files: ClimateFiles,
  path: string,
  message: ServiceMessage,
): Promise<void> {
  const file = await server.downloadIfChanged(path, message);
  if (!file) return;
  // The stamp begins with the day of the observations, because old observations may have been published again.
  const stampOf = (meta: ClimateMeta | null) => [meta?.date, meta?.generatedAt].filter(Boolean).join(' ');
  const publishedStamp = stampOf(file.meta);
  const ownStamp = stampOf(await files.meta(path));
  if (!publishedStamp || !ownStamp || publishedStamp > ownStamp) await server.install(file);
  else server.skip(file);
}
