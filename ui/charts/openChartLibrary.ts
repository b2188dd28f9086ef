import type { MbtilesChartMeta, TileServerStatus } from '../../common/mbtiles';
import type { Text } from '../core/i18n/texts';
import { desktopBridge } from '../core/net/desktopBridge';
import { reportProblem, useProblems } from '../core/store/problems';
import { drawnCharts } from './activeCharts';
import { deleteLeftOvers } from './chartDatabase';
import { missingCharts } from './chartTexts';
import { useEncChartDisplay } from './enc/useEncChartDisplay';
import { whenUnread } from './MbtilesChartStore';
import { useActiveMbtilesCharts } from './useActiveMbtilesCharts';

/** A scan mounts hundreds of charts, and each is told. */
const SETTLE_MS = 100;

/** Lists the sailor's charts, and follows which of the linked ones can be read. Returns the clean-up. */
export function openChartLibrary(): () => void {
  const copied = followCopiedCharts();
  deleteLeftOvers().catch((error) => console.warn('[charts] Left-over tiles stay:', error));
  const unfollowMounted = followMountedCharts(copied.listed);
  return () => {
    copied.unfollow();
    unfollowMounted();
  };
}

const LOOK_AGAIN_MS = 10_000;

/** Tells which copied charts are gone or can't be read, and looks again until they can. */
function followCopiedCharts(): { listed: Promise<void>; unfollow: () => void } {
  let timer: ReturnType<typeof setTimeout> | undefined;
  let told = '';
  const look = async () => {
    await useActiveMbtilesCharts.getState().refreshCharts();
    const { activeEntries, allCharts } = useActiveMbtilesCharts.getState();
    const lost = allCharts.filter(({ isLost }) => isLost);
    const unread = drawnCharts(activeEntries, allCharts).flatMap(({ meta }) => (meta.isUnread ? meta : []));
    const state = JSON.stringify([lost, unread]);
    if (state !== told) {
      tellNames('charts-lost', missingCharts.mbtilesLost, lost);
      tellNames('charts-unread', missingCharts.mbtilesUnread, unread);
    }
    told = state; // what the sailor has put away doesn't come back at the next look
    timer = allCharts.some(({ isUnread }) => isUnread) ? setTimeout(look, LOOK_AGAIN_MS) : undefined;
  };
  whenUnread(() => {
    timer ??= setTimeout(look, SETTLE_MS);
  });
  return {
    listed: look(),
    unfollow() {
      whenUnread(() => {});
      clearTimeout(timer);
    },
  };
}

/** Without any the problem is put away. */
function tellNames(id: string, text: Text, charts: readonly { name: string }[]) {
  const names = charts.map(({ name }) => name).join(', ');
  if (names) reportProblem({ id, text, values: { names } });
  else useProblems.getState().putAway(id);
}

function followMountedCharts(listed: Promise<void>): () => void {
  const host = desktopBridge()?.tileServer;
  if (!host) {
    useActiveMbtilesCharts.setState({ mountedIds: new Set() });
    return () => {};
  }
  let timer: ReturnType<typeof setTimeout> | undefined;
  const look = async () => {
    const { state } = await host.getStatus();
    if (state === 'starting') return; // and tells when it runs
    const charts = await host.getMountedCharts();
    const mountedIds = new Set(charts.map(({ id }) => id));
    useActiveMbtilesCharts.setState({ mountedIds, mountedCharts: charts });
    await listed;
    tellMissing(state, charts);
  };
  const lookSoon = () => {
    clearTimeout(timer);
    timer = setTimeout(() => look().catch(() => {}), SETTLE_MS); // the host has gone, and the window goes too
  };
  const unsubscribe = host.onStatusChanged(lookSoon);
  lookSoon();
  return () => {
    unsubscribe();
    clearTimeout(timer);
  };
}

/** A chart that is missing from the map must not look like open sea. */
function tellMissing(state: TileServerStatus['state'], mounted: readonly MbtilesChartMeta[]) {
  const { activeEntries, allCharts } = useActiveMbtilesCharts.getState();
  const fromLibrary = drawnCharts(activeEntries, allCharts).filter(({ meta }) => meta.source === 'mounted');
  const converted = useEncChartDisplay.getState().encCharts.filter(({ visible }) => visible);
  const linked = [
    ...fromLibrary.map(({ id, meta }) => ({ id, name: meta.name })),
    ...converted.map(({ id }) => ({ id, name: id })),
  ];
  const found = new Map(mounted.map((chart) => [chart.id, chart]));
  const tell = (problem: string, text: Text, applies: (chart?: MbtilesChartMeta) => boolean) => {
    const missing = linked.filter(({ id }) => applies(found.get(id)));
    tellNames(problem, text, missing);
  };
  tell(
    'charts-away',
    state === 'running' ? missingCharts.mbtilesAway : missingCharts.mbtilesServerOff,
    (chart) => !chart,
  );
  tell('charts-damaged', missingCharts.mbtilesDamaged, (chart) => chart?.damaged === true);
}
