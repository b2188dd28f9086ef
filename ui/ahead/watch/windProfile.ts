import { scaleLinear } from 'd3-scale';
import { linePath, type Plot } from '../../core/kit/chart/plot';
import type { PassageMoment } from '../../routing/passage/simulatePassage';

export const PROFILE_HEIGHT = 160;
const MARGIN = { left: 24, right: 28, top: 16, bottom: 18 };
/** The scale reaches at least this far above the danger limit, so that a breeze doesn't look like a storm. */
const ABOVE_LIMIT_KN = 5;

/** Scales and line paths of the chart of wind and gusts on the way. The lines have gaps where values are unknown. */
export function windProfile(moments: readonly PassageMoment[], dangerKn: number, width: number) {
  const gustOrWind = ({ weather: { wind } }: PassageMoment) => wind?.value.gust ?? wind?.value.speed ?? 0;
  const times = [moments[0]?.timeMs ?? 0, moments.at(-1)?.timeMs ?? 0];
  const topKn = Math.max(dangerKn + ABOVE_LIMIT_KN, ...moments.map(gustOrWind));
  const plot: Plot = {
    x: scaleLinear(times, [MARGIN.left, Math.max(MARGIN.left, width - MARGIN.right)]),
    y: scaleLinear([0, topKn], [PROFILE_HEIGHT - MARGIN.bottom, MARGIN.top]),
  };
  const line = (part: 'speed' | 'gust') =>
    linePath(
      moments.map(({ timeMs, weather }) => {
        const knots = weather.wind?.value[part] ?? null;
        return [plot.x(timeMs), knots === null ? null : plot.y(knots)];
      }),
    );
  return { plot, lines: { wind: line('speed'), gusts: line('gust') } };
}

/** Index of the hour with the strongest wind; 0 if no wind is known. */
export const strongestHourIndex = (moments: readonly PassageMoment[]): number => {
  const speeds = moments.map(({ weather }) => weather.wind?.value.speed ?? -1);
  return Math.max(0, speeds.indexOf(Math.max(...speeds)));
};
