import { useCallback, useEffect } from 'react';
import type { Box } from '../../common/sphere';
import { AreaSelectLayer } from '../core/map/AreaSelectLayer';
import { useOfflineStatus } from '../core/net/useOfflineStatus';
import { useChartPlace } from '../core/session/useChartPlace';
import { showWeatherInSight } from './areaOnChart';
import { useForecastView } from './chart/useForecastView';
import { useGribStack } from './grib/files/useGribStack';

/** The area that the forecast is fetched for. Only one that was drawn is seen, and can be moved. */
export function ForecastArea() {
  const { area, areaSource, areaUse, drawingArea, setArea, endDrawing } = useForecastView();
  const hasFile = useGribStack((s) => s.gribFile !== null);
  useEffect(() => endDrawing, [endDrawing]);
  useWeatherAtOnce();
  const put = useCallback(
    (box: Box | null) => box && setArea(box, 'zone', drawingArea ?? areaUse),
    [setArea, drawingArea, areaUse],
  );
  return (
    <AreaSelectLayer
      active={drawingArea !== null}
      bounds={hasFile ? null : area}
      onBoundsChange={put}
      onDrawEnd={endDrawing}
      interactive={areaSource === 'zone'}
    />
  );
}

/** Who switches the forecast on, or starts with it, sees weather without another press. So does who removes a file. */
function useWeatherAtOnce() {
  const needsForecast = useGribStack((s) => s.isRestored && s.gribFile === null);
  const isDrawn = useChartPlace((s) => s.view !== null);
  const online = useOfflineStatus((s) => s.online);
  useEffect(() => {
    if (!needsForecast || !isDrawn || !online) return;
    const left = new AbortController();
    showWeatherInSight(left.signal).catch(() => undefined); // the sailor has moved on
    return () => left.abort();
  }, [needsForecast, isDrawn, online]);
}
