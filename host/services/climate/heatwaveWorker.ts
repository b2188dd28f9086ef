import { writeFile } from 'node:fs/promises';
import { parentPort, workerData } from 'node:worker_threads';
import { readHeatwaveGrid } from './heatwaveFile';
import { heatwavesIn } from './heatwaves';

/** What `syncHeatwaves` passes to this worker thread, which converts NOAA's heatwave file to the page's JSON format. */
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
