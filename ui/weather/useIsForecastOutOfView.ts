import { useOverlays } from '../core/session/overlays';
import { useChartPlace } from '../core/session/useChartPlace';
import { isOutOfView } from './areaOnChart';
import { useForecastView } from './chart/useForecastView';
import { useGribStack } from './grib/files/useGribStack';

/**
 * Whether the chart has been moved away from the forecast's area, or zoomed in or out too far for it. False while the forecast is off or a
 * GRIB file is in use.
 */
export function useIsForecastOutOfView(): boolean {
  const area = useForecastView((s) => s.area);
  const isShown = useOverlays((s) => s.showForecast);
  const hasFile = useGribStack((s) => s.gribFile !== null);
  return useChartPlace((place) => area !== null && isOutOfView(area, place)) && isShown && !hasFile;
}
