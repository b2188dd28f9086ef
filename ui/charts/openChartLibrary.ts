import type { MbtilesChartMeta, TileServerStatus } from '../../common/mbtiles';
import type { Text } from '../core/i18n/texts';
import { desktopBridge } from '../core/net/desktopBridge';
import { reportProblem, useProblems } from '../core/store/problems';
import { drawnCharts } from './activeCharts';
import { deleteLeftOvers } from './chartDatabase';
import { missingCharts } from './chartTexts';
import { useEncChartDisplay } from './enc/useEncChartDisplay';
import { setUnreadableTileListener } from './MbtilesChartStore';
import { useActiveMbtilesCharts } from './useActiveMbtilesCharts';

/** Debounce: a folder scan mounts hundreds of charts, and each sends an event. */
const DEBOUNCE_MS = 100;

/** Lists the library's charts at the start, and watches whether they can be read. Returns the clean-up function. */
export function openChartLibrary(): () => void {
  const copied = watchCopiedCharts();
  deleteLeftOvers().catch((error) => console.warn('[charts] Left-over tiles were not deleted:', error));
  const unwatchMounted = watchMountedCharts(copied.listed);
  return () => {
    copied.unwatch();
    unwatchMounted();
  };
}

const RETRY_MS = 10_000;

/** Reports copied charts that are lost or unreadable. Checks again until all are readable. */
function watchCopiedCharts(): { listed: Promise<void>; unwatch: () => void } {
  let timer: ReturnType<typeof setTimeout> | undefined;
  let reportedState = '';
  const check = async () => {
    await useActiveMbtilesCharts.getState().refreshCharts();
    const { activeEntries, allCharts } = useActiveMbtilesCharts.getState();
    const lost = allCharts.filter(({ isLost }) => isLost);
    const unread = drawnCharts(activeEntries, allCharts).flatMap(({ meta }) =>
      meta.isUnreadable ? meta : [],
    );
    const state = JSON.stringify([lost, unread]);
    // Only changes are reported, so that a problem that the sailor has dismissed doesn't come back.
    if (state !== reportedState) {
      reportCharts('charts-lost', missingCharts.mbtilesLost, lost);
      reportCharts('charts-unread', missingCharts.mbtilesUnread, unread);
    }
    reportedState = state;
    timer = allCharts.some(({ isUnreadable }) => isUnreadable) ? setTimeout(check, RETRY_MS) : undefined;
  };
  setUnreadableTileListener(() => {
    timer ??= setTimeout(check, DEBOUNCE_MS);
  });
  return {
    listed: check(),
    unwatch() {
      setUnreadableTileListener(() => {});
      clearTimeout(timer);
    },
  };
}

/** Reports a problem that names these charts. Without any charts, the problem is dismissed. */
function reportCharts(id: string, text: Text, charts: readonly { name: string }[]) {
  const names = charts.map(({ name }) => name).join(', ');
  if (names) reportProblem({ id, text, values: { names } });
  else useProblems.getState().putAway(id);
}

/**
 * Keeps the store's list of mounted charts up to date: those that the host can read from files on the disk. Reports the missing
 * ones. Returns the clean-up function.
 */
function watchMountedCharts(listed: Promise<void>): () => void {
  const host = desktopBridge()?.tileServer;
  if (!host) {
    useActiveMbtilesCharts.setState({ mountedIds: new Set() });
    return () => {};
  }
  let timer: ReturnType<typeof setTimeout> | undefined;
  const check = async () => {
    const { state } = await host.getStatus();
    if (state === 'starting') return; // the server sends an event as soon as it runs
    const charts = await host.getMountedCharts();
    const mountedIds = new Set(charts.map(({ id }) => id));
    useActiveMbtilesCharts.setState({ mountedIds, mountedCharts: charts });
    await listed;
    reportMissing(state, charts);
  };
  const checkDebounced = () => {
    clearTimeout(timer);
    timer = setTimeout(() => check().catch(() => {}), DEBOUNCE_MS); // fails only if the program is closing
  };
  const unsubscribe = host.onStatusChanged(checkDebounced);
  checkDebounced();
  return () => {
    unsubscribe();
    clearTimeout(timer);
  };
}

/**
 * Reports linked and converted charts that should be on the map, but are damaged or can't be read. Without a report, their area
 * would look like open sea.
 */
function reportMissing(state: TileServerStatus['state'], mounted: readonly MbtilesChartMeta[]) {
  const { activeEntries, allCharts } = useActiveMbtilesCharts.getState();
  const fromLibrary = drawnCharts(activeEntries, allCharts).filter(({ meta }) => meta.source === 'mounted');
  const converted = useEncChartDisplay.getState().encCharts.filter(({ visible }) => visible);
  const expectedCharts = [
    ...fromLibrary.map(({ id, meta }) => ({ id, name: meta.name })),
    ...converted.map(({ id }) => ({ id, name: id })),
  ];
  const mountedById = new Map(mounted.map((chart) => [chart.id, chart]));
  reportCharts(
    'charts-away',
    state === 'running' ? missingCharts.mbtilesNotMounted : missingCharts.mbtilesServerOff,
    expectedCharts.filter(({ id }) => !mountedById.has(id)),
  );
  reportCharts(
    'charts-damaged',
    missingCharts.mbtilesDamaged,
    expectedCharts.filter(({ id }) => mountedById.get(id)?.damaged),
  );
}
