import { useElementSize } from '@mantine/hooks';
import { formatNumber } from '../../core/i18n/format';
import { useContentLanguage } from '../../core/i18n/language';
import { useText } from '../../core/i18n/texts';
import { dayAndClockText } from '../../core/i18n/times';
import chart from '../../core/kit/chart/chart.module.css';
import { DayLines, LimitLines, LineKey, MomentLine, ValueLines } from '../../core/kit/chart/chartParts';
import { edgesOf, midnightsWithin, multiplesWithin } from '../../core/kit/chart/plot';
import { useChosenPlace } from '../../core/kit/chart/useChosenPlace';
import { UNKNOWN } from '../../core/kit/Figures';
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

/** The heights of an hour: "Sat 14:00 · Total sea 2.1 m · Wind waves 1.2 m · Swell 1.8 m". */
function Reading({ hour: { timeMs, sea } }: { hour: WeatherHour }) {
  const t = useText();
  const language = useContentLanguage();
  const heights = { total: 'height', windWaves: 'windWaveHeight', swell: 'swellHeight' } as const;
  const parts = LINES.map((line) => {
    const heightM = sea?.value[heights[line]];
    return `${t(texts[line])} ${heightM === undefined ? UNKNOWN : `${formatNumber(heightM, 1)} m`}`;
  });
  return [dayAndClockText(timeMs, language), ...parts].join(' · ');
}

/** Curves of the coming days' wave heights, with lines for the sailor's own limits. */
export function WaveHeightChart({ hours, reachedMs }: WaveHeightChartProps) {
  const t = useText();
  const { waveHeightWarn, waveHeightDanger } = useAlertThresholds((s) => s.thresholds);
  const { ref, width } = useElementSize();
  const { plot, lines, stepM } = waveChart(hours, width);
  const [firstMs = 0, lastMs = 0] = plot.x.domain();
  const hoursX = hours.map(({ timeMs }) => plot.x(timeMs));
  const [chosen, readable] = useChosenPlace(hoursX, width);
  const hour = chosen === null ? null : hours[chosen];
  const isReached = reachedMs !== null && reachedMs >= firstMs && reachedMs <= lastMs;
  return (
    <div ref={ref}>
      <svg
        className={chart.chart}
        width={width}
        height={WAVE_CHART_HEIGHT}
        role="img"
        aria-label={t(texts.chart)}
        {...readable}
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
        {hour && (
          <g className={chart.cursor}>
            <path d={`M${plot.x(hour.timeMs)} ${edgesOf(plot).top}V${edgesOf(plot).bottom}`} />
          </g>
        )}
      </svg>
      <div className={kit.note} aria-live="polite">
        {hour ? <Reading hour={hour} /> : t(texts.pointAtHour)}
      </div>
      <div className={kit.keys}>
        {LINES.map((line) => (
          <LineKey key={line} className={styles[line]} name={t(texts[line])} />
        ))}
        {isReached && <LineKey name={t(texts.youAreThere)} />}
      </div>
    </div>
  );
}
