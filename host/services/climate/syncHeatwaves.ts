import { once } from 'node:events';
import { mkdir, rm } from 'node:fs/promises';
import { dirname, join } from 'node:path';
import { Worker } from 'node:worker_threads';
import { Fault } from '../../../common/fault';
import { DAY_MS, utcDate } from '../../../common/utcTime';
import { downloadFile } from '../../download';
import { moveFile } from '../../moveFile.mjs';
import { type ClimateFiles, HEATWAVES } from './climateFiles';
import { type ClimateSource, requestFromServer } from './climateServer';
import type { HeatwaveWork } from './heatwaveWorker';

/** Number of days to search for the newest file. If none of them has a file, NOAA has moved its files. */
const MAX_DAYS_BACK = 14;

type ConvertHeatwaves = (work: HeatwaveWork) => Promise<void>;

/** Converts NOAA's file in a worker thread. Rejects when it can't be read. */
const convertInWorker: ConvertHeatwaves = async (workerData) => {
  await once(new Worker(join(import.meta.dirname, 'heatwaveWorker.js'), { workerData }), 'message');
};

const pathOf = (date: string) => {
  const day = date.replaceAll('-', '');
  return `${day.slice(0, 4)}/noaa-crw_mhw_v1.0.1_category_${day}.nc`;
};

/** Downloads and converts NOAA's newest file of marine heatwaves, unless its data are already stored. */
export async function syncHeatwaves(
  { url, files, signal, onDownload }: ClimateSource,
  convert: ConvertHeatwaves = convertInWorker,
): Promise<void> {
  const dateOnBoard = (await files.meta(HEATWAVES))?.date ?? '';
  for (let daysBack = 1; daysBack <= MAX_DAYS_BACK; daysBack++) {
    const date = utcDate(Date.now() - daysBack * DAY_MS);
    if (dateOnBoard >= date) return;
    const address = `${url}/${pathOf(date)}`;
    const { status } = await requestFromServer(address, signal, 'HEAD');
    if (status === 404) continue;
    onDownload(['Downloading marine heatwaves...', 'Téléchargement des vagues de chaleur marines...']);
    await install(address, date, files, signal, convert);
    return;
  }
  throw new Fault([`There are no heatwaves at ${url}`, `Aucune canicule marine à l’adresse ${url}`]);
}

async function install(
  url: string,
  date: string,
  files: ClimateFiles,
  signal: AbortSignal,
  convert: ConvertHeatwaves,
): Promise<void> {
  const temporaryFolder = join(files.folder, '.heatwaves');
  const from = join(temporaryFolder, `${date}.nc`);
  const to = join(temporaryFolder, `${date}.json`);
  await downloadFile({ url, path: from, signal });
  try {
    await convert({ from, to, date });
    const place = join(files.folder, HEATWAVES);
    await mkdir(dirname(place), { recursive: true });
    await moveFile(to, place);
  } finally {
    await rm(temporaryFolder, { recursive: true, force: true });
  }
}
