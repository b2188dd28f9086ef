import { createContext, useContext, useMemo } from 'react';
import { useShown } from '../../core/session/useShown';
import type { Moment } from '../view/moment';
import { useForecastView, type WeatherView } from './useForecastView';

export interface ShownWeather {
  view: WeatherView;
  moment: Moment;
  /** The chart whose time and weather the whole window speaks of. */
  isMain: boolean;
}

/** Given to a second chart, which shows something else at a time of its own. */
export const ComparedWeather = createContext<ShownWeather | null>(null);

/** What the chart around a weather layer shows, and of which moment. */
export function useShownWeather(): ShownWeather {
  const { viewMode, windStyles, waveSubMode } = useForecastView();
  const { at, span } = useShown();
  const main = useMemo(
    () => ({ view: { viewMode, windStyles, waveSubMode }, moment: { at, span }, isMain: true }),
    [viewMode, windStyles, waveSubMode, at, span],
  );
  return useContext(ComparedWeather) ?? main;
}
