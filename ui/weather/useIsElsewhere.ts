import { useChartPlace } from '../core/session/useChartPlace';
import { hasLeft } from './areaOnChart';
import { useForecastView } from './chart/useForecastView';
import { useGribStack } from './grib/files/useGribStack';

/** Whether the forecast was fetched for another part of the sea than the chart shows now. */
export function useIsElsewhere(): boolean {
  const area = useForecastView((s) => s.area);
  const hasFile = useGribStack((s) => s.gribFile !== null);
  return useChartPlace((place) => area !== null && hasLeft(area, place)) && !hasFile;
}
