import { memo, useEffect, useMemo } from 'react';
import type { Box } from '../../../common/sphere';
import { pointForecastCache } from '../../core/net/pointForecast';
import { useOfflineStatus } from '../../core/net/useOfflineStatus';
import { shownArea, useForecastAreas } from '../areas/useForecastAreas';
import type { ChartTime } from './chartTime';
import type { WeatherView } from './useForecastView';
import { sizesForStep, WeatherOnChart } from './WeatherOnChart';
import { spotOfForecast, spotsOf } from './weatherSpot';

interface ForecastGridLayerProps extends WeatherView {
  time: ChartTime;
  /** The area that the sailor has drawn, or taken around the route; undefined leaves the chart as it is. */
  forecastBounds: Box | null | undefined;
}

/** The public forecast for an area, as symbols and colours on the chart. */
export const ForecastGridLayer = memo(({ time, forecastBounds, ...view }: ForecastGridLayerProps) => {
  const area = useForecastAreas(shownArea);
  useEffect(() => {
    if (forecastBounds === undefined) return;
    const { show, pause } = useForecastAreas.getState();
    show(forecastBounds);
    return pause;
  }, [forecastBounds]);
  const online = useOfflineStatus((s) => s.online);
  const spots = useMemo(() => {
    if (area) return spotsOf(area, time);
    // Without a network no area can be fetched, but what is kept of single positions is worth seeing.
    const kept = online || forecastBounds ? [] : [...pointForecastCache.values()];
    return kept.flatMap((forecast) => spotOfForecast(forecast, time) ?? []);
  }, [area, time, online, forecastBounds]);
  const stepDeg = area?.grid.latStep ?? 1;
  const sizes = useMemo(() => sizesForStep(stepDeg), [stepDeg]);
  return <WeatherOnChart spots={spots} stepDeg={stepDeg} thins sizes={sizes} {...view} />;
});
