import { memo, useEffect, useMemo } from 'react';
import type { Box } from '../../../common/sphere';
import type { ChartTime } from './chartTime';
import { useForecastGrid } from './useForecastGrid';
import type { WeatherView } from './useForecastView';
import { sizesForStep, WeatherOnChart } from './WeatherOnChart';
import { spotOf } from './weatherSpot';

interface ForecastGridLayerProps extends WeatherView {
  time: ChartTime;
  /** The area that the sailor has drawn, or taken around the route. */
  forecastBounds: Box | null;
}

/** The public forecast for an area, as symbols and colours on the chart. */
export const ForecastGridLayer = memo(({ time, forecastBounds, ...view }: ForecastGridLayerProps) => {
  const grid = useForecastGrid((s) => s.grid);
  useEffect(() => {
    const { show, pause } = useForecastGrid.getState();
    show(forecastBounds);
    return pause;
  }, [forecastBounds]);
  const spots = useMemo(() => grid?.points.map((point) => spotOf(point, time)) ?? [], [grid, time]);
  const stepDeg = grid?.stepDeg ?? 1;
  const sizes = useMemo(() => sizesForStep(stepDeg), [stepDeg]);
  return <WeatherOnChart spots={spots} stepDeg={stepDeg} thins sizes={sizes} {...view} />;
});
