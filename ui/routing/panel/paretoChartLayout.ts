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

/** Returns a linear scale that maps these values to the range from 0 to 1, with a margin at both ends. */
function scale(values: readonly number[], minSpan: number): (value: number) => number {
  const min = Math.min(...values);
  const max = Math.max(...values);
  const margin = 0.15 * Math.max(max - min, minSpan);
  return (value) => (value - min + margin) / (max - min + 2 * margin);
}

/** Positions of the route variants by duration and score. A point that would cover another is moved up and to the right. */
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
