import { once } from 'node:events';
import { mkdir, rm } from 'node:fs/promises';
import { dirname, join } from 'node:path';
import { Worker } from 'node:worker_threads';
import { isPageForData } from '../../../common/reportsFailure';
import { DAY_MS, utcDate } from '../../../common/utcTime';
import { downloadFile, request } from '../../download';
import { moveFile } from '../../moveFile.mjs';
import { failureReason, USER_AGENT } from '../../outgoing';
import { type ClimateFiles, HEATWAVES } from './climateFiles';
import type { HeatwaveWork } from './heatwaveWorker';
import { type ClimateSource, Unreachable } from './syncClimateData';

/** The newest file is a day or more old; after this many without one the office has moved them. */
const MOST_DAYS_BACK = 14;
const PATIENCE_MS = 15_000;

export type MakeHeatwaves = (work: HeatwaveWork) => Promise<void>;

/** In a thread of its own: the host goes on. Rejects when the file can't be read. */
export const makeHeatwaves: MakeHeatwaves = async (workerData) => {
  await once(new Worker(join(import.meta.dirname, 'heatwaveWorker.js'), { workerData }), 'message');
};

const pathOf = (date: string) => {
  const day = date.replaceAll('-', '');
  return `${day.slice(0, 4)}/noaa-crw_mhw_v1.0.1_category_${day}.nc`;
};

/** Makes the heatwaves of the newest day that NOAA has, unless those on board are as new, whoever made them. */
export async function syncHeatwaves(
  { url, files, signal, tell }: ClimateSource,
  make: MakeHeatwaves = makeHeatwaves,
): Promise<void> {
  const known = (await files.meta(HEATWAVES))?.date ?? '';
  for (let daysBack = 1; daysBack <= MOST_DAYS_BACK; daysBack++) {
    const date = utcDate(Date.now() - daysBack * DAY_MS);
    if (known >= date) return;
    const address = `${url}/${pathOf(date)}`;
    const answer = await request(address, {
      method: 'HEAD',
      headers: { 'User-Agent': USER_AGENT },
      signal: AbortSignal.any([signal, AbortSignal.timeout(PATIENCE_MS)]),
    }).catch((error) => {
      throw new Unreachable(failureReason(error));
    });
    if (isPageForData(answer)) throw new Unreachable('The network answers with a page');
    if (answer.status === 404) continue;
    tell(['Downloading marine heatwaves...', 'Téléchargement des vagues de chaleur marines...']);
    await makeFrom(address, date, files, signal, make);
    return;
  }
  throw new Error(`There are no heatwaves at ${url}`);
}

async function makeFrom(
  url: string,
  date: string,
  files: ClimateFiles,
  signal: AbortSignal,
  make: MakeHeatwaves,
): Promise<void> {
  const waiting = join(files.folder, '.heatwaves');
  const [from, to] = [join(waiting, `${date}.nc`), join(waiting, `${date}.json`)];
  await downloadFile({ url, path: from, signal });
  try {
    await make({ from, to, date });
    const place = join(files.folder, HEATWAVES);
    await mkdir(dirname(place), { recursive: true });
    await moveFile(to, place);
  } finally {
    await rm(waiting, { recursive: true, force: true });
  }
}
