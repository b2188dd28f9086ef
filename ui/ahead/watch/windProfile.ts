import { scaleLinear } from 'd3-scale';
import { linePath, type Plot } from '../../core/kit/chart/plot';
import type { PassageMoment } from '../../routing/passage/reckonPassage';

export const PROFILE_HEIGHT = 160;
const [LEFT, RIGHT, TOP, BOTTOM] = [24, 28, 16, 18];
/** So much above the danger limit is always drawn, or a breeze would look like a storm. */
const ABOVE_LIMIT_KN = 5;

/** The wind that the boat meets on her way; a line breaks off where nothing is known. */
export function windProfile(moments: readonly PassageMoment[], dangerKn: number, width: number) {
  const gustOrWind = ({ weather: { wind } }: PassageMoment) => wind?.value.gust ?? wind?.value.speed ?? 0;
  const times = [moments[0]?.timeMs ?? 0, moments.at(-1)?.timeMs ?? 0];
  const topKn = Math.max(dangerKn + ABOVE_LIMIT_KN, ...moments.map(gustOrWind));
  const plot: Plot = {
    x: scaleLinear(times, [LEFT, Math.max(LEFT, width - RIGHT)]),
    y: scaleLinear([0, topKn], [PROFILE_HEIGHT - BOTTOM, TOP]),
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

/** The hour with the strongest wind; the first one where none is known. */
export const strongestHour = (moments: readonly PassageMoment[]): number =>
  moments.reduce((most, { weather: { wind } }, i) => {
    const former = moments[most]?.weather.wind?.value.speed ?? -1;
    return (wind?.value.speed ?? -1) > former ? i : most;
  }, 0);
