import { type KeyboardEvent, type PointerEvent, useMemo, useState } from 'react';
import { formatNumber, formatShortDay } from '../../core/i18n/format';
import { useContentLanguage } from '../../core/i18n/language';
import { type Text, useText } from '../../core/i18n/texts';
import { clockText, dayText } from '../../core/i18n/times';
import { Empty } from '../../core/kit/phases';
import styles from './ensemble.module.css';
import {
  type EnsembleField,
  type EnsembleForecast,
  type EnsembleStatsRow,
  ensemblePercentiles,
  thinEnsembleTimes,
} from './ensembleForecast';
import { type EnsembleScale, ensembleScale, PLOT, pathOf, stretches } from './meteogramScale';
import { ensemble as texts } from './texts';

interface Threshold {
  value: number;
  signal: 'warn' | 'danger';
}

/** What is drawn of an ensemble: its colour, and the values that a sailor wants to see passed. */
export const METEOGRAMS: Record<EnsembleField, { unit: string; thresholds: readonly Threshold[] }> = {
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
  pressure: texts.pressure,
};

/** The course of one value in all members, with their middle and their spread. */
export function EnsembleMeteogram({ forecast, field }: { forecast: EnsembleForecast; field: EnsembleField }) {
  const t = useText();
  const { thin, rows, scale } = useMemo(() => {
    const thin = thinEnsembleTimes(forecast, field);
    const rows = ensemblePercentiles(thin, field);
    const { times } = forecast;
    const scale = ensembleScale(thin.times, rows, field, [times[0] ?? 0, times.at(-1) ?? 0]);
    return { thin, rows, scale };
  }, [forecast, field]);
  const [chosen, setChosen] = useState<number | null>(null);
  if (rows.every((row) => row === null))
    return <Empty>{t(texts.fieldUnknown, { field: t(LABELS[field]) })}</Empty>;
  const row = chosen === null ? null : rows[chosen];

  const onPointer = (event: PointerEvent<SVGSVGElement>) => {
    const { left, width } = event.currentTarget.getBoundingClientRect();
    setChosen(scale.indexAt(((event.clientX - left) / width) * PLOT.width));
  };
  const onKey = (event: KeyboardEvent) => {
    const step = { ArrowRight: 1, ArrowLeft: -1 }[event.key];
    if (!step) return;
    event.preventDefault();
    setChosen(Math.max(0, Math.min(rows.length - 1, (chosen ?? -1) + step)));
  };
  return (
    <figure className={`${styles.meteogram} ${styles[field]}`}>
      <figcaption>
        {t(LABELS[field])} ({METEOGRAMS[field].unit})
      </figcaption>
      <svg
        viewBox={`0 0 ${PLOT.width} ${PLOT.height}`}
        role="img"
        aria-label={t(LABELS[field])}
        // biome-ignore lint/a11y/noNoninteractiveTabindex: the arrow keys go from hour to hour
        tabIndex={0}
        onKeyDown={onKey}
        onPointerMove={onPointer}
        onPointerDown={onPointer}
        onPointerLeave={() => setChosen(null)}
      >
        <Drawing forecast={thin} rows={rows} scale={scale} field={field} />
        {row && chosen !== null && (
          <g className={styles.cursor}>
            <path d={`M${scale.x(chosen)} ${PLOT.top}V${PLOT.bottom}`} />
            <circle cx={scale.x(chosen)} cy={scale.y(row.median)} r={4} />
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

function Drawing({ forecast, rows, scale, field }: DrawingProps) {
  const { x, y, lines, days, isInside } = scale;
  const line = (of: (row: EnsembleStatsRow) => number) => stretches(rows, (row, i) => [x(i), y(of(row))]);
  const band = (upper: (row: EnsembleStatsRow) => number, lower: (row: EnsembleStatsRow) => number) => {
    const below = line(lower);
    return line(upper).map((above, i) => `${pathOf([...above, ...(below[i] ?? []).toReversed()])}Z`);
  };
  return (
    <>
      {lines.map((value) => (
        <g key={value}>
          <path className={styles.line} d={`M${PLOT.left} ${y(value)}H${PLOT.right}`} />
          <text textAnchor="end" x={PLOT.left - 6} y={y(value) + 4}>
            {value}
          </text>
        </g>
      ))}
      {days.map(({ at, timeMs }) => (
        <g key={at}>
          <path className={styles.day} d={`M${at} ${PLOT.top}V${PLOT.bottom}`} />
          <text x={at} y={PLOT.bottom + 16}>
            {formatShortDay(timeMs)}
          </text>
        </g>
      ))}
      {METEOGRAMS[field].thresholds
        .filter(({ value }) => isInside(value))
        .map(({ value, signal }) => (
          <g key={value} style={{ '--limit': `var(--${signal})` } as object}>
            <path className={styles.limit} d={`M${PLOT.left} ${y(value)}H${PLOT.right}`} />
            <text className={styles.limitText} textAnchor="end" x={PLOT.right} y={y(value) - 4}>
              {value}kt
            </text>
          </g>
        ))}
      <path
        className={styles.outer}
        d={band(
          (r) => r.p90,
          (r) => r.p10,
        ).join('')}
      />
      <path
        className={styles.inner}
        d={band(
          (r) => r.p75,
          (r) => r.p25,
        ).join('')}
      />
      {forecast.members.map((member, i) => (
        <path
          key={i}
          className={styles.member}
          d={stretches(member[field], (value, at) => [x(at), y(value)])
            .map(pathOf)
            .join('')}
        />
      ))}
      <path
        className={styles.median}
        d={line((r) => r.median)
          .map(pathOf)
          .join('')}
      />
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
