import type { LeafletMouseEvent } from 'leaflet';
import { useId, useMemo } from 'react';
import type { LatLng } from '../../../common/sphere';
import { PICK_PREFIX, useChartTool } from './useChartTool';

/** While active, the next click on the chart resolves to its position. */
export function PickTool({ active, onPick }: { active: boolean; onPick: (position: LatLng) => void }) {
  const handlers = useMemo(
    () => ({ click: ({ latlng }: LeafletMouseEvent) => onPick(latlng.wrap()) }),
    [onPick],
  );
  useChartTool(PICK_PREFIX + useId(), active, handlers); // of two that wait, only one picks
  return null;
}
