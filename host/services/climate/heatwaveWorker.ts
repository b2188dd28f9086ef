import { writeFile } from 'node:fs/promises';
import { parentPort, workerData } from 'node:worker_threads';
import { readHeatwaveGrid } from './heatwaveFile';
import { heatwavesIn } from './heatwaves';

/** The worker thread in which `syncHeatwaves` turns NOAA's file into the page's. */
export interface HeatwaveWork {
  /** NOAA's file of a day. */
  from: string;
  /** Where to write the JSON file. */
  to: string;
  date: string;
}

const { from, to, date } = workerData as HeatwaveWork;
const grid = await readHeatwaveGrid(from);
await writeFile(to, JSON.stringify(heatwavesIn(grid, date, new Date().toISOString())));
parentPort?.postMessage('done');
