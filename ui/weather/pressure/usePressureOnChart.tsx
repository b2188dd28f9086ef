import { useEffect } from 'react';
import { create } from 'zustand';
import type { Moment } from '../view/moment';
import type { ViewWeather } from '../view/useViewWeather';

interface OnChart extends ViewWeather {
  moment: Moment;
}

/** The weather whose pressure the main chart shows, for whoever speaks about it. */
export const usePressureOnChart = create<{ isobars: OnChart | null; synoptic: OnChart | null }>()(() => ({
  isobars: null,
  synoptic: null,
}));

export function useTellPressure(layer: 'isobars' | 'synoptic', weather: ViewWeather, { at, span }: Moment) {
  useEffect(() => {
    usePressureOnChart.setState({ [layer]: { ...weather, moment: { at, span } } });
  }, [layer, weather, at, span]);
  useEffect(() => () => usePressureOnChart.setState({ [layer]: null }), [layer]);
}
