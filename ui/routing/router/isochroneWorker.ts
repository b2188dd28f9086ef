import { messageOf } from '../../../common/messageOf';
import { adoptLand } from '../../geo/land/landTest';
import {
  type WeatherGrid,
  type WeatherGridSummary,
  weatherGridFromSummary,
} from '../../weather/passage/weatherGrid';
import { computePassage } from './computePassage';
import type { IsochroneWorkerReply, IsochroneWorkerRequest } from './isochroneWorkerPool';

const running = new Map<number, AbortController>();
let series: WeatherGridSummary['series'] = {};
let grid: WeatherGrid | null = null;

const reply = (message: IsochroneWorkerReply) => postMessage(message);

addEventListener('message', async ({ data }: MessageEvent<IsochroneWorkerRequest>) => {
  if (data.type === 'land') adoptLand(data.land);
  else if (data.type === 'series') series[data.field] = data.values;
  else if (data.type === 'weather') {
    grid = weatherGridFromSummary({ ...data.summary, series });
    series = {};
  } else if (data.type === 'abort') running.get(data.id)?.abort();
  else {
    const { id, task } = data;
    const abort = new AbortController();
    running.set(id, abort);
    try {
      const result = await computePassage(task, grid as WeatherGrid, {
        signal: abort.signal,
        onProgress: (step, total) => reply({ id, type: 'progress', step, total }),
      });
      reply({ id, type: 'result', result });
    } catch (error) {
      reply({ id, type: 'error', message: messageOf(error) });
    } finally {
      running.delete(id);
    }
  }
});

reply({ type: 'ready' });
