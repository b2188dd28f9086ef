import type { ReactNode } from 'react';
import { type Text, useText } from '../core/i18n/texts';
import { ChoiceChip } from '../core/kit/signals';
import {
  type ForecastViewMode,
  useForecastView,
  VIEW_MODES,
  WAVE_SUB_MODES,
  type WaveSubMode,
  type WeatherView,
  WIND_STYLES,
  type WindStyle,
} from './chart/useForecastView';
import { weather } from './texts';
import styles from './weather.module.css';

/** Names of the three views. */
export const MODES: Record<ForecastViewMode, Text> = {
  wind: weather.wind,
  pressure: weather.pressure,
  waves: weather.waves,
};
const STYLES: Record<WindStyle, Text> = {
  barbs: weather.barbs,
  arrows: weather.arrows,
  heatmap: weather.heatmap,
  particles: weather.particles,
  windgl: weather.windgl,
  waveParticles: weather.waveFlow,
};
const SUB_MODES: Record<WaveSubMode, Text> = {
  height: weather.waveHeight,
  decomposition: weather.waveDecomp,
  crossSea: weather.crossSea,
  wavegl: weather.wavegl,
};

interface ViewChoiceProps {
  /** The view of a second chart. Without it, the view of the main chart is changed. */
  view?: WeatherView & {
    setViewMode(viewMode: ForecastViewMode): void;
    toggleWaveSubMode(mode: WaveSubMode): void;
    /** Without it there is no row of wind styles. */
    toggleWindStyle?(style: WindStyle): void;
  };
  /** Put at the end of the first row. */
  children?: ReactNode;
}

/** Two rows of chips: wind, pressure or waves, and the styles in which they are drawn. */
export function ViewChoice({ view: other, children }: ViewChoiceProps) {
  const t = useText();
  const mainView = useForecastView();
  const view = other ?? mainView;
  const { toggleWindStyle } = view;
  return (
    <>
      <div className={styles.choices}>
        {VIEW_MODES.map((mode) => (
          <ChoiceChip key={mode} chosen={view.viewMode === mode} onChoose={() => view.setViewMode(mode)}>
            {t(MODES[mode])}
          </ChoiceChip>
        ))}
        {children}
      </div>
      {view.viewMode === 'wind' && toggleWindStyle && (
        <div className={styles.choices}>
          {WIND_STYLES.map((style) => (
            <ChoiceChip
              key={style}
              chosen={view.windStyles.has(style)}
              onChoose={() => toggleWindStyle(style)}
              tooltip={style === 'windgl' ? t(weather.windglTooltip) : undefined}
            >
              {t(STYLES[style])}
            </ChoiceChip>
          ))}
        </div>
      )}
      {view.viewMode === 'waves' && (
        <div className={styles.choices}>
          {WAVE_SUB_MODES.map((mode) => (
            <ChoiceChip
              key={mode}
              chosen={view.waveSubMode.has(mode)}
              onChoose={() => view.toggleWaveSubMode(mode)}
              tooltip={mode === 'decomposition' ? t(weather.waveDecompTooltip) : undefined}
            >
              {t(SUB_MODES[mode])}
            </ChoiceChip>
          ))}
        </div>
      )}
    </>
  );
}
