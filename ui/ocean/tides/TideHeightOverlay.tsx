import type { LeafletMouseEvent } from 'leaflet';
import { memo, useCallback, useEffect, useMemo, useState } from 'react';
import { useMap, useMapEvents } from 'react-leaflet';
import { isLand } from '../../../common/land/landTest';
import type { LatLng } from '../../../common/sphere';
import { useText } from '../../core/i18n/texts';
import { ChartPopup } from '../../core/map/ChartPopup';
import { GridLayer } from '../../core/map/GridLayer';
import { useToolWithPointer } from '../../core/map/useChartTool';
import { useRestingView } from '../../core/map/useChartView';
import { useLandReady } from '../../geo/land/useLandReady';
import { tides } from '../oceanTexts';
import { TideCurve } from './TideCurve';
import { boxInSteps, TIDE_MIN_ZOOM, tideCells, tideGridResolution } from './tideGrid';
import { fetchLocalTideGrid } from './tideService';
import { forgetTideHeights, useTideHeights, useTideMoment } from './useTideHeights';
import { useTideService } from './useTideService';

/** A pan of several drags, or a zoom of several turns of the wheel, asks once. */
const REST_MS = 250;

/** The height of tide near harbours, in colours, and its curve wherever the sailor presses. */
export const TideHeightOverlay = memo(() => {
  const service = useTideService();
  useEffect(() => useTideHeights.setState({ service }), [service]);
  useEffect(() => forgetTideHeights, []);
  return service === 'online' ? <Heights /> : null;
});

function Heights() {
  useGridLoads();
  const grid = useTideHeights((s) => s.grid);
  const isReady = useLandReady();
  const cells = useMemo(
    () => grid && tideCells(grid.heights, grid.stepDeg, (lat, lng) => isReady && isLand(lat, lng)),
    [grid, isReady],
  );
  const [pressed, setPressed] = useState<LatLng | null>(null);
  const hasTool = useToolWithPointer() !== null;
  const map = useMapEvents({
    click({ latlng }: LeafletMouseEvent) {
      if (!hasTool && map.getZoom() >= TIDE_MIN_ZOOM) setPressed({ lat: latlng.lat, lng: latlng.lng });
    },
  });
  const close = useCallback(() => setPressed(null), []);
  const t = useText();
  return (
    <>
      {cells && <GridLayer cells={cells} />}
      {pressed && (
        <ChartPopup key={`${pressed.lat},${pressed.lng}`} at={pressed} title={t(tides.curve)} onClose={close}>
          <TideCurve at={pressed} />
        </ChartPopup>
      )}
    </>
  );
}

/** Has the heights of the view worked out whenever it or the time changes. */
function useGridLoads() {
  const map = useMap();
  const view = useRestingView(REST_MS);
  const moment = useTideMoment();
  useEffect(() => {
    const zoom = map.getZoom();
    const isTooFar = zoom < TIDE_MIN_ZOOM;
    useTideHeights.setState({ isTooFar });
    if (isTooFar) return useTideHeights.setState({ grid: null, load: 'idle' });
    let isOvertaken = false;
    const load = async () => {
      useTideHeights.setState({ load: 'busy' });
      const stepDeg = tideGridResolution(zoom);
      const heights = await fetchLocalTideGrid(boxInSteps(view, stepDeg), moment, stepDeg);
      if (isOvertaken) return;
      useTideHeights.setState(heights ? { load: 'idle', grid: { heights, stepDeg } } : { load: 'failed' });
    };
    void load();
    return () => {
      isOvertaken = true;
    };
  }, [map, view, moment]);
}
