import { formatEtaHours } from '../../core/i18n/durations';
import { useText } from '../../core/i18n/texts';
import kit from '../../core/kit/kit.module.css';
import type { ParetoEntry } from '../isochroneResult';
import styles from '../routing.module.css';
import { isochrone as texts } from '../texts';
import {
  type ChartPoint,
  meanScore,
  PARETO_CHART_HEIGHT,
  PARETO_CHART_PADDING,
  PARETO_CHART_WIDTH,
  paretoChartPoints,
} from './paretoChartLayout';

interface ParetoChartProps {
  routes: readonly ParetoEntry[];
  /** -1 for none. */
  selectedIndex: number;
  onSelect: (index: number) => void;
}

const SELECTED = 'var(--selected)';
const GREY = 'var(--soft)';
/** Colour of the knee point: the variant that is the best compromise between duration and score. */
const KNEE = 'var(--chosen)';

const { top: TOP, left: LEFT } = PARETO_CHART_PADDING;
const RIGHT = PARETO_CHART_WIDTH - PARETO_CHART_PADDING.right;
const BOTTOM = PARETO_CHART_HEIGHT - PARETO_CHART_PADDING.bottom;

/** Draws the route variants as points to select, by duration and mean score. */
export function ParetoChart({ routes, selectedIndex, onSelect }: ParetoChartProps) {
  const t = useText();
  if (routes.length === 0) return null;
  const points = paretoChartPoints(routes);
  const line = points.map(({ x, y }) => `${x},${y}`).join(' ');
  return (
    <div className={styles.paretoChart}>
      <div className={styles.paretoHead}>
        <b>{t(texts.paretoTitle)}</b>
        <span className={kit.note}>{t(texts.paretoRoutes, { count: routes.length })}</span>
      </div>
      <svg
        className={styles.pareto}
        viewBox={`0 0 ${PARETO_CHART_WIDTH} ${PARETO_CHART_HEIGHT}`}
        fontSize={5}
      >
        <title>{t(texts.paretoTitle)}</title>
        {[0.25, 0.5, 0.75].map((share) => (
          <path
            key={share}
            d={`M${LEFT} ${TOP + share * (BOTTOM - TOP)}H${RIGHT}`}
            stroke="var(--line)"
            strokeWidth={0.5}
            strokeDasharray="2 2"
          />
        ))}
        {points.length > 1 && (
          <>
            <polygon
              points={`${line} ${points.at(-1)?.x},${BOTTOM} ${points[0]?.x},${BOTTOM}`}
              fill={SELECTED}
              opacity={0.08}
            />
            <polyline points={line} fill="none" stroke={SELECTED} opacity={0.5} />
          </>
        )}
        {points.map((point, i) => (
          <ParetoPoint
            key={i}
            point={point}
            route={routes[i] as ParetoEntry}
            number={i + 1}
            isSelected={i === selectedIndex}
            onSelect={() => onSelect(i)}
          />
        ))}
        <AxisLabels routes={routes} />
      </svg>
      <div className={`${styles.chips} ${kit.note}`}>
        <span>
          <span className={styles.dot} style={{ background: KNEE }} />
          {t(texts.paretoKnee)}
        </span>
        <span>
          <span className={styles.dot} style={{ background: SELECTED }} />
          {t(texts.paretoSelected)}
        </span>
      </div>
    </div>
  );
}

interface ParetoPointProps {
  point: ChartPoint;
  route: ParetoEntry;
  number: number;
  isSelected: boolean;
  onSelect: () => void;
}

function ParetoPoint({ point: { x, y }, route, number, isSelected, onSelect }: ParetoPointProps) {
  const t = useText();
  const colour = isSelected ? SELECTED : route.isKneePoint ? KNEE : GREY;
  const time = formatEtaHours(route.timeHours);
  return (
    <g>
      {route.isKneePoint && (
        <circle cx={x} cy={y} r={5.5} fill="none" stroke={KNEE} strokeDasharray="2 1.5" />
      )}
      {isSelected && <circle cx={x} cy={y} r={5.5} fill="none" stroke={SELECTED} />}
      <circle cx={x} cy={y} r={isSelected ? 3.5 : route.isKneePoint ? 3 : 2.5} fill={colour} />
      <text x={x} y={y - 7.5} textAnchor="middle" style={{ fill: colour }}>
        {time}
      </text>
      {/* biome-ignore lint/a11y/useSemanticElements: a drawing has no buttons of its own */}
      <circle
        cx={x}
        cy={y}
        r={10}
        fill="transparent"
        role="button"
        tabIndex={0}
        aria-label={t(texts.paretoVariant, { number, time, score: meanScore(route).toFixed(0) })}
        aria-pressed={isSelected}
        onClick={onSelect}
        onKeyDown={({ key }) => key === 'Enter' && onSelect()}
      />
    </g>
  );
}

/** The names of the axes, with the lowest and the highest value. */
function AxisLabels({ routes }: { routes: readonly ParetoEntry[] }) {
  const t = useText();
  const hours = routes.map(({ timeHours }) => timeHours);
  const scores = routes.map(meanScore);
  return (
    <>
      <text x={LEFT} y={BOTTOM + 7}>
        {formatEtaHours(Math.min(...hours))}
      </text>
      <text x={RIGHT} y={BOTTOM + 7} textAnchor="end">
        {formatEtaHours(Math.max(...hours))}
      </text>
      <text x={(LEFT + RIGHT) / 2} y={BOTTOM + 14} textAnchor="middle">
        {t(texts.paretoAxisTime)}
      </text>
      <text x={LEFT - 3} y={TOP + 4} textAnchor="end">
        {Math.max(...scores).toFixed(0)}
      </text>
      <text x={LEFT - 3} y={BOTTOM} textAnchor="end">
        {Math.min(...scores).toFixed(0)}
      </text>
      <text transform={`translate(7 ${(TOP + BOTTOM) / 2}) rotate(-90)`} textAnchor="middle">
        {t(texts.paretoAxisScore)}
      </text>
    </>
  );
}
