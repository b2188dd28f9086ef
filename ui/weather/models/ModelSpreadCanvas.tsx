import { useMemo } from 'react';
import { formatShortDay } from '../../core/i18n/format';
import { useText } from '../../core/i18n/texts';
import { pathOf, stretches } from '../ensemble/meteogramScale';
import { comparedModel } from './comparedModels';
import type { ModelComparison } from './modelComparison';
import type { ModelSpreadRow } from './modelSpread';
import styles from './models.module.css';

const HOURS = 72;
const PLOT = { width: 440, height: 84, left: 36, right: 432, top: 6, bottom: 64 };

interface ModelSpreadCanvasProps {
  title: string;
  comparison: ModelComparison;
  spreads: readonly ModelSpreadRow[];
  field: 'windSpeed' | 'pressure';
  /** The place in the list of times; -1 when it isn't there. */
  currentHour: number;
}

/** One line a model over the next three days, and the band between them. */
export function ModelSpreadCanvas(props: ModelSpreadCanvasProps) {
  const { title, comparison, spreads, field, currentHour } = props;
  useText(); // the days are written anew in another language
  const { rows, low, high } = useMemo(() => {
    const rows = spreads
      .slice(0, HOURS)
      .map((row) => ({ time: row.time, stats: field === 'windSpeed' ? row.wind : row.pressure }));
    const known = rows.flatMap(({ stats }) => stats ?? []);
    const [min, max] = [Math.min(...known.map((s) => s.min)), Math.max(...known.map((s) => s.max))];
    const pad = (max - min) * 0.1 || 1;
    return { rows, low: min - pad, high: max + pad };
  }, [spreads, field]);
  if (!Number.isFinite(low)) return null;
  const x = (hour: number) => PLOT.left + (hour * (PLOT.right - PLOT.left)) / (rows.length - 1);
  const y = (value: number) => PLOT.bottom - ((value - low) / (high - low)) * (PLOT.bottom - PLOT.top);
  const edge = (of: 'min' | 'max') =>
    stretches(
      rows.map(({ stats }) => stats),
      (stats, hour) => [x(hour), y(stats[of])],
    );
  const below = edge('min');
  const band = edge('max').map((above, i) => `${pathOf([...above, ...(below[i] ?? []).toReversed()])}Z`);
  const marks = [Math.ceil(low), Math.floor(high)].filter((value, i, all) => all.indexOf(value) === i);
  return (
    <figure className={styles.drawing}>
      <figcaption>{title}</figcaption>
      <svg viewBox={`0 0 ${PLOT.width} ${PLOT.height}`} role="img" aria-label={title}>
        {marks.map((value) => (
          <g key={value}>
            <path className={styles.line} d={`M${PLOT.left} ${y(value)}H${PLOT.right}`} />
            <text x={PLOT.left - 4} y={y(value) + 4} textAnchor="end">
              {value}
            </text>
          </g>
        ))}
        {rows.map(({ time }, hour) =>
          hour % 24 === 0 ? (
            <text key={time} x={x(hour)} y={PLOT.bottom + 16}>
              {formatShortDay(time)}
            </text>
          ) : null,
        )}
        <path className={styles.band} d={band.join('')} />
        {comparison.models.map((model) => (
          <path
            key={model.modelId}
            stroke={comparedModel(model.modelId)?.colour ?? 'var(--text)'}
            d={stretches(model[field].slice(0, rows.length), (value, hour) => [x(hour), y(value)])
              .map(pathOf)
              .join('')}
          />
        ))}
        {currentHour >= 0 && currentHour < rows.length && (
          <path className={styles.now} d={`M${x(currentHour)} ${PLOT.top}V${PLOT.bottom}`} />
        )}
      </svg>
    </figure>
  );
}
