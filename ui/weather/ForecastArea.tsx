import { useCallback, useEffect } from 'react';
import type { Box } from '../../common/sphere';
import { AreaSelectLayer } from '../core/map/AreaSelectLayer';
import { useOfflineStatus } from '../core/net/useOfflineStatus';
import { useChartPlace } from '../core/session/useChartPlace';
import { showWeatherInSight, showWeatherOfFoundHarbour, showWeatherOfPassage } from './areaOnChart';
import { useForecastView } from './chart/useForecastView';
import { useGribStack } from './grib/files/useGribStack';

/** The forecast's area on the chart. Only a drawn zone has a visible frame, which can be moved. */
export function ForecastArea() {
  const { area, areaSource, areaUse, drawingArea, setArea, endDrawing } = useForecastView();
  const hasFile = useGribStack((s) => s.gribFile !== null);
  useEffect(() => endDrawing, [endDrawing]);
  useInitialForecast();
  useEffect(showWeatherOfPassage, []);
  useEffect(showWeatherOfFoundHarbour, []);
  const changeArea = useCallback(
    (box: Box | null) => box && setArea(box, 'zone', drawingArea ?? areaUse),
    [setArea, drawingArea, areaUse],
  );
  return (
    <AreaSelectLayer
      active={drawingArea !== null}
      bounds={hasFile ? null : area}
      onBoundsChange={changeArea}
      onDrawEnd={endDrawing}
      interactive={areaSource === 'zone'}
    />
  );
}

/**
 * Ensures that the forecast is for waters on the chart (`showWeatherInSight`): at the program's start, when the layer is switched
 * on, when a GRIB file is removed, and when the network returns.
 */
function useInitialForecast() {
  const needsForecast = useGribStack((s) => s.isRestored && s.gribFile === null);
  const isDrawn = useChartPlace((s) => s.view !== null);
  const online = useOfflineStatus((s) => s.online);
  useEffect(() => {
    if (!needsForecast || !isDrawn || !online) return;
    const abort = new AbortController();
    showWeatherInSight(abort.signal).catch(() => undefined); // aborted
    return () => abort.abort();
  }, [needsForecast, isDrawn, online]);
}
