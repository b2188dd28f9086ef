import { type Text, useText } from '../core/i18n/texts';
import { ChoiceChip } from '../core/kit/signals';
import { ChoiceRow } from './ChoiceRow';
import {
  type ForecastViewMode,
  useForecastView,
  VIEW_MODES,
  WAVE_SUB_MODES,
  type WaveSubMode,
  WIND_STYLES,
  type WindStyle,
} from './chart/useForecastView';
import { weather } from './texts';

const MODES: Record<ForecastViewMode, Text> = {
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

/** Wind, pressure or waves, and the ways to draw them. */
export function ViewChoice() {
  const t = useText();
  const view = useForecastView();
  return (
    <>
      <ChoiceRow label={t(weather.show)}>
        {VIEW_MODES.map((mode) => (
          <ChoiceChip key={mode} chosen={view.viewMode === mode} onChoose={() => view.setViewMode(mode)}>
            {t(MODES[mode])}
          </ChoiceChip>
        ))}
      </ChoiceRow>
      {view.viewMode === 'wind' && (
        <ChoiceRow>
          {WIND_STYLES.map((style) => (
            <ChoiceChip
              key={style}
              chosen={view.windStyles.has(style)}
              onChoose={() => view.toggleWindStyle(style)}
            >
              {t(STYLES[style])}
            </ChoiceChip>
          ))}
        </ChoiceRow>
      )}
      {view.viewMode === 'waves' && (
        <ChoiceRow>
          {WAVE_SUB_MODES.map((mode) => (
            <ChoiceChip
              key={mode}
              chosen={view.waveSubMode.has(mode)}
              onChoose={() => view.toggleWaveSubMode(mode)}
            >
              {t(SUB_MODES[mode])}
            </ChoiceChip>
          ))}
        </ChoiceRow>
      )}
    </>
  );
}
