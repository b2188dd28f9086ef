/*
 * Loads a grid of tide heights for the resting view and paints it on the chart, by way of the
 * `useTideHeights` store that the legend reads too. `TideHeightOverlay` copies the state of the
 * tide service into the store and reports faults. Only while the service is online does it mount
 * `Heights`, which requests grids, turns the latest into cells and offers the tide curve for a
 * click.
 */
import { memo, useEffect, useMemo } from 'react';
import { useMap } from 'react-leaflet';
import { isLand } from '../../../common/land/landTest';
import { asyncEffect } from '../../core/asyncEffect';
import { useText } from '../../core/i18n/texts';
import { GridLayer } from '../../core/map/GridLayer';
import { useRestingView } from '../../core/map/useChartView';
import { useZoomNote } from '../../core/map/useZoomNote';
import { useWaterSection } from '../../core/map/waterPopup';
import { useReportState } from '../../core/net/reportState';
import { useLandReady } from '../../geo/land/useLandReady';
import { tides } from '../oceanTexts';
import { layers } from '../texts';
import { TideCurve } from './TideCurve';
import { boxInSteps, TIDE_MIN_ZOOM, tideCells, tideGridResolution } from './tideGrid';
import { fetchLocalTideGrid } from './tideService';
import { resetTideHeights, useTideHeights, useTideMoment } from './useTideHeights';
import { useTideService } from './useTideService';

/** Debounce: several drags or turns of the wheel in a row make one request. */
const REST_MS = 250;

/** Map layer: the height of tide near harbours, in colours. A click on the water shows the tide curve there. */
export const TideHeightOverlay = memo(() => {
  const service = useTideService();
  useEffect(() => useTideHeights.setState({ service }), [service]);
  // Does nothing on mount: the function returned is the cleanup, so the store is reset when the
  // layer goes away.
  useEffect(() => resetTideHeights, []);
  const t = useText();
  const isTooFar = useTideHeights((s) => s.isTooFar);
  const hasFailed = useTideHeights((s) => s.load === 'failed');
  const fault = service === 'offline' ? tides.offline : hasFailed ? tides.failed : null;
  useReportState(useMemo(() => fault && { phase: 'failed', reason: t(fault), isShort: true }, [fault, t]));
  useZoomNote(t(layers.tideHeight), service === 'online' && isTooFar);
  return service === 'online' ? <Heights /> : null;
});

function Heights() {
  useGridLoads();
  const grid = useTideHeights((s) => s.grid);
  const isReady = useLandReady();
  // Until the land data is ready, cells on land are painted as well; `isReady` then changes and
  // the cells are worked out again without them.
  const cells = useMemo(
    () => grid && tideCells(grid.heights, grid.stepDeg, (lat, lng) => isReady && isLand(lat, lng)),
    [grid, isReady],
  );
  const map = useMap();
  const t = useText();
  // 40 is the place of the section in the popup.
  useWaterSection(40, (position) =>
    map.getZoom() < TIDE_MIN_ZOOM
      ? null
      : { title: t(tides.curve), content: <TideCurve position={position} /> },
  );
  return cells && <GridLayer cells={cells} />;
}

/** Requests the grid of heights for the view whenever the view or the time changes. */
function useGridLoads() {
  const map = useMap();
  const view = useRestingView(REST_MS);
  const moment = useTideMoment();
  useEffect(() => {
    const zoom = map.getZoom();
    const isTooFar = zoom < TIDE_MIN_ZOOM;
    useTideHeights.setState({ isTooFar });
    if (isTooFar) return useTideHeights.setState({ grid: null, load: 'idle' });
    return asyncEffect(async (signal) => {
      useTideHeights.setState({ load: 'busy' });
      const stepDeg = tideGridResolution(zoom);
      // At zoom 8 the step is 0.05°, so a southern edge at 48.37° is widened to 48.35°. Small
      // moves of the chart can thus ask for the same box.
      const heights = await fetchLocalTideGrid(boxInSteps(view, stepDeg), moment, stepDeg);
      if (signal.aborted) return;
      // A failure leaves `grid` alone, so the last heights stay on the chart. `stepDeg` is stored
      // with the heights because the zoom may have changed since the request.
      useTideHeights.setState(heights ? { load: 'idle', grid: { heights, stepDeg } } : { load: 'failed' });
    });
  }, [map, view, moment]);
}
