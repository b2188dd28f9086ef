import { create } from 'zustand';
import type { ChartPackDownload } from '../../../common/chartPacks';
import { type FaultReport, reportOf } from '../../../common/fault';
import { withoutKey } from '../../../common/withoutKey';
import { desktopBridge } from '../../core/net/desktopBridge';
import { addMountedChart } from '../MbtilesChartStore';
import { useActiveMbtilesCharts } from '../useActiveMbtilesCharts';
import type { ChartCatalogEntry } from './chartEntry';

interface ChartDownloads {
  /** Bytes received so far and in total, by the id of the chart. */
  running: Readonly<Record<string, { received: number; total: number | null }>>;
  /** Why the last download failed, by the id of the chart. */
  failures: Readonly<Record<string, FaultReport>>;
  download(chart: ChartCatalogEntry): Promise<void>;
  cancel(id: string): void;
}

/** Downloads chart packs through the host, and adds them to the library. Continues while the catalogue is closed. */
export const useChartDownloads = create<ChartDownloads>()((set, get) => ({
  running: {},
  failures: {},
  async download({ id, url }) {
    const host = desktopBridge()?.chartPacks;
    if (!host || get().running[id]) return;
    set((s) => ({
      running: { ...s.running, [id]: { received: 0, total: null } },
      failures: withoutKey(s.failures, id),
    }));
    const unsubscribe = host.onProgress(({ id: progressId, received, total }) => {
      if (progressId === id) set((s) => ({ running: { ...s.running, [id]: { received, total } } }));
    });
    const result = await host
      .download(id, url)
      .catch((error): ChartPackDownload => ({ fault: reportOf(error) }));
    unsubscribe();
    set((s) => ({ running: withoutKey(s.running, id) }));
    if (!result) return; // cancelled
    if ('fault' in result) {
      set((s) => ({ failures: { ...s.failures, [id]: result.fault } }));
      return;
    }
    const chart = await addMountedChart(result);
    const { refreshCharts, toggleChart, activeEntries } = useActiveMbtilesCharts.getState();
    await refreshCharts();
    if (!activeEntries.some((entry) => entry.id === chart.id)) toggleChart(chart.id);
  },
  cancel: (id) => void desktopBridge()?.chartPacks.cancel(id),
}));
