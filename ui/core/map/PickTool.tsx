import type { LeafletMouseEvent } from 'leaflet';
import { useId, useMemo } from 'react';
import type { LatLng } from '../../../common/sphere';
import { PICK_PREFIX, useChartTool } from './useChartTool';

/** While active, calls `onPick` with the position of each click on the chart. */
export function PickTool({ active, onPick }: { active: boolean; onPick: (position: LatLng) => void }) {
  const handlers = useMemo(
    () => ({ click: ({ latlng }: LeafletMouseEvent) => onPick(latlng.wrap()) }),
    [onPick],
  );
  // Each `PickTool` has a unique name, so that only the one activated last gets the click.
  useChartTool(PICK_PREFIX + useId(), active, handlers);
  return null;
}
