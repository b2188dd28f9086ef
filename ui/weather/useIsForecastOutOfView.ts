import { useChartPlace } from '../core/session/useChartPlace';
import { isOutOfView } from './areaOnChart';
import { useForecastView } from './chart/useForecastView';
import { useGribStack } from './grib/files/useGribStack';

/** Whether the forecast's area is of little use for what the chart shows now. */
export function useIsForecastOutOfView(): boolean {
  const area = useForecastView((s) => s.area);
  const hasFile = useGribStack((s) => s.gribFile !== null);
  return useChartPlace((place) => area !== null && isOutOfView(area, place)) && !hasFile;
}
