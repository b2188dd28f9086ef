import { create } from 'zustand';
import type { Words } from '../../common/fault';
import { errorMessage } from '../core/i18n/textError';
import type { Message } from '../core/i18n/texts';
import { offerUndo } from '../core/kit/undo';
import { desktopBridge } from '../core/net/desktopBridge';
import { showPlace } from '../core/session/useFlyTo';
import type { MbtilesChartRecord } from './chartDatabase';
import { viewOf } from './chartList';
import { config } from './chartTexts';
import type { MbtilesImportProgress } from './copyChart';
import {
  addMountedChart,
  deleteChart,
  importMBTiles,
  listMountedCharts,
  restoreChart,
} from './MbtilesChartStore';
import { useActiveMbtilesCharts } from './useActiveMbtilesCharts';

/** The file that is being imported. */
interface ImportedFile {
  /** Its number among the chosen files, from 1. */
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
      /** Number of charts that were in the library already. */
      skipped: number;
      /** The folder that was searched. */
      root: string;
      refused: readonly { filePath: string; reason: Words }[];
    };

interface ChartLibraryStore {
  importing: ImportedFile | null;
  scan: FolderScan;
  /** What went wrong since the last import or scan began. */
  failures: readonly Message[];
  /** Imports files one after the other, and puts the last one that succeeds on the map. */
  importFiles(files: readonly File[]): Promise<void>;
  /** Links the charts of a folder that the sailor chooses: they are read from there, not copied. */
  scanFolder(): Promise<void>;
  closeScan(): void;
  deleteChart(id: string): Promise<void>;
  deleteAllCharts(): Promise<void>;
}

/** Imports, folder scans and deletions. They continue while the library's panel is closed. */
export const useChartLibrary = create<ChartLibraryStore>()((set) => {
  const fail = (error: unknown) => set((s) => ({ failures: [...s.failures, errorMessage(error)] }));
  const library = useActiveMbtilesCharts.getState;

  /** Deletes charts, and offers to undo that. */
  async function deleteCharts(charts: readonly MbtilesChartRecord[]) {
    const ids = new Set(charts.map(({ id }) => id));
    const oldEntries = [...library().activeEntries.entries()].filter(([, { id }]) => ids.has(id));
    for (const id of ids) library().removeChart(id);
    useActiveMbtilesCharts.setState((s) => ({ allCharts: s.allCharts.filter(({ id }) => !ids.has(id)) }));
    const deleted: MbtilesChartRecord[] = [];
    for (const chart of charts) {
      await deleteChart(chart.id).then(() => deleted.push(chart), fail);
    }
    const [first] = deleted;
    if (first) {
      const values = { name: first.name, count: deleted.length };
      offerUndo({ text: config.mbtilesDeleted, values }, async () => {
        const restoredIds = new Set<string>();
        for (const chart of deleted) await restoreChart(chart).then(() => restoredIds.add(chart.id), fail);
        library().putBackCharts(oldEntries.filter(([, { id }]) => restoredIds.has(id)));
        await library().refreshCharts();
        return restoredIds.size > 0;
      });
    }
    await library().refreshCharts();
  }

  return {
    importing: null,
    scan: { phase: 'idle' },
    failures: [],
    async importFiles(files) {
      set({ failures: [] });
      let lastImportedId: string | null = null;
      for (const [i, file] of files.entries()) {
        const importing = { current: i + 1, total: files.length, name: file.name };
        set({ importing: { ...importing, progress: null } });
        try {
          const { id } = await importMBTiles(file, (progress) =>
            set({ importing: { ...importing, progress } }),
          );
          lastImportedId = id;
          await library().refreshCharts();
        } catch (error) {
          fail(error);
        }
      }
      if (lastImportedId) {
        library().toggleChart(lastImportedId);
        const chart = library().allCharts.find(({ id }) => id === lastImportedId);
        const view = chart && viewOf(chart);
        if (view) showPlace(view.lat, view.lng, view.zoom);
      }
      set({ importing: null });
    },
    async scanFolder() {
      const host = desktopBridge()?.tileServer;
      if (!host) return;
      set({ scan: { phase: 'scanning' }, failures: [] });
      const presentIds = new Set(library().allCharts.map(({ id }) => id));
      try {
        const { charts, canceled, root = '', refused = [] } = await host.scanFolder();
        const newCharts = charts.filter(({ chart }) => !presentIds.has(chart.id));
        for (const chart of newCharts) await addMountedChart(chart);
        const added = newCharts.length;
        const skipped = charts.length - added;
        set({ scan: canceled ? { phase: 'idle' } : { phase: 'done', added, skipped, root, refused } });
      } catch (error) {
        set({ scan: { phase: 'idle' } });
        fail(error);
      }
      await library().refreshCharts();
    },
    closeScan: () => set({ scan: { phase: 'idle' } }),
    deleteChart: (id) => deleteCharts(library().allCharts.filter((chart) => chart.id === id)),
    deleteAllCharts: () => deleteCharts(library().allCharts),
  };
});

/** Has the host mount linked charts that it couldn't read before: their disk may have been connected since. */
export async function remountLinkedCharts(): Promise<void> {
  const host = desktopBridge()?.tileServer;
  const charts = host ? await listMountedCharts() : [];
  if (charts.length > 0) await host?.remountCharts(charts.map(({ filePath }) => filePath));
}
