/*
 * Runs conversions on the desktop host and keeps their progress, their failures and the list of
 * converted charts in one store. Downloads and chosen files both pass through `run`, which marks
 * an id as busy, waits for the host's answer, and then stores a failure or puts the chart on the
 * map. Progress events arrive separately through `followEncConversions` and update the entry that
 * `run` has made.
 */
import { create } from 'zustand';
import type { ConvertedEncChart, EncConversion, EncProgress } from '../../../common/encCharts';
import { messageOf } from '../../../common/messageOf';
import { contentLanguage } from '../../core/i18n/language';
import { textsIn } from '../../core/i18n/texts';
import { offerUndo } from '../../core/kit/undo';
import { desktopBridge } from '../../core/net/desktopBridge';
import { setOverlay } from '../../core/session/overlays';
import { showWay } from '../../core/session/useFlyTo';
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
  cancelDownload(catalogId: string): void;
  forgetFailure(catalogId: string): void;
  /** `name` is what the sailor reads. */
  deleteChart(chartId: string, name: string): Promise<void>;
}

/**
 * Copies the table without one key and leaves the original as it was, because the store's state is
 * replaced and not changed in place: `{ a: 1, b: 2 }` without `a` gives `{ b: 2 }`.
 */
const without = <T>(table: Readonly<Record<string, T>>, id: string) => {
  const { [id]: _, ...others } = table;
  return others;
};

/** Turns chart cells into charts, by way of the host. It goes on while its panel is closed. */
export const useEncConversion = create<EncConversionStore>()((set, get) => {
  async function run(catalogId: string, convert: () => Promise<EncConversion> | undefined) {
    // A second start of the same id does nothing while the first one runs. Different ids can run
    // side by side.
    if (get().activeDownloads[catalogId]) return;
    const starting: EncProgress = { catalogId, state: 'downloading', message: 'Starting...' };
    // Must come before the host is called: progress events are dropped for an id that has no entry
    // here.
    set((s) => ({
      activeDownloads: { ...s.activeDownloads, [catalogId]: starting },
      failures: without(s.failures, catalogId),
    }));
    // A rejected call becomes an ordinary error result, so the busy entry below is removed in that
    // case too. Without the desktop bridge the result is undefined.
    const result = await convert()?.catch((error): EncConversion => ({ error: messageOf(error) }));
    set((s) => ({ activeDownloads: without(s.activeDownloads, catalogId) }));
    if (!result || 'error' in result) {
      const error = result?.error ?? '';
      // A cancelled conversion leaves no failure behind.
      if (error !== 'Cancelled') set((s) => ({ failures: { ...s.failures, [catalogId]: error } }));
      return;
    }
    // Adds nothing if the id is already listed; that entry keeps its place and visibility.
    useEncChartDisplay.getState().addChart({ id: result.chartId, visible: true });
    setOverlay('showENC', true);
    await bringIntoView(result.chartId);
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
    cancelDownload(catalogId) {
      void desktopBridge()?.enc.cancel(catalogId);
      set((s) => ({ activeDownloads: without(s.activeDownloads, catalogId) }));
    },
    forgetFailure: (catalogId) => set((s) => ({ failures: without(s.failures, catalogId) })),
    async deleteChart(chartId, name) {
      // Read before the removal, so that undo can bring back the entry with its visibility. It
      // returns at the end of the list, on top of the others.
      const entry = useEncChartDisplay.getState().encCharts.find(({ id }) => id === chartId);
      await desktopBridge()?.enc.deleteChart(chartId);
      useEncChartDisplay.getState().removeChart(chartId);
      offerUndo(textsIn(contentLanguage())(encTab.deleted, { name }), async () => {
        await desktopBridge()?.enc.restoreChart(chartId);
        if (entry) useEncChartDisplay.getState().addChart(entry);
      });
    },
  };
});

export async function bringIntoView(chartId: string): Promise<void> {
  const charts = await desktopBridge()?.tileServer.getMountedCharts();
  const bounds = charts?.find(({ id }) => id === chartId)?.bounds;
  if (!bounds) return;
  // Bounds are in the order west, south, east, north; two opposite corners are enough to frame the
  // chart.
  const [west, south, east, north] = bounds;
  showWay([
    { lat: south, lng: west },
    { lat: north, lng: east },
  ]);
}

/** Follows what the host converts, until the returned function is called. */
export function followEncConversions(): () => void {
  const host = desktopBridge()?.enc;
  if (!host) return () => {};
  const take = (convertedCharts: ConvertedEncChart[]) => useEncConversion.setState({ convertedCharts });
  const ends = [
    host.onChartsChanged(take),
    host.onProgress((progress) => {
      const { catalogId, state } = progress;
      if (state === 'done' || state === 'error') return; // the answer to the request tells that
      useEncConversion.setState((s) =>
        s.activeDownloads[catalogId]
          ? { activeDownloads: { ...s.activeDownloads, [catalogId]: progress } }
          : s,
      );
    }),
  ];
  // Asked for after subscribing, so that a change in between isn't missed.
  host
    .getConvertedCharts()
    .then(take, (error) => console.warn('[charts] Converted charts are unknown:', error));
  return () => {
    for (const end of ends) end();
  };
}
