import { create } from 'zustand';
import type { MbtilesChartMeta } from '../../common/mbtiles';
import { errorMessage } from '../core/i18n/textError';
import type { Message } from '../core/i18n/texts';
import { putBack } from '../core/kit/undo';
import {
  type ActiveMbtilesChart,
  changed,
  loadActiveMbtilesCharts,
  moved,
  removed,
  saveActiveMbtilesCharts,
  toggled,
  withCells,
} from './activeCharts';
import type { MbtilesChartRecord } from './chartDatabase';

interface ActiveChartsStore {
  /** The charts on the map, the topmost first. Can include charts that the library no longer has. */
  activeEntries: readonly ActiveMbtilesChart[];
  allCharts: readonly MbtilesChartRecord[];
  listing: { phase: 'loading' | 'ready' } | { phase: 'failed'; message: Message };
  /** Ids of the charts that the host can read now; null until its first response. */
  mountedIds: ReadonlySet<string> | null;
  /** The host's records of these charts. Some, such as converted cells, aren't in the library. */
  mountedCharts: readonly MbtilesChartMeta[];
  toggleChart(id: string): void;
  setChartVisible(id: string, visible: boolean): void;
  setChartOpacity(id: string, opacity: number): void;
  moveChart(id: string, direction: 'up' | 'down'): void;
  removeChart(id: string): void;
  /** Undoes `removeChart`: each entry returns to its old position in the order. */
  putBackCharts(removed: readonly [index: number, entry: ActiveMbtilesChart][]): void;
  refreshCharts(): Promise<void>;
}

/** The charts of the library, and which of them are on the map. */
export const useActiveMbtilesCharts = create<ActiveChartsStore>()((set) => {
  const change = (next: (list: readonly ActiveMbtilesChart[]) => readonly ActiveMbtilesChart[]) =>
    set((s) => {
      const activeEntries = next(s.activeEntries);
      saveActiveMbtilesCharts(activeEntries);
      return { activeEntries };
    });
  return {
    activeEntries: loadActiveMbtilesCharts(),
    allCharts: [],
    listing: { phase: 'loading' },
    mountedIds: null,
    mountedCharts: [],
    toggleChart: (id) => change(toggled(id)),
    setChartVisible: (id, visible) => change(changed(id, { visible })),
    setChartOpacity: (id, opacity) => change(changed(id, { opacity: Math.min(1, Math.max(0, opacity)) })),
    moveChart: (id, direction) => change((list) => moved(id, direction)(withCells(list))),
    removeChart: (id) => change(removed(id)),
    putBackCharts: (entries) => change((list) => putBack(list, entries)),
    async refreshCharts() {
      try {
        const { listCharts } = await import('./MbtilesChartStore'); // loaded only now, so that the map appears sooner
        set({ allCharts: await listCharts(), listing: { phase: 'ready' } });
      } catch (error) {
        set({ listing: { phase: 'failed', message: errorMessage(error) } });
      }
    },
  };
});
