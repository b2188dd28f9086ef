import { useElementSize } from '@mantine/hooks';
import type { CSSProperties } from 'react';
import { formatNumber } from '../../core/i18n/format';
import { useText } from '../../core/i18n/texts';
import kit from '../../core/kit/kit.module.css';
import { useAlertThresholds } from '../../weather/alertThresholds';
import type { WeatherHour } from '../../weather/at/weatherAt';
import styles from './sea.module.css';
import { seaTexts as texts } from './seaStateTexts';
import { WAVE_CHART_HEIGHT, waveChart } from './waveChart';

interface WaveHeightChartProps {
  hours: readonly WeatherHour[];
  /** When the boat is at the place. */
  reachedMs: number | null;
}

const LINES = ['total', 'windWaves', 'swell'] as const;

/** The sea of the coming days against the sailor's own limits. */
export function WaveHeightChart({ hours, reachedMs }: WaveHeightChartProps) {
  const t = useText();
  const limits = useAlertThresholds((s) => s.thresholds);
  const { ref, width } = useElementSize();
  const chart = waveChart(hours, limits, width);
  const { left, right, top, bottom, x } = chart;
  const isReached =
    reachedMs !== null && reachedMs >= (hours[0]?.timeMs ?? 0) && reachedMs <= (hours.at(-1)?.timeMs ?? 0);
  return (
    <div ref={ref}>
      <svg
        className={`${kit.drawing} ${styles.chart}`}
        width={width}
        height={WAVE_CHART_HEIGHT}
        role="img"
        aria-label={t(texts.chart)}
      >
        {chart.scale.map(({ y, text }) => (
          <g key={text}>
            <path className={styles.grid} d={`M${left} ${y}H${right}`} />
            <text x={left - 4} y={y + 4} textAnchor="end">
              {text}m
            </text>
          </g>
        ))}
        {chart.days.map((day) => (
          <path key={day} className={styles.grid} d={`M${day} ${top}V${bottom}`} />
        ))}
        {chart.limits.map(({ y, heightM, signal }) => (
          <g key={signal} style={{ '--limit': `var(--${signal})` } as CSSProperties}>
            <path className={styles.limit} d={`M${left} ${y}H${right}`} />
            <text className={styles.limitName} x={right + 4} y={y + 4}>
              {formatNumber(heightM)}
            </text>
          </g>
        ))}
        {LINES.map((line) => (
          <path key={line} className={styles[line]} d={chart.lines[line]} />
        ))}
        {isReached && <path className={styles.reached} d={`M${x(reachedMs)} ${top}V${bottom}`} />}
      </svg>
      <div className={kit.keys}>
        {LINES.map((line) => (
          <Key key={line} className={styles[line]} name={t(texts[line])} />
        ))}
        {isReached && <Key className={styles.reached} name={t(texts.youAreThere)} />}
      </div>
    </div>
  );
}

const Key = ({ className, name }: { className?: string; name: string }) => (
  <span>
    <svg className={`${kit.drawing} ${styles.chart}`} width={20} height={8} aria-hidden>
      <path className={className} d="M0 4H20" />
    </svg>
    {name}
  </span>
);
