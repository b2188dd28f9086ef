import { Button } from '@mantine/core';
import { ChartScatter } from 'lucide-react';
import { formatDaysHoursMinutes, formatEtaHours } from '../../core/i18n/durations';
import { useText } from '../../core/i18n/texts';
import { UNKNOWN } from '../../core/kit/Figures';
import kit from '../../core/kit/kit.module.css';
import { Section } from '../../core/kit/Panel';
import { Empty } from '../../core/kit/phases';
import type { ParetoEntry } from '../isochroneResult';
import styles from '../routing.module.css';
import { isochrone as texts } from '../texts';
import { useIsochroneRouting } from '../useIsochroneRouting';
import { Explanation } from '../words/Explanation';
import {
  meanScore,
  PARETO_CHART_HEIGHT,
  PARETO_CHART_PADDING,
  PARETO_CHART_WIDTH,
  paretoChartPoints,
} from './paretoChartLayout';
import { scoreText } from './scoreText';
import { Waits } from './Waits';

/** The trade-offs between time and comfort, to choose from. */
export function ParetoTab() {
  const t = useText();
  const result = useIsochroneRouting((s) => s.result);
  const showsAllRoutes = useIsochroneRouting((s) => s.showsAllRoutes);
  const { selectParetoRoute, showAllRoutes } = useIsochroneRouting.getState();
  if (!result || result.paretoFront.length === 0)
    return (
      <Empty icon={ChartScatter}>{t(result?.isPartialRoute ? texts.noParetoPartial : texts.noPareto)}</Empty>
    );
  const { paretoFront: front, selectedParetoIndex: selectedIndex } = result;
  const selected = front[selectedIndex];
  return (
    <div className={styles.stack}>
      <ParetoChart routes={front} selectedIndex={selectedIndex} onSelect={selectParetoRoute} />
      {front.some(({ route }) => route.seaUnknownHours) && (
        <span className={kit.note}>{t(texts.windScores)}</span>
      )}
      {front.length > 1 && (
        <Button
          aria-pressed={showsAllRoutes}
          variant={showsAllRoutes ? 'light' : 'default'}
          color="yellow"
          onClick={() => showAllRoutes(!showsAllRoutes)}
        >
          {t(texts.showAllRoutes)}
        </Button>
      )}
      {selected && (
        <Section title={t(texts.paretoSelectedRoute)}>
          <Waits route={selected.route} />
          <table className={styles.rows}>
            <tbody>
              {[
                [t(texts.duration), formatDaysHoursMinutes(selected.timeHours)],
                [t(texts.safetyScore), scoreText(selected.route, 'safetyScore', t)],
                [t(texts.comfortScore), scoreText(selected.route, 'comfortScore', t)],
                [t(texts.distanceNm), `${selected.route.totalDistanceNm.toFixed(0)} NM`],
              ].map(([label, value]) => (
                <tr key={label}>
                  <th scope="row">{label}</th>
                  <td>{value ?? UNKNOWN}</td>
                </tr>
              ))}
            </tbody>
          </table>
          {selected.isKneePoint && <p className={kit.note}>{t(texts.paretoKneeExplain)}</p>}
        </Section>
      )}
      <Explanation part="pareto" result={result} />
    </div>
  );
}

interface ParetoChartProps {
  routes: readonly ParetoEntry[];
  /** -1 for none. */
  selectedIndex: number;
  onSelect: (index: number) => void;
}

const SELECTED = 'var(--selected)';
const GREY = 'var(--soft)';
const KNEE = 'var(--chosen)';

export function ParetoChart({ routes, selectedIndex, onSelect }: ParetoChartProps) {
  const t = useText();
  if (routes.length === 0) return null;
  const points = paretoChartPoints(routes);
  const { top, left, right, bottom } = PARETO_CHART_PADDING;
  const [end, ground] = [PARETO_CHART_WIDTH - right, PARETO_CHART_HEIGHT - bottom];
  const hours = routes.map(({ timeHours }) => timeHours);
  const scores = routes.map(meanScore);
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
            d={`M${left} ${top + share * (ground - top)}H${end}`}
            stroke="var(--line)"
            strokeWidth={0.5}
            strokeDasharray="2 2"
          />
        ))}
        {points.length > 1 && (
          <>
            <polygon
              points={`${line} ${points.at(-1)?.x},${ground} ${points[0]?.x},${ground}`}
              fill={SELECTED}
              opacity={0.08}
            />
            <polyline points={line} fill="none" stroke={SELECTED} opacity={0.5} />
          </>
        )}
        {points.map(({ x, y }, i) => {
          const route = routes[i] as ParetoEntry;
          const isSelected = i === selectedIndex;
          const colour = isSelected ? SELECTED : route.isKneePoint ? KNEE : GREY;
          const time = formatEtaHours(route.timeHours);
          const name = t(texts.paretoVariant, { number: i + 1, time, score: meanScore(route).toFixed(0) });
          return (
            <g key={i}>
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
                aria-label={name}
                aria-pressed={isSelected}
                onClick={() => onSelect(i)}
                onKeyDown={({ key }) => key === 'Enter' && onSelect(i)}
              />
            </g>
          );
        })}
        <text x={left} y={ground + 7}>
          {formatEtaHours(Math.min(...hours))}
        </text>
        <text x={end} y={ground + 7} textAnchor="end">
          {formatEtaHours(Math.max(...hours))}
        </text>
        <text x={(left + end) / 2} y={ground + 14} textAnchor="middle">
          {t(texts.paretoAxisTime)}
        </text>
        <text x={left - 3} y={top + 4} textAnchor="end">
          {Math.max(...scores).toFixed(0)}
        </text>
        <text x={left - 3} y={ground} textAnchor="end">
          {Math.min(...scores).toFixed(0)}
        </text>
        <text transform={`translate(7 ${(top + ground) / 2}) rotate(-90)`} textAnchor="middle">
          {t(texts.paretoAxisScore)}
        </text>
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
