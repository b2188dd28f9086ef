import { createContext, useContext, useMemo } from 'react';
import { useShown } from '../../core/session/useShown';
import type { Moment } from '../view/moment';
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
  const { at, span } = useShown();
  const main = useMemo(
    () => ({ view: { viewMode, windStyles, waveSubMode }, moment: { at, span }, isMain: true }),
    [viewMode, windStyles, waveSubMode, at, span],
  );
  return useContext(ComparedWeather) ?? main;
}
