import type { Text } from '../core/i18n/texts';
import { desktopBridge } from '../core/net/desktopBridge';
import { reportProblem, useProblems } from '../core/store/problems';
import { activeCharts } from './activeCharts';
import { deleteLeftOvers, type MbtilesChartRecord } from './chartDatabase';
import { config } from './texts';
import { useActiveMbtilesCharts } from './useActiveMbtilesCharts';

/** A scan mounts hundreds of charts, and each is told. */
const SETTLE_MS = 100;

/** Lists the sailor's charts, and follows which of the linked ones can be read, until the answer is called. */
export function openChartLibrary(): () => void {
  const listed = useActiveMbtilesCharts.getState().refreshCharts();
  deleteLeftOvers().catch((error) => console.warn('[charts] Left-over tiles stay:', error));
  return followMountedCharts(listed);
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
    useActiveMbtilesCharts.setState({ mountedIds });
    await listed;
    const { activeEntries, allCharts } = useActiveMbtilesCharts.getState();
    const shown = activeCharts(activeEntries, allCharts).filter(({ visible }) => visible);
    const linked = shown.map(({ meta }) => meta).filter(({ source }) => source === 'mounted');
    const damagedIds = new Set(charts.filter(({ damaged }) => damaged).map(({ id }) => id));
    tell(
      'charts-away',
      config.mbtilesAway,
      linked.filter(({ id }) => !mountedIds.has(id)),
    );
    tell(
      'charts-damaged',
      config.mbtilesDamaged,
      linked.filter(({ id }) => damagedIds.has(id)),
    );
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
function tell(id: string, text: Text, charts: readonly MbtilesChartRecord[]) {
  const names = charts.map(({ name }) => name).join(', ');
  if (names) reportProblem({ id, text, values: { names } });
  else useProblems.getState().putAway(id);
}
