import { useEffect, useMemo } from 'react';
import { create } from 'zustand';
import type { ConvertedEncChart } from '../../../common/encCharts';
import type { ChartCell } from '../../../common/encObjects';
import { messageOf } from '../../../common/messageOf';
import { useText } from '../../core/i18n/texts';
import { type AnswerState, LOADING, READY } from '../../core/net/answer';
import { desktopBridge } from '../../core/net/desktopBridge';
import { useReportState } from '../../core/net/reportState';
import type { ChartObjectsMessage } from './chartObjectsWorker';
import type { MergedObjects } from './mergeObjects';
import { cellObjects } from './texts';

interface ChartObjectsStore {
  /** The objects of the converted charts. A kind is absent until it has been read. */
  objects: Partial<MergedObjects>;
  /** The cells of each chart, by the chart's id. */
  cellsOf: ReadonlyMap<string, readonly ChartCell[]>;
  /** Names of charts that couldn't be read, or the error if the list of charts failed. */
  unread: readonly string[];
  /** Reads the objects of these charts in a worker. Cancels an earlier call that is still running. */
  readCharts(charts: readonly ConvertedEncChart[]): void;
  fail(error: unknown): void;
}

/** The objects of all converted charts: marks, wrecks, regulated areas and harbour features. */
export const useChartObjects = create<ChartObjectsStore>()((set) => {
  let worker: Worker | null = null;
  return {
    objects: {},
    cellsOf: new Map(),
    unread: [],
    readCharts(charts) {
      worker?.terminate();
      const reader = new Worker(new URL('./chartObjectsWorker.ts', import.meta.url), { type: 'module' });
      worker = reader;
      reader.onmessage = ({ data: { objects, isLast, ...cellState } }: MessageEvent<ChartObjectsMessage>) => {
        set((s) => ({ ...cellState, objects: { ...s.objects, ...objects } }));
        if (isLast) reader.terminate();
      };
      reader.onerror = () => {
        // A worker that was terminated while loading can still send an error, which is ignored.
        if (worker === reader) set({ unread: charts.map(({ name }) => name) });
      };
      reader.postMessage(charts);
    },
    fail: (error) => set({ unread: [messageOf(error)] }),
  };
});

const readAllCharts = () => {
  const { readCharts, fail } = useChartObjects.getState();
  Promise.resolve(desktopBridge()?.enc?.getConvertedCharts() ?? []).then(readCharts, fail);
};

/** Whether `followCharts` has subscribed. The subscription is shared by all layers, and lasts as long as the page. */
let isFollowing = false;

/** Reads the converted charts now and at each change. Idempotent: every layer that needs them calls it. */
export function followCharts() {
  if (isFollowing) return;
  isFollowing = true;
  desktopBridge()?.enc?.onChartsChanged(useChartObjects.getState().readCharts);
  readAllCharts();
}

const NONE: readonly never[] = [];

/** Returns the objects of one kind, and reports their load state at the layer's switch. */
export function useObjects<Key extends keyof MergedObjects>(subject: Key): MergedObjects[Key] {
  const t = useText();
  const objects = useChartObjects((s) => s.objects[subject]);
  const unread = useChartObjects((s) => s.unread);
  const state = useMemo((): AnswerState => {
    if (unread.length === 0) return objects ? READY : LOADING;
    return { phase: 'failed', reason: t(cellObjects.unread, { names: unread.join(', ') }) };
  }, [objects, unread, t]);
  useReportState(state, readAllCharts);
  useEffect(followCharts, []);
  return objects ?? NONE;
}
