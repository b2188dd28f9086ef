import { useEffect, useMemo } from 'react';
import * as v from 'valibot';
import { create } from 'zustand';
import type { ConvertedEncChart } from '../../../common/encCharts';
import { type ChartCell, type ChartObjects, ENC_OBJECTS_PATH } from '../../../common/encObjects';
import { messageOf } from '../../../common/messageOf';
import { useText } from '../../core/i18n/texts';
import type { AnswerState } from '../../core/net/answer';
import { desktopBridge } from '../../core/net/desktopBridge';
import { useReportState } from '../../core/net/reportState';
import { ChartObjectsFile } from './chartObjectsFile';
import { mergeObjects } from './mergeObjects';
import { known } from './texts';

interface ChartObjectsStore {
  /** What the sailor's converted charts say; null until they are read. */
  objects: ChartObjects | null;
  /** The cells of each chart, by its id. */
  cellsOf: ReadonlyMap<string, readonly ChartCell[]>;
  /** What could not be read: the names of charts, or why there is no list of them. Their waters count as unknown. */
  unread: readonly string[];
  take(charts: readonly ConvertedEncChart[]): Promise<void>;
  fail(error: unknown): void;
}

const keyOf = ({ id, convertedAt }: ConvertedEncChart) => `${id} ${convertedAt}`;

/** Null for a chart of which the host knows no objects. */
async function fetchObjects({ id }: ConvertedEncChart): Promise<ChartObjects> {
  const answer = await fetch(ENC_OBJECTS_PATH + encodeURIComponent(id), { cache: 'no-store' });
  if (!answer.ok) throw new Error(`HTTP ${answer.status}`);
  return v.parse(ChartObjectsFile, await answer.json());
}

export const useChartObjects = create<ChartObjectsStore>()((set) => {
  let read = new Map<string, ChartObjects>();
  let newest: readonly ConvertedEncChart[] = [];
  return {
    objects: null,
    cellsOf: new Map(),
    unread: [],
    async take(charts) {
      newest = charts;
      const found = new Map<string, ChartObjects>();
      const unread: string[] = [];
      const cellsOf = new Map<string, readonly ChartCell[]>();
      for (const chart of charts) {
        const key = keyOf(chart);
        const objects = read.get(key) ?? (await fetchObjects(chart).catch(() => null));
        if (newest !== charts) return; // charts have come or gone meanwhile
        if (objects) {
          found.set(key, objects);
          cellsOf.set(chart.id, objects.cells);
        } else unread.push(chart.name);
      }
      read = found;
      set({ objects: mergeObjects([...found.values()]), cellsOf, unread });
    },
    fail: (error) => set({ unread: [messageOf(error)] }),
  };
});

const readAgain = () => {
  const { take, fail } = useChartObjects.getState();
  Promise.resolve(desktopBridge()?.enc?.getConvertedCharts() ?? []).then(take, fail);
};

let isFollowing = false;

/** From the first layer on that needs them, for as long as the window is open. */
export function followCharts() {
  if (isFollowing) return;
  isFollowing = true;
  desktopBridge()?.enc?.onChartsChanged((charts) => void useChartObjects.getState().take(charts));
  readAgain();
}

const LOADING: AnswerState = { phase: 'loading' };
const READY: AnswerState = { phase: 'ready', fetchedAt: null, isOld: false };
const NONE: readonly never[] = [];

/** What the converted charts say of one subject. How it stands with them shows at the layer's switch. */
export function useObjects<Key extends keyof ChartObjects>(
  subject: Key,
): readonly ChartObjects[Key][number][] {
  const t = useText();
  const objects = useChartObjects((s) => s.objects);
  const unread = useChartObjects((s) => s.unread);
  const state = useMemo((): AnswerState => {
    if (unread.length === 0) return objects ? READY : LOADING;
    return { phase: 'failed', reason: t(known.unread, { names: unread.join(', ') }) };
  }, [objects, unread, t]);
  useReportState(state, readAgain);
  useEffect(followCharts, []);
  return objects?.[subject] ?? NONE;
}
