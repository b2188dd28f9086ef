import type { MbtilesChartMeta, TileServerStatus } from '../../common/mbtiles';
import type { Text } from '../core/i18n/texts';
import { desktopBridge } from '../core/net/desktopBridge';
import { reportProblem, useProblems } from '../core/store/problems';
import { drawnCharts } from './activeCharts';
import { deleteLeftOvers } from './chartDatabase';
import { missingCharts } from './chartTexts';
import { useEncChartDisplay } from './enc/useEncChartDisplay';
import { useActiveMbtilesCharts } from './useActiveMbtilesCharts';

/** A scan mounts hundreds of charts, and each is told. */
const SETTLE_MS = 100;

/** Lists the sailor's charts, and follows which of the linked ones can be read. Returns the clean-up. */
export function openChartLibrary(): () => void {
  const listed = useActiveMbtilesCharts.getState().refreshCharts().then(tellLost);
  deleteLeftOvers().catch((error) => console.warn('[charts] Left-over tiles stay:', error));
  return followMountedCharts(listed);
}

function tellLost() {
  const lost = useActiveMbtilesCharts.getState().allCharts.filter(({ isLost }) => isLost);
  if (lost.length === 0) return;
  const names = lost.map(({ name }) => name).join(', ');
  reportProblem({ id: 'charts-lost', text: missingCharts.mbtilesLost, values: { names } });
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
    const names = linked.filter(({ id }) => applies(found.get(id))).map(({ name }) => name);
    if (names.length > 0) reportProblem({ id: problem, text, values: { names: names.join(', ') } });
    else useProblems.getState().putAway(problem);
  };
  tell(
    'charts-away',
    state === 'running' ? missingCharts.mbtilesAway : missingCharts.mbtilesServerOff,
    (chart) => !chart,
  );
  tell('charts-damaged', missingCharts.mbtilesDamaged, (chart) => chart?.damaged === true);
}
