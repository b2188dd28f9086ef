import { useEffect } from 'react';
import { create } from 'zustand';
import type { Moment } from '../../core/session/useShown';
import type { ViewWeather } from '../view/useViewWeather';

interface OnChart extends ViewWeather {
  moment: Moment;
}

/** The pressure that the isobar layer and the synoptic chart draw on the main chart. Null while a layer is off. */
export const usePressureOnChart = create<{ isobars: OnChart | null; synoptic: OnChart | null }>()(() => ({
  isobars: null,
  synoptic: null,
}));

/** Publishes what a layer draws in `usePressureOnChart` for as long as it is mounted. */
export function usePublishPressure(layer: 'isobars' | 'synoptic', weather: ViewWeather, moment: Moment) {
  useEffect(() => {
    usePressureOnChart.setState({ [layer]: { ...weather, moment } });
  }, [layer, weather, moment]);
  useEffect(() => () => usePressureOnChart.setState({ [layer]: null }), [layer]);
}
