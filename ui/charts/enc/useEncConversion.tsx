import { create } from 'zustand';
import type { ConvertedEncChart, EncProgress } from '../../../common/encCharts';
import { messageOf } from '../../../common/messageOf';
import { contentLanguage } from '../../core/i18n/language';
import { textsIn } from '../../core/i18n/texts';
import { confirmed } from '../../core/kit/questions';
import { offerUndo } from '../../core/kit/undo';
import { desktopBridge } from '../../core/net/desktopBridge';
import { setOverlay } from '../../core/session/overlays';
import { showWay } from '../../core/session/useFlyTo';
import { reportProblem } from '../../core/store/problems';
import { encTab } from './texts';
import { useEncChartDisplay } from './useEncChartDisplay';

interface EncConversionStore {
  /** What runs now, by the id of its pack. */
  activeDownloads: Readonly<Record<string, EncProgress>>;
  /** Why the last try failed, by the id of its pack. */
  failures: Readonly<Record<string, string>>;
  convertedCharts: readonly ConvertedEncChart[];
  startDownload(catalogId: string, url: string, name: string): Promise<void>;
  /** Converts cells and archives that the sailor chooses. */
  convertFiles(): Promise<void>;
  /** Goes on with a conversion that was halted because cells would grow older. */
  replaceByOlder(catalogId: string): Promise<void>;
  cancelDownload(catalogId: string): void;
  forgetFailure(catalogId: string): void;
  /** `name` is what the sailor reads. */
  deleteChart(chartId: string, name: string): Promise<void>;
}

function without<T>(table: Readonly<Record<string, T>>, id: string) {
  const { [id]: _, ...others } = table;
  return others;
}

/** Turns chart cells into charts, by way of the host. It goes on while its panel is closed. */
export const useEncConversion = create<EncConversionStore>()((set, get) => {
  async function run(catalogId: string, convert: () => Promise<unknown> | undefined) {
    if (get().activeDownloads[catalogId]) return;
    const starting: EncProgress = { catalogId, state: 'downloading', message: 'Starting...' };
    set((s) => ({
      activeDownloads: { ...s.activeDownloads, [catalogId]: starting },
      failures: without(s.failures, catalogId),
    }));
    // How it ends comes as news, also to a window that was reloaded meanwhile.
    await convert()?.catch((error) => take({ catalogId, state: 'error', message: messageOf(error) }));
  }

  return {
    activeDownloads: {},
    failures: {},
    convertedCharts: [],
    startDownload: (catalogId, url, name) =>
      run(catalogId, () => desktopBridge()?.enc.downloadAndConvert(catalogId, url, name)),
    async convertFiles() {
      const chosen = await desktopBridge()?.enc.chooseFiles();
      if (chosen)
        await run(chosen.chartId, () => desktopBridge()?.enc.convertFiles(chosen.chartId, chosen.files));
    },
    replaceByOlder: (catalogId) => run(catalogId, () => desktopBridge()?.enc.replaceByOlder(catalogId)),
    cancelDownload(catalogId) {
      void desktopBridge()?.enc.cancel(catalogId);
      set((s) => ({ activeDownloads: without(s.activeDownloads, catalogId) }));
    },
    forgetFailure: (catalogId) => set((s) => ({ failures: without(s.failures, catalogId) })),
    async deleteChart(chartId, name) {
      const entry = useEncChartDisplay.getState().encCharts.find(({ id }) => id === chartId);
      try {
        await desktopBridge()?.enc.deleteChart(chartId);
      } catch (error) {
        console.error('[charts]', error);
        return reportProblem({ id: `enc:${chartId}`, text: encTab.notDeleted, values: { name } });
      }
      useEncChartDisplay.getState().removeChart(chartId);
      offerUndo({ text: encTab.deleted, values: { name } }, async () => {
        await desktopBridge()?.enc.restoreChart(chartId);
        if (entry) useEncChartDisplay.getState().addChart(entry);
      });
    },
  };
});

type Running = EncProgress & { state: 'downloading' | 'extracting' | 'converting' };

export const isRunning = (progress: EncProgress): progress is Running => progress.state.endsWith('ing');

/** Stores the progress of a conversion. */
function take(progress: EncProgress): void {
  const { catalogId, state, message, chartId, olderCells = [] } = progress;
  if (isRunning(progress)) {
    useEncConversion.setState((s) => ({ activeDownloads: { ...s.activeDownloads, [catalogId]: progress } }));
    return;
  }
  useEncConversion.setState((s) => ({
    activeDownloads: without(s.activeDownloads, catalogId),
    ...(state === 'error' && { failures: { ...s.failures, [catalogId]: message } }),
  }));
  void desktopBridge()?.enc.forgetEnded(catalogId);
  if (state === 'older') void askForOlder(catalogId, olderCells);
  if (!chartId) return;
  if (olderCells.length > 0) {
    const values = { count: olderCells.length, name: chartId };
    offerUndo({ text: encTab.grownOlder, values }, () => desktopBridge()?.enc.takeBackNewer(chartId));
  }
  useEncChartDisplay.getState().showChart(chartId);
  setOverlay('showENC', true);
  void bringIntoView(chartId);
}

/** Once for all cells of a conversion that would grow older. */
async function askForOlder(catalogId: string, cells: readonly string[]): Promise<void> {
  const t = textsIn(contentLanguage());
  const isWanted = await confirmed({
    title: t(encTab.olderTitle, { count: cells.length }),
    body: t(encTab.olderBody, { name: catalogId, cells: cells.join(', ') }),
    action: t(encTab.takeOlder),
    refusal: t(encTab.keepNewer),
    destroys: true,
  });
  if (isWanted) await useEncConversion.getState().replaceByOlder(catalogId);
}

export async function bringIntoView(chartId: string): Promise<void> {
  const isIt = ({ id }: { id: string }) => id === chartId;
  const view =
    useEncConversion.getState().convertedCharts.find(isIt)?.view ??
    (await desktopBridge()?.tileServer.getMountedCharts())?.find(isIt)?.bounds;
  if (!view) return;
  const [west, south, east, north] = view;
  showWay([
    { lat: south, lng: west },
    { lat: north, lng: east },
  ]);
}

/** Subscribes to the host's conversions. Returns the unsubscribe function. */
export function followEncConversions(): () => void {
  const host = desktopBridge()?.enc;
  if (!host) return () => {};
  const list = (convertedCharts: ConvertedEncChart[]) => useEncConversion.setState({ convertedCharts });
  const ends = [
    host.onChartsChanged(list),
    host.onProgress((progress) => {
      // One that was cancelled may still have something to say.
      if (useEncConversion.getState().activeDownloads[progress.catalogId]) take(progress);
    }),
  ];
  host
    .getConvertedCharts()
    .then(list, (error) => console.warn('[charts] Converted charts are unknown:', error));
  host.getProgress().then(
    (running) => running.forEach(take),
    (error) => console.warn('[charts] Running conversions are unknown:', error),
  );
  return () => {
    for (const end of ends) end();
  };
}
