import { useMemo } from 'react';
import { formatNumber, formatShortDay } from '../../core/i18n/format';
import { useContentLanguage } from '../../core/i18n/language';
import { type Text, useText } from '../../core/i18n/texts';
import { clockText, dayText } from '../../core/i18n/times';
import { weatherNames } from '../../core/i18n/weatherNames';
import chart from '../../core/kit/chart/chart.module.css';
import { DayLines, type Limit, LimitLines, ValueLines } from '../../core/kit/chart/chartParts';
import { bandPath, edgesOf, linePath, multiplesWithin } from '../../core/kit/chart/plot';
import { useChosenPlace } from '../../core/kit/chart/useChosenPlace';
import { Empty } from '../../core/kit/phases';
import styles from './ensemble.module.css';
import {
  type EnsembleField,
  type EnsembleForecast,
  type EnsembleStatsRow,
  ensemblePercentiles,
  thinEnsembleTimes,
} from './ensembleForecast';
import { type EnsembleScale, ensembleScale, SIZE } from './meteogramScale';
import { ensemble as texts } from './texts';

/** Unit of each field, and the limits that are drawn in its diagram. */
export const METEOGRAMS: Record<EnsembleField, { unit: string; thresholds: readonly Limit[] }> = {
  windSpeed: {
    unit: 'kts',
    thresholds: [
      { value: 25, signal: 'warn' },
      { value: 35, signal: 'danger' },
    ],
  },
  windGust: {
    unit: 'kts',
    thresholds: [
      { value: 35, signal: 'warn' },
      { value: 50, signal: 'danger' },
    ],
  },
  pressure: { unit: 'hPa', thresholds: [] },
};

const LABELS: Record<EnsembleField, Text> = {
  windSpeed: texts.windSpeed,
  windGust: texts.windGust,
  pressure: weatherNames.pressure,
};

/** Diagram of one field: a line for each member, their median, and bands for their spread. */
export function EnsembleMeteogram({ forecast, field }: { forecast: EnsembleForecast; field: EnsembleField }) {
  const t = useText();
  const { thin, rows, scale } = useMemo(() => {
    const thin = thinEnsembleTimes(forecast, field);
    const rows = ensemblePercentiles(thin, field);
    const { times } = forecast;
    const scale = ensembleScale(rows, field, [times[0] ?? 0, times.at(-1) ?? 0]);
    return { thin, rows, scale };
  }, [forecast, field]);
  const { plot } = scale;
  const places = useMemo(() => thin.times.map((timeMs) => plot.x(timeMs)), [thin, plot]);
  const [chosen, chartProps] = useChosenPlace(places, SIZE.width);
  if (rows.every((row) => row === null))
    return <Empty>{t(texts.fieldUnknown, { field: t(LABELS[field]) })}</Empty>;
  const row = chosen === null ? null : rows[chosen];

  return (
    <figure className={`${styles.meteogram} ${styles[field]}`}>
      <figcaption>
        {t(LABELS[field])} ({METEOGRAMS[field].unit})
      </figcaption>
      <svg
        className={`${chart.chart} ${chart.fitted}`}
        viewBox={`0 0 ${SIZE.width} ${SIZE.height}`}
        role="img"
        aria-label={t(LABELS[field])}
        {...chartProps}
      >
        <Curves forecast={thin} rows={rows} scale={scale} field={field} />
        {row && chosen !== null && (
          <g className={chart.cursor}>
            <path d={`M${places[chosen]} ${edgesOf(plot).top}V${edgesOf(plot).bottom}`} />
            <circle cx={places[chosen]} cy={plot.y(row.median)} r={4} />
          </g>
        )}
      </svg>
      <p className={styles.readout} aria-live="polite">
        {row ? <Readout row={row} unit={METEOGRAMS[field].unit} /> : t(texts.hover)}
      </p>
    </figure>
  );
}

interface DrawingProps {
  forecast: EnsembleForecast;
  rows: readonly (EnsembleStatsRow | null)[];
  scale: EnsembleScale;
  field: EnsembleField;
}

function Curves({ forecast, rows, scale: { plot, step, daysMs }, field }: DrawingProps) {
  const { x, y } = plot;
  const { times, members } = forecast;
  const placeOf = (i: number) => x(times[i] ?? 0);
  const band = (low: 'p10' | 'p25', high: 'p90' | 'p75') =>
    bandPath(rows.map((row, i) => row && [placeOf(i), y(row[low]), y(row[high])]));
  const memberPath = (values: readonly (number | null)[]) =>
    linePath(values.map((value, i) => [placeOf(i), value === null ? null : y(value)]));
  return (
    <>
      <ValueLines plot={plot} values={multiplesWithin(y.domain(), step)} />
      <DayLines plot={plot} daysMs={daysMs} nameOf={formatShortDay} />
      <LimitLines plot={plot} limits={METEOGRAMS[field].thresholds} />
      <path className={styles.outer} d={band('p10', 'p90')} />
      <path className={styles.inner} d={band('p25', 'p75')} />
      {members.map((member, i) => (
        <path key={i} className={styles.member} d={memberPath(member[field])} />
      ))}
      <path className={styles.median} d={memberPath(rows.map((row) => row?.median ?? null))} />
    </>
  );
}

function Readout({ row, unit }: { row: EnsembleStatsRow; unit: string }) {
  const t = useText();
  const language = useContentLanguage();
  const figure = (value: number) => formatNumber(value, 1);
  return (
    <>
      <b>
        {dayText(row.time, language)} {clockText(row.time)}
      </b>
      <span>
        {t(texts.median)} {figure(row.median)} {unit}
      </span>
      <span>
        P10–P90 {figure(row.p10)}–{figure(row.p90)}
      </span>
      <span>
        {t(texts.minMax)} {figure(row.min)}–{figure(row.max)}
      </span>
      <span>
        {t(texts.spread)} ±{figure((row.max - row.min) / 2)}
      </span>
    </>
  );
}
