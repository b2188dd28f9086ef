/*
 * Draws the legend of the heatmap that is shown: a gradient from the same colour ramp as its
 * values, and nothing without a heatmap.
 */
import { useText } from '../../core/i18n/texts';
import { keepFree } from '../../core/kit/chartRoom';
import { weather } from '../texts';
import styles from '../weather.module.css';
import { HEATMAP_OPACITY, HEATMAP_RAMPS } from './heatmap';
import { useHeatmapType } from './useForecastView';

/** The scale of the colours for wind or waves, beside them on the chart. */
export function HeatmapScale() {
  const t = useText();
  const type = useHeatmapType();
  if (!type) return null;
  const ramp = HEATMAP_RAMPS[type];
  // Stops are spaced evenly by their index, whatever their values: five stops lie at 0, 25, 50, 75
  // and 100%.
  const stops = ramp.map(([, [red, green, blue, alpha]], i) => {
    // Scales the ramp's own alpha by the opacity of the type, so a stop with alpha 255 gets
    // exactly that opacity.
    const opacity = (alpha / 255) * HEATMAP_OPACITY[type];
    return `rgb(${red} ${green} ${blue} / ${opacity.toFixed(2)}) ${(100 * i) / (ramp.length - 1)}%`;
  });
  return (
    <figure className={styles.heatmapScale} aria-label={t(weather.heatmapScale)} {...keepFree}>
      <div style={{ backgroundImage: `linear-gradient(to right, ${stops.join(', ')})` }} />
      <ol>
        {ramp.map(([value]) => (
          <li key={value}>{value}</li>
        ))}
      </ol>
      <span>{type === 'wind' ? 'kts' : 'm'}</span>
    </figure>
  );
}
