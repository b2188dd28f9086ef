import { useEffect, useEffectEvent } from 'react';
import { useChartRoom } from '../kit/chartRoom';
import { useWhenCleared } from '../kit/clearChart';
import { useChartPanels } from './chartPanels';

/** Minimum height of the chart at which an open panel is usable. */
const ROOMY_PX = 480;

/**
 * For a view below the chart, which takes some of the chart's height: calls `fold` on `clearChart`, and when the sailor opens a
 * panel over the chart and too little height is left for it. The button that opens the view should call `foldOpenPanel` in turn.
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
