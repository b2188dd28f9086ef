/*
 * Draws wind speed or pressure of several models over the first hours of a comparison as an SVG.
 * The statistics of each hour set the vertical scale and the band, while the lines come from the
 * models' own series. Both are placed by their index, so `spreads` and the series must start at
 * the same hour. The shown hour gets a line only if it lies within the drawn hours.
 */
import { scaleLinear } from 'd3-scale';
import { useMemo } from 'react';
import { formatShortDay } from '../../core/i18n/format';
import { useText } from '../../core/i18n/texts';
import chart from '../../core/kit/chart/chart.module.css';
import { MomentLine, ValueLines } from '../../core/kit/chart/chartParts';
import { bandPath, linePath, type Plot } from '../../core/kit/chart/plot';
import { comparedModel } from './comparedModels';
import type { ModelComparison } from './modelComparison';
import type { ModelSpreadRow } from './modelSpread';
import styles from './models.module.css';

const HOURS = 72;
const WIDTH = 440;
const HEIGHT = 84;
const LEFT = 36;
const RIGHT = 432;
const TOP = 6;
/**
 * Vertical positions grow downwards in SVG, so the lowest value is drawn at `BOTTOM`. The days'
 * names stand 16 below it, at 80, which still fits into `HEIGHT`.
 */
const BOTTOM = 64;

interface ModelSpreadCanvasProps {
  title: string;
  comparison: ModelComparison;
  spreads: readonly ModelSpreadRow[];
  field: 'windSpeed' | 'pressure';
  /** Index of the shown hour in `comparison.times`; -1 if it isn't there. */
  currentHour: number;
}

/** Diagram of today and the next two days with a line for each model, and a band between the highest and the lowest. */
export function ModelSpreadCanvas(props: ModelSpreadCanvasProps) {
  const { title, comparison, spreads, field, currentHour } = props;
  useText(); // renders the days again when the language changes
  const { rows, low, high } = useMemo(() => {
    const rows = spreads
      .slice(0, HOURS)
      .map((row) => ({ time: row.time, stats: field === 'windSpeed' ? row.wind : row.pressure }));
    // Hours without statistics are left out for the limits only; `rows` keeps them, so that an
    // index still stands for its hour.
    const statsOfHours = rows.flatMap(({ stats }) => stats ?? []);
    const min = Math.min(...statsOfHours.map((s) => s.min));
    const max = Math.max(...statsOfHours.map((s) => s.max));
    // Leaves a tenth of the range free at both ends: values from 10 to 30 give a scale from 8 to
    // 32. If all values are equal the range is 0, and 1 is used so that the scale keeps a height.
    const pad = (max - min) * 0.1 || 1;
    return { rows, low: min - pad, high: max + pad };
  }, [spreads, field]);
  // Without any statistics the minimum is Infinity, and `low` with it, so there is nothing to
  // draw. The check comes after the hooks, which React needs to run in the same order at each
  // render.
  if (!Number.isFinite(low)) return null;
  // The time axis of this diagram counts hours, not milliseconds.
  const plot: Plot = {
    x: scaleLinear([0, rows.length - 1], [LEFT, RIGHT]),
    y: scaleLinear([low, high], [BOTTOM, TOP]),
  };
  const { x, y } = plot;
  // An hour without statistics passes null instead of being dropped, so the hours after it keep
  // their places.
  const band = bandPath(rows.map(({ stats }, hour) => stats && [x(hour), y(stats.min), y(stats.max)]));
  // Whole numbers just inside the scale. Both can be the same, as 10 is for a scale from 9.74 to
  // 10.46; the set then leaves a single mark.
  const marks = [...new Set([Math.ceil(low), Math.floor(high)])];
  return (
    <figure className={styles.drawing}>
      <figcaption>{title}</figcaption>
      <svg
        className={`${chart.chart} ${chart.fitted}`}
        viewBox={`0 0 ${WIDTH} ${HEIGHT}`}
        role="img"
        aria-label={title}
      >
        <ValueLines plot={plot} values={marks} />
        {rows.map(({ time }, hour) =>
          hour % 24 === 0 ? (
            <text key={time} x={x(hour)} y={BOTTOM + 16}>
              {formatShortDay(time)}
            </text>
          ) : null,
        )}
        <path className={styles.band} d={band} />
        {comparison.models.map((model) => (
          <path
            key={model.modelId}
            className={styles.model}
            stroke={comparedModel(model.modelId)?.colour ?? 'var(--text)'}
            d={linePath(
              model[field]
                .slice(0, rows.length)
                .map((value, hour) => [x(hour), value === null ? null : y(value)]),
            )}
          />
        ))}
        {currentHour >= 0 && currentHour < rows.length && <MomentLine plot={plot} timeMs={currentHour} />}
      </svg>
    </figure>
  );
}
