import { adoptLand, type LandData } from '../../../common/land/landTest';
import { addOsmDangers } from '../../../common/land/osmDangers';
import { messageOf } from '../../../common/messageOf';
import { receiveSlice } from '../../core/arraysInSlices';
import {
  type WeatherGrid,
  type WeatherGridSummary,
  weatherGridFromSummary,
} from '../../weather/passage/weatherGrid';
import { computePassage } from './computePassage';
import type { IsochroneWorkerReply, IsochroneWorkerRequest } from './isochroneWorkerPool';

// The worker that computes passages for `isochroneWorkerPool`. Each worker serves only one page, so its state can be
// kept in variables of this file.
const runningJobs = new Map<number, AbortController>();
/** Arrays of the land mask or the weather grid that is being received. */
let arrays: Parameters<typeof receiveSlice>[0] = {};
let grid: WeatherGrid | null = null;

const reply = (message: IsochroneWorkerReply) => postMessage(message);

addEventListener('message', async ({ data }: MessageEvent<IsochroneWorkerRequest>) => {
  if (data.type === 'slice') receiveSlice(arrays, data.slice);
  else if (data.type === 'land') {
    adoptLand(arrays as unknown as LandData);
    arrays = {};
  } else if (data.type === 'dangers') addOsmDangers(data.dangers);
  else if (data.type === 'weather') {
    grid = weatherGridFromSummary({ ...data.summary, series: arrays as WeatherGridSummary['series'] });
    arrays = {};
  } else if (data.type === 'abort') runningJobs.get(data.id)?.abort();
  else {
    const { id, task } = data;
    const abort = new AbortController();
    runningJobs.set(id, abort);
    try {
      const result = await computePassage(task, grid as WeatherGrid, {
        signal: abort.signal,
        onProgress: (step, total) => reply({ id, type: 'progress', step, total }),
      });
      reply({ id, type: 'result', result });
    } catch (error) {
      reply({ id, type: 'error', message: messageOf(error) });
    } finally {
      runningJobs.delete(id);
    }
  }
});

reply({ type: 'ready' });
