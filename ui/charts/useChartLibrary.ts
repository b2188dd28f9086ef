import { create } from 'zustand';
import { toldBy } from '../core/i18n/textError';
import type { Told } from '../core/i18n/texts';
import { offerUndo } from '../core/kit/undo';
import { desktopBridge } from '../core/net/desktopBridge';
import { showPlace } from '../core/session/useFlyTo';
import type { MbtilesChartRecord } from './chartDatabase';
import { placeOf } from './chartList';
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
  failures: readonly Told[];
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
  const fail = (error: unknown) => set((s) => ({ failures: [...s.failures, toldBy(error)] }));
  const library = useActiveMbtilesCharts.getState;

  /** Their tiles stay until the next start, so that the sailor can have them back. */
  async function deleteCharts(charts: readonly MbtilesChartRecord[]) {
    const isGone = ({ id }: { id: string }) => charts.some((chart) => chart.id === id);
    const placed = [...library().activeEntries.entries()].filter(([, entry]) => isGone(entry));
    for (const { id } of charts) library().removeChart(id);
    useActiveMbtilesCharts.setState((s) => ({ allCharts: s.allCharts.filter((chart) => !isGone(chart)) }));
    const deleted: MbtilesChartRecord[] = [];
    for (const chart of charts) {
      await deleteChart(chart.id).then(() => deleted.push(chart), fail);
    }
    const [first] = deleted;
    if (first) {
      const values = { name: first.name, count: deleted.length };
      offerUndo({ text: config.mbtilesDeleted, values }, async () => {
        const back = new Set<string>();
        for (const chart of deleted) await restoreChart(chart).then(() => back.add(chart.id), fail);
        library().putBackCharts(placed.filter(([, { id }]) => back.has(id)));
        await library().refreshCharts();
        return back.size > 0;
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
      if (last) {
        library().toggleChart(last);
        const chart = library().allCharts.find(({ id }) => id === last);
        const place = chart && placeOf(chart);
        if (place) showPlace(place.lat, place.lng, place.zoom);
      }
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
    deleteChart: (id) => deleteCharts(library().allCharts.filter((chart) => chart.id === id)),
    deleteAllCharts: () => deleteCharts(library().allCharts),
  };
});

/** Asks the host for the linked charts that it misses: a disk may have been connected since. */
export async function remountLinkedCharts(): Promise<void> {
  const host = desktopBridge()?.tileServer;
  const charts = host ? await listMountedCharts() : [];
  if (charts.length > 0) await host?.remountCharts(charts.map(({ filePath }) => filePath));
}
