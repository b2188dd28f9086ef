import { createContext, useContext, useMemo } from 'react';
import { type Moment, useShown } from '../../core/session/useShown';
import { useForecastView, type WeatherView } from './useForecastView';

/** View and time of a chart. */
export interface ShownWeather {
  view: WeatherView;
  moment: Moment;
  /** False for the second chart beside the main one. */
  isMain: boolean;
}

/** The view and time of the second chart, provided around its layers. */
export const ComparedWeather = createContext<ShownWeather | null>(null);

/** The view and time of the chart that a weather layer is on. */
export function useShownWeather(): ShownWeather {
  const { viewMode, windStyles, waveSubMode } = useForecastView();
  const { at, span, from } = useShown();
  const main = useMemo(
    () => ({ view: { viewMode, windStyles, waveSubMode }, moment: { at, span, from }, isMain: true }),
    [viewMode, windStyles, waveSubMode, at, span, from],
  );
  return useContext(ComparedWeather) ?? main;
}
