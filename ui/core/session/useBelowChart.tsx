import { useEffect, useEffectEvent } from 'react';
import { useChartRoom } from '../kit/chartRoom';
import { useWhenCleared } from '../kit/clearChart';
import { useChartPanels } from './chartPanels';

/** Height that the chart needs for an open panel to be of use below the row of heads. */
const ROOMY_PX = 480;

/**
 * For what stands below the chart and takes of its height: it folds when the sailor opens a panel for which it has left
 * too little room. Who opens it by a press calls `foldOpenPanel`.
 */
export function useBelowChart(fold: () => void): void {
  useWhenCleared(fold);
  const makeRoom = useEffectEvent(() => {
    if ((useChartRoom.getState().room?.clientHeight ?? 0) < ROOMY_PX) fold();
  });
  useEffect(
    () => useChartPanels.subscribe(({ open }, before) => open !== null && open !== before.open && makeRoom()),
    [],
  );
}
