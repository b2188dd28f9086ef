import type { ParetoEntry } from '../isochroneResult';

export const PARETO_CHART_WIDTH = 240;
export const PARETO_CHART_HEIGHT = 110;
export const PARETO_CHART_PADDING = { top: 10, right: 10, bottom: 20, left: 24 };
const PARETO_MIN_POINT_GAP = 18;

const PLOT = {
  width: PARETO_CHART_WIDTH - PARETO_CHART_PADDING.left - PARETO_CHART_PADDING.right,
  height: PARETO_CHART_HEIGHT - PARETO_CHART_PADDING.top - PARETO_CHART_PADDING.bottom,
};

export interface ChartPoint {
  x: number;
  y: number;
}

export const meanScore = ({ safetyScore, comfortScore }: Pick<ParetoEntry, 'safetyScore' | 'comfortScore'>) =>
  (safetyScore + comfortScore) / 2;

/** Where a value stands between the least and the most, with room beside both. */
function scale(values: readonly number[], leastSpan: number): (value: number) => number {
  const [least, most] = [Math.min(...values), Math.max(...values)];
  const room = 0.15 * Math.max(most - least, leastSpan);
  return (value) => (value - least + room) / (most - least + 2 * room);
}

/** The trade-offs by time and score. One that would cover another moves up and to the right. */
export function paretoChartPoints(
  routes: readonly Pick<ParetoEntry, 'timeHours' | 'safetyScore' | 'comfortScore'>[],
): ChartPoint[] {
  const { left, top } = PARETO_CHART_PADDING;
  const along = scale(
    routes.map(({ timeHours }) => timeHours),
    0.5,
  );
  const up = scale(routes.map(meanScore), 2);
  const placed: ChartPoint[] = [];
  for (const route of routes) {
    const point = {
      x: left + along(route.timeHours) * PLOT.width,
      y: top + (1 - up(meanScore(route))) * PLOT.height,
    };
    for (const other of placed) {
      const step = (PARETO_MIN_POINT_GAP - Math.hypot(point.x - other.x, point.y - other.y)) * Math.SQRT1_2;
      if (step <= 0) continue;
      point.x = Math.min(left + PLOT.width - 4, point.x + step);
      point.y = Math.max(top + 4, point.y - step);
    }
    placed.push(point);
  }
  return placed;
}
