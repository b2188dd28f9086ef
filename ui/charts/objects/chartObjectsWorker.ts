import * as v from 'valibot';
import type { ConvertedEncChart } from '../../../common/encCharts';
import { type ChartCell, type ChartObjects, ENC_OBJECTS_PATH } from '../../../common/encObjects';
import { messageOf } from '../../../common/messageOf';
import { ChartObjectsFile } from './chartObjectsFile';
import { dangerPlaces, featurePlaces, type MergedObjects, markPlaces, mergeObjects } from './mergeObjects';

/** Sent by the worker for each kind of object in turn, because receiving all of them at once would block the page. */
export interface ChartObjectsMessage {
  objects: Partial<MergedObjects>;
  /** The cells of each chart, by the chart's id. Only in the first message. */
  cellsOf?: ReadonlyMap<string, readonly ChartCell[]>;
  /** Names of charts that can't be read, in the first message. If the worker itself fails, its error. */
  unread?: readonly string[];
  isLast?: boolean;
}

const post = (message: ChartObjectsMessage) => postMessage(message);

async function fetchObjects({ id }: ConvertedEncChart): Promise<ChartObjects> {
  const response = await fetch(ENC_OBJECTS_PATH + encodeURIComponent(id), { cache: 'no-store' });
  if (!response.ok) throw new Error(`HTTP ${response.status}`);
  return v.parse(ChartObjectsFile, await response.json());
}

/** Reads the objects of all charts, merges them and posts the result. */
async function readObjects(charts: readonly ConvertedEncChart[]) {
  const objectsByChart = new Map<string, ChartObjects>();
  const unread: string[] = [];
  for (const chart of charts) {
    const objects = await fetchObjects(chart).catch(() => null);
    if (objects) objectsByChart.set(chart.id, objects);
    else unread.push(chart.name);
  }
  const { cells, seamarks, wrecks, regulatedAreas, portFeatures } = mergeObjects([
    ...objectsByChart.values(),
  ]);
  const cellsOf = new Map([...objectsByChart].map(([id, objects]) => [id, objects.cells]));
  post({ objects: { cells }, cellsOf, unread });
  post({ objects: { seamarks } });
  post({ objects: { marks: markPlaces(seamarks) } });
  post({ objects: { wrecks: dangerPlaces(wrecks) } });
  post({ objects: { portFeatures: featurePlaces(portFeatures, cells) } });
  post({ objects: { regulatedAreas: featurePlaces(regulatedAreas, cells) }, isLast: true });
}

addEventListener('message', ({ data }: MessageEvent<readonly ConvertedEncChart[]>) => {
  readObjects(data).catch((error) => post({ objects: {}, unread: [messageOf(error)], isLast: true }));
});
