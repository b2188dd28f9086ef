import { create } from 'zustand';
import type { ChartPackDownload } from '../../../common/chartPacks';
import { messageOf } from '../../../common/messageOf';
import { desktopBridge } from '../../core/net/desktopBridge';
import { addMountedChart } from '../MbtilesChartStore';
import { useActiveMbtilesCharts } from '../useActiveMbtilesCharts';
import type { ChartCatalogEntry } from './chartEntry';

interface ChartDownloads {
  /** What has come of each that is on its way, by the chart's id. */
  running: Readonly<Record<string, { received: number; total: number | null }>>;
  /** Why the last try failed, by the chart's id. */
  failures: Readonly<Record<string, string>>;
  download(chart: ChartCatalogEntry): Promise<void>;
  cancel(id: string): void;
}

const without = <T>(table: Readonly<Record<string, T>>, id: string) => {
  const { [id]: _, ...others } = table;
  return others;
};

/** The host fetches packs of the catalogue to disk. It goes on while its panel is closed. */
export const useChartDownloads = create<ChartDownloads>()((set, get) => ({
  running: {},
  failures: {},
  async download({ id, url }) {
    const host = desktopBridge()?.chartPacks;
    if (!host || get().running[id]) return;
    set((s) => ({
      running: { ...s.running, [id]: { received: 0, total: null } },
      failures: without(s.failures, id),
    }));
    const stop = host.onProgress(({ id: told, received, total }) => {
      if (told === id) set((s) => ({ running: { ...s.running, [id]: { received, total } } }));
    });
    const answer = await host
      .download(id, url)
      .catch((error): ChartPackDownload => ({ error: messageOf(error) }));
    stop();
    set((s) => ({ running: without(s.running, id) }));
    if (!answer) return; // cancelled
    if ('error' in answer) {
      set((s) => ({ failures: { ...s.failures, [id]: answer.error } }));
      return;
    }
    const chart = await addMountedChart(answer);
    const { refreshCharts, toggleChart, activeEntries } = useActiveMbtilesCharts.getState();
    await refreshCharts();
    if (!activeEntries.some((entry) => entry.id === chart.id)) toggleChart(chart.id);
  },
  cancel: (id) => void desktopBridge()?.chartPacks.cancel(id),
}));
