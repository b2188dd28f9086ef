import { create } from 'zustand';
import { onChangeOf } from '../../core/kit/reportFaults';
import { useShown } from '../../core/session/useShown';
import {
  type ForecastViewMode,
  useForecastView,
  type WaveSubMode,
  type WeatherView,
} from '../chart/useForecastView';
import type { Moment } from '../view/moment';

interface ComparedView extends WeatherView, Moment {
  setViewMode(viewMode: ForecastViewMode): void;
  toggleWaveSubMode(mode: WaveSubMode): void;
  showTime(at: number): void;
  /** Takes over what the main chart shows, and when. */
  copyMain(): void;
}

const mainMoment = (): Moment => {
  const { at, span } = useShown.getState();
  return { at, span };
};

/** What the second chart shows: its own weather, at its own time. It goes along when the main chart's time changes. */
export const useComparedView = create<ComparedView>()((set) => ({
  viewMode: 'waves',
  windStyles: new Set(['barbs'] as const),
  waveSubMode: new Set<WaveSubMode>(['height']),
  ...mainMoment(),
  setViewMode: (viewMode) => set({ viewMode }),
  toggleWaveSubMode: (mode) =>
    set(({ waveSubMode }) => ({
      waveSubMode: new Set(
        waveSubMode.has(mode) ? [...waveSubMode].filter((other) => other !== mode) : [...waveSubMode, mode],
      ),
    })),
  showTime: (at) => set({ at, span: 'hour' }),
  copyMain() {
    const { viewMode, waveSubMode } = useForecastView.getState();
    set({ viewMode, waveSubMode, ...mainMoment() });
  },
}));

onChangeOf(useShown, (now, before) => {
  if (now.at === before.at && now.span === before.span) return;
  // The clock's own steps leave a second chart alone that shows another time.
  const isClock = now.followsClock && before.followsClock;
  if (!isClock || useComparedView.getState().at === before.at) useComparedView.setState(mainMoment());
});
