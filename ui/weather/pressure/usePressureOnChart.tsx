import { useEffect } from 'react';
import { create } from 'zustand';
import type { Moment } from '../view/moment';
import type { ViewWeather } from '../view/useViewWeather';

interface OnChart extends ViewWeather {
  moment: Moment;
}

/** The pressure that each of the two layers draws on the main chart, null while it is off. Read by the analysis. */
export const usePressureOnChart = create<{ isobars: OnChart | null; synoptic: OnChart | null }>()(() => ({
  isobars: null,
  synoptic: null,
}));

/** Publishes what a layer draws in `usePressureOnChart` for as long as it is mounted. */
export function usePublishPressure(
  layer: 'isobars' | 'synoptic',
  weather: ViewWeather,
  { at, span }: Moment,
) {
  useEffect(() => {
    usePressureOnChart.setState({ [layer]: { ...weather, moment: { at, span } } });
  }, [layer, weather, at, span]);
  useEffect(() => () => usePressureOnChart.setState({ [layer]: null }), [layer]);
}
