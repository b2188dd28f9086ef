import { create } from 'zustand';
import type { ConvertedEncChart, EncProgress } from '../../../common/encCharts';
import { type FaultReport, wordsOf } from '../../../common/fault';
import { withoutKey } from '../../../common/withoutKey';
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
  /** Progress of the running conversions, by the chart's id. */
  activeDownloads: Readonly<Record<string, EncProgress>>;
  /** Why the last conversion failed, by the chart's id. */
  failures: Readonly<Record<string, FaultReport>>;
  convertedCharts: readonly ConvertedEncChart[];
  startDownload(catalogId: string, url: string, name: string): Promise<void>;
  /** Converts cells and archives that the sailor chooses. */
  convertFiles(): Promise<void>;
  /** Continues a conversion that the host has stopped because it would replace cells by older editions. */
  replaceByOlder(catalogId: string): Promise<void>;
  cancelDownload(catalogId: string): void;
  forgetFailure(catalogId: string): void;
  /** Deletes a chart, and offers to undo that. `name` is for the message. */
  deleteChart(chartId: string, name: string): Promise<void>;
}

/** Converts ENC cells, the files of official electronic charts, through the host. Continues while its panel is closed. */
export const useEncConversion = create<EncConversionStore>()((set, get) => {
  async function run(catalogId: string, convert: () => Promise<unknown> | undefined) {
    if (get().activeDownloads[catalogId]) return;
    const starting: EncProgress = {
      catalogId,
      state: 'downloading',
      message: ['Starting...', 'Démarrage...'],
    };
    set((s) => ({
      activeDownloads: { ...s.activeDownloads, [catalogId]: starting },
      failures: withoutKey(s.failures, catalogId),
    }));
    // The result arrives as a progress event, which also reaches a window that was reloaded meanwhile.
    await convert()?.catch((error) => storeProgress({ catalogId, state: 'error', message: wordsOf(error) }));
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
      set((s) => ({ activeDownloads: withoutKey(s.activeDownloads, catalogId) }));
    },
    forgetFailure: (catalogId) => set((s) => ({ failures: withoutKey(s.failures, catalogId) })),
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

/** Stores the progress of a conversion. At its end, shows the new chart on the map, or asks about older cells. */
function storeProgress(progress: EncProgress): void {
  const { catalogId, state, message, fault = { words: message }, chartId, olderCells = [] } = progress;
  if (isRunning(progress)) {
    useEncConversion.setState((s) => ({ activeDownloads: { ...s.activeDownloads, [catalogId]: progress } }));
    return;
  }
  useEncConversion.setState((s) => ({
    activeDownloads: withoutKey(s.activeDownloads, catalogId),
    ...(state === 'error' && { failures: { ...s.failures, [catalogId]: fault } }),
  }));
  void desktopBridge()?.enc.forgetEnded(catalogId);
  if (state === 'older') void askForOlder(catalogId, olderCells);
  if (!chartId) return;
  if (olderCells.length > 0) {
    const values = { count: olderCells.length, name: chartId };
    offerUndo({ text: encTab.olderCellsTaken, values }, () => desktopBridge()?.enc.takeBackNewer(chartId));
  }
  useEncChartDisplay.getState().showChart(chartId);
  setOverlay('showENC', true);
  void bringIntoView(chartId);
}

/** Asks whether a conversion may replace cells by older editions. One question covers all of its cells. */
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

/** Moves the map to a converted chart. */
export async function bringIntoView(chartId: string): Promise<void> {
  const hasId = ({ id }: { id: string }) => id === chartId;
  const view =
    useEncConversion.getState().convertedCharts.find(hasId)?.view ??
    (await desktopBridge()?.tileServer.getMountedCharts())?.find(hasId)?.bounds;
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
  const storeCharts = (convertedCharts: ConvertedEncChart[]) =>
    useEncConversion.setState({ convertedCharts });
  const unsubscribers = [
    host.onChartsChanged(storeCharts),
    host.onProgress((progress) => {
      // A cancelled conversion can still send progress, which is ignored.
      if (useEncConversion.getState().activeDownloads[progress.catalogId]) storeProgress(progress);
    }),
  ];
  host
    .getConvertedCharts()
    .then(storeCharts, (error) => console.warn('[charts] Converted charts are unknown:', error));
  host.getProgress().then(
    (running) => running.forEach(storeProgress),
    (error) => console.warn('[charts] Running conversions are unknown:', error),
  );
  return () => {
    for (const unsubscribe of unsubscribers) unsubscribe();
  };
}
