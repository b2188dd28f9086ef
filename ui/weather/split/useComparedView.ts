import { create } from 'zustand';
import { onChangeOf } from '../../core/kit/reportFaults';
import { type Moment, momentOfHour, useShown } from '../../core/session/useShown';
import {
  type ForecastViewMode,
  useForecastView,
  type WaveSubMode,
  type WeatherView,
} from '../chart/useForecastView';

interface ComparedView extends WeatherView, Moment {
  setViewMode(viewMode: ForecastViewMode): void;
  toggleWaveSubMode(mode: WaveSubMode): void;
  showTime(at: number): void;
  /** Copies view and time from the main chart. */
  copyMain(): void;
}

const mainMoment = (): Moment => {
  const { at, span, from } = useShown.getState();
  return { at, span, from };
};

/** View and time of the second chart. When the sailor changes the time of the main chart, the second chart shows it too. */
export const useComparedView = create<ComparedView>()((set) => ({
  viewMode: 'waves',
  windStyles: new Set(['barbs'] as const),
  waveSubMode: new Set<WaveSubMode>(['height']),
  ...mainMoment(),
  setViewMode: (viewMode) => set({ viewMode }),
  toggleWaveSubMode: (mode) =>
    set(({ waveSubMode }) => ({
      waveSubMode: new Set(
        waveSubMode.has(mode)
          ? [...waveSubMode].filter((selectedMode) => selectedMode !== mode)
          : [...waveSubMode, mode],
      ),
    })),
  showTime: (at) => set(momentOfHour(at)),
  copyMain() {
    const { viewMode, waveSubMode } = useForecastView.getState();
    set({ viewMode, waveSubMode, ...mainMoment() });
  },
}));

onChangeOf(useShown, (now, before) => {
  const isSameTime = (a: Moment, b: Moment) => a.at === b.at && a.span === b.span;
  if (isSameTime(now, before) && now.from === before.from) return;
  // If the sailor has chosen a different time for the second chart, that time stays while the main chart only follows the
  // clock.
  const isClock = (now.followsClock && before.followsClock) || isSameTime(now, before);
  if (!isClock || isSameTime(useComparedView.getState(), before)) useComparedView.setState(mainMoment());
});
