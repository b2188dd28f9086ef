import { create } from 'zustand';
import { messageOf } from '../../common/messageOf';
import { contentLanguage } from '../core/i18n/language';
import { textsIn } from '../core/i18n/texts';
import { offerUndo } from '../core/kit/undo';
import { desktopBridge } from '../core/net/desktopBridge';
import type { MbtilesImportProgress } from './copyChart';
import {
  addMountedChart,
  deleteAllCharts,
  deleteChart,
  importMBTiles,
  listMountedCharts,
  restoreChart,
} from './MbtilesChartStore';
import { config } from './texts';
import { useActiveMbtilesCharts } from './useActiveMbtilesCharts';

interface ImportedFile {
  /** Counts from 1. */
  current: number;
  total: number;
  name: string;
  progress: MbtilesImportProgress | null;
}

type FolderScan =
  | { phase: 'idle' | 'scanning' }
  | {
      phase: 'done';
      added: number;
      skipped: number;
      root: string;
      refused: readonly { filePath: string; reason: string }[];
    };

interface ChartLibraryStore {
  importing: ImportedFile | null;
  scan: FolderScan;
  /** What went wrong since the last import or scan began. */
  failures: readonly string[];
  /** One after the other; the last that succeeds goes onto the map. */
  importFiles(files: readonly File[]): Promise<void>;
  /** Links the charts of a folder that the sailor chooses. */
  scanFolder(): Promise<void>;
  closeScan(): void;
  deleteChart(id: string): Promise<void>;
  deleteAllCharts(): Promise<void>;
}

/** What is done to the library. It goes on while its panel is closed. */
export const useChartLibrary = create<ChartLibraryStore>()((set) => {
  const fail = (error: unknown) => set((s) => ({ failures: [...s.failures, messageOf(error)] }));
  const library = useActiveMbtilesCharts.getState;

  return {
    importing: null,
    scan: { phase: 'idle' },
    failures: [],
    async importFiles(files) {
      set({ failures: [] });
      let last: string | null = null;
      for (const [i, file] of files.entries()) {
        const importing = { current: i + 1, total: files.length, name: file.name };
        set({ importing: { ...importing, progress: null } });
        try {
          const { id } = await importMBTiles(file, (progress) =>
            set({ importing: { ...importing, progress } }),
          );
          last = id;
          await library().refreshCharts();
        } catch (error) {
          fail(error);
        }
      }
      if (last) library().toggleChart(last);
      set({ importing: null });
    },
    async scanFolder() {
      const host = desktopBridge()?.tileServer;
      if (!host) return;
      set({ scan: { phase: 'scanning' }, failures: [] });
      const known = new Set(library().allCharts.map(({ id }) => id));
      try {
        const { charts, canceled, root = '', refused = [] } = await host.scanFolder();
        const found = charts.filter(({ chart }) => !known.has(chart.id));
        for (const chart of found) await addMountedChart(chart);
        const skipped = charts.length - found.length;
        set({
          scan: canceled ? { phase: 'idle' } : { phase: 'done', added: found.length, skipped, root, refused },
        });
      } catch (error) {
        set({ scan: { phase: 'idle' } });
        fail(error);
      }
      await library().refreshCharts();
    },
    closeScan: () => set({ scan: { phase: 'idle' } }),
    async deleteChart(id) {
      const chart = library().allCharts.find((known) => known.id === id);
      const wasActive = library().activeEntries.some((active) => active.id === id);
      library().removeChart(id);
      useActiveMbtilesCharts.setState((s) => ({ allCharts: s.allCharts.filter((known) => known.id !== id) }));
      try {
        await deleteChart(id);
        if (chart) {
          offerUndo(textsIn(contentLanguage())(config.mbtilesDeleted, { name: chart.name }), async () => {
            await restoreChart(chart)
              .then(() => wasActive && library().toggleChart(id))
              .catch(fail);
            await library().refreshCharts();
          });
        }
      } catch (error) {
        fail(error);
      }
      await library().refreshCharts();
    },
    async deleteAllCharts() {
      for (const { id } of library().allCharts) library().removeChart(id);
      useActiveMbtilesCharts.setState({ allCharts: [] });
      await deleteAllCharts().catch(fail);
      await library().refreshCharts();
    },
  };
});

/** Asks the host for the linked charts that it misses: a disk may have been connected since. */
export async function remountLinkedCharts(): Promise<void> {
  const host = desktopBridge()?.tileServer;
  const charts = host ? await listMountedCharts() : [];
  if (charts.length > 0) await host?.remountCharts(charts.map(({ filePath }) => filePath));
}
