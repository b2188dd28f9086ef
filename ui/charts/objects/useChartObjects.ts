import { useEffect, useMemo } from 'react';
import { create } from 'zustand';
import type { ConvertedEncChart } from '../../../common/encCharts';
import type { ChartCell } from '../../../common/encObjects';
import { messageOf } from '../../../common/messageOf';
import { useText } from '../../core/i18n/texts';
import type { AnswerState } from '../../core/net/answer';
import { desktopBridge } from '../../core/net/desktopBridge';
import { useReportState } from '../../core/net/reportState';
import type { ChartObjectsNews } from './chartObjectsWorker';
import type { KnownObjects } from './mergeObjects';
import { known } from './texts';

interface ChartObjectsStore {
  /** What the sailor's converted charts say, as far as it is read. */
  objects: Partial<KnownObjects>;
  /** The cells of each chart, by its id. */
  cellsOf: ReadonlyMap<string, readonly ChartCell[]>;
  /** What could not be read: the names of charts, or why there is no list of them. Their waters count as unknown. */
  unread: readonly string[];
  take(charts: readonly ConvertedEncChart[]): void;
  fail(error: unknown): void;
}

export const useChartObjects = create<ChartObjectsStore>()((set) => {
  let worker: Worker | null = null;
  return {
    objects: {},
    cellsOf: new Map(),
    unread: [],
    take(charts) {
      worker?.terminate(); // charts have come or gone meanwhile
      const reader = new Worker(new URL('./chartObjectsWorker.ts', import.meta.url), { type: 'module' });
      worker = reader;
      reader.onmessage = ({ data: { objects, isLast, ...found } }: MessageEvent<ChartObjectsNews>) => {
        set((s) => ({ ...found, objects: { ...s.objects, ...objects } }));
        if (isLast) reader.terminate();
      };
      reader.onerror = () => {
        // One that was ended while it was still loading says so late.
        if (worker === reader) set({ unread: charts.map(({ name }) => name) });
      };
      reader.postMessage(charts);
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
  desktopBridge()?.enc?.onChartsChanged(useChartObjects.getState().take);
  readAgain();
}

const LOADING: AnswerState = { phase: 'loading' };
const READY: AnswerState = { phase: 'ready', fetchedAt: null, isOld: false };
const NONE: readonly never[] = [];

/** What the converted charts say of one subject. Its load state shows at the layer's switch. */
export function useObjects<Key extends keyof KnownObjects>(subject: Key): KnownObjects[Key] {
  const t = useText();
  const objects = useChartObjects((s) => s.objects[subject]);
  const unread = useChartObjects((s) => s.unread);
  const state = useMemo((): AnswerState => {
    if (unread.length === 0) return objects ? READY : LOADING;
    return { phase: 'failed', reason: t(known.unread, { names: unread.join(', ') }) };
  }, [objects, unread, t]);
  useReportState(state, readAgain);
  useEffect(followCharts, []);
  return objects ?? NONE;
}
