import { useEffect, useEffectEvent } from 'react';
import { useChartRoom, useWhenCleared } from '../kit/floating';
import { foldOpenPanel, useChartPanels } from './chartPanels';

/** Height that the chart needs for an open panel to be of use below the row of heads. */
const ROOMY_PX = 480;

/**
 * For what stands below the chart and takes of its height. It folds the open panel when it opens, and folds itself when a
 * panel opens for which it has left too little room.
 */
export function useBelowChart(isOpen: boolean, fold: () => void): void {
  useWhenCleared(fold);
  const makeRoom = useEffectEvent(() => {
    if (isOpen && (useChartRoom.getState().room?.clientHeight ?? 0) < ROOMY_PX) fold();
  });
  useEffect(() => {
    if (isOpen) foldOpenPanel();
  }, [isOpen]);
  useEffect(
    () => useChartPanels.subscribe(({ open }, before) => open !== null && open !== before.open && makeRoom()),
    [],
  );
}
