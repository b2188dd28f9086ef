import { writeFile } from 'node:fs/promises';
import { parentPort, workerData } from 'node:worker_threads';
import { readHeatwaveGrid } from './heatwaveFile';
import { heatwavesIn } from './heatwaves';

export interface HeatwaveWork {
  /** The office's file of a day. */
  from: string;
  /** Where `mhw/current.json` is written. */
  to: string;
  date: string;
}

const { from, to, date } = workerData as HeatwaveWork;
const grid = await readHeatwaveGrid(from);
await writeFile(to, JSON.stringify(heatwavesIn(grid, date, new Date().toISOString())));
parentPort?.postMessage('done');
