import * as v from 'valibot';
import type { ConvertedEncChart } from '../../../common/encCharts';
import { type ChartCell, type ChartObjects, ENC_OBJECTS_PATH } from '../../../common/encObjects';
import { messageOf } from '../../../common/messageOf';
import { ChartObjectsFile } from './chartObjectsFile';
import { dangerPlaces, featurePlaces, type KnownObjects, markPlaces, mergeObjects } from './mergeObjects';

/** One subject at a time: each is taken in by itself, and a hundred cells at once would hold up the page. */
export interface ChartObjectsNews {
  objects: Partial<KnownObjects>;
  /** With the first subject: the cells of each chart, and the names of charts that can't be read. */
  cellsOf?: ReadonlyMap<string, readonly ChartCell[]>;
  unread?: readonly string[];
  isLast?: boolean;
}

const tell = (news: ChartObjectsNews) => postMessage(news);

async function fetchObjects({ id }: ConvertedEncChart): Promise<ChartObjects> {
  const answer = await fetch(ENC_OBJECTS_PATH + encodeURIComponent(id), { cache: 'no-store' });
  if (!answer.ok) throw new Error(`HTTP ${answer.status}`);
  return v.parse(ChartObjectsFile, await answer.json());
}

async function read(charts: readonly ConvertedEncChart[]) {
  const found = new Map<string, ChartObjects>();
  const unread: string[] = [];
  for (const chart of charts) {
    const objects = await fetchObjects(chart).catch(() => null);
    if (objects) found.set(chart.id, objects);
    else unread.push(chart.name);
  }
  const { cells, seamarks, wrecks, regulatedAreas, portFeatures } = mergeObjects([...found.values()]);
  const cellsOf = new Map([...found].map(([id, objects]) => [id, objects.cells]));
  tell({ objects: { cells }, cellsOf, unread });
  tell({ objects: { seamarks } });
  tell({ objects: { marks: markPlaces(seamarks) } });
  tell({ objects: { wrecks: dangerPlaces(wrecks) } });
  tell({ objects: { portFeatures: featurePlaces(portFeatures, cells) } });
  tell({ objects: { regulatedAreas: featurePlaces(regulatedAreas, cells) }, isLast: true });
}

addEventListener('message', ({ data }: MessageEvent<readonly ConvertedEncChart[]>) => {
  read(data).catch((error) => tell({ objects: {}, unread: [messageOf(error)], isLast: true }));
});
