import { useElementSize } from '@mantine/hooks';
import { useText } from '../../core/i18n/texts';
import chart from '../../core/kit/chart/chart.module.css';
import { DayLines, LimitLines, LineKey, MomentLine, ValueLines } from '../../core/kit/chart/chartParts';
import { midnightsWithin, multiplesWithin } from '../../core/kit/chart/plot';
import kit from '../../core/kit/kit.module.css';
import { useAlertThresholds } from '../../weather/alertThresholds';
import type { WeatherHour } from '../../weather/at/weatherAt';
import styles from './sea.module.css';
import { seaTexts as texts } from './seaStateTexts';
import { WAVE_CHART_HEIGHT, waveChart } from './waveChart';

interface WaveHeightChartProps {
  hours: readonly WeatherHour[];
  /** Time at which the boat reaches the place; null without a passage. */
  reachedMs: number | null;
}

const LINES = ['total', 'windWaves', 'swell'] as const;

/** Curves of the coming days' wave heights, with lines for the sailor's own limits. */
export function WaveHeightChart({ hours, reachedMs }: WaveHeightChartProps) {
  const t = useText();
  const { waveHeightWarn, waveHeightDanger } = useAlertThresholds((s) => s.thresholds);
  const { ref, width } = useElementSize();
  const { plot, lines, stepM } = waveChart(hours, width);
  const [firstMs = 0, lastMs = 0] = plot.x.domain();
  const isReached = reachedMs !== null && reachedMs >= firstMs && reachedMs <= lastMs;
  return (
    <div ref={ref}>
      <svg
        className={chart.chart}
        width={width}
        height={WAVE_CHART_HEIGHT}
        role="img"
        aria-label={t(texts.chart)}
      >
        <ValueLines plot={plot} values={multiplesWithin(plot.y.domain(), stepM)} unit="m" />
        <DayLines plot={plot} daysMs={midnightsWithin(plot.x.domain())} />
        <LimitLines
          plot={plot}
          limits={[
            { value: waveHeightWarn, signal: 'warn' },
            { value: waveHeightDanger, signal: 'danger' },
          ]}
        />
        {LINES.map((line) => (
          <path key={line} className={styles[line]} d={lines[line]} />
        ))}
        {isReached && <MomentLine plot={plot} timeMs={reachedMs} />}
      </svg>
      <div className={kit.keys}>
        {LINES.map((line) => (
          <LineKey key={line} className={styles[line]} name={t(texts[line])} />
        ))}
        {isReached && <LineKey name={t(texts.youAreThere)} />}
      </div>
    </div>
  );
}
