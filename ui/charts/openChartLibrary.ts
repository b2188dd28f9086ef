import { desktopBridge } from '../core/net/desktopBridge';
import { deleteLeftOvers } from './chartDatabase';
import { useActiveMbtilesCharts } from './useActiveMbtilesCharts';

/** A scan mounts hundreds of charts, and each is told. */
const SETTLE_MS = 100;

/** Lists the sailor's charts, and follows which of the linked ones can be read, until the answer is called. */
export function openChartLibrary(): () => void {
  void useActiveMbtilesCharts.getState().refreshCharts();
  deleteLeftOvers().catch((error) => console.warn('[charts] Left-over tiles stay:', error));
  return followMountedCharts();
}

function followMountedCharts(): () => void {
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
    useActiveMbtilesCharts.setState({ mountedIds: new Set(charts.map(({ id }) => id)) });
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
