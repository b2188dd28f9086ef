import { DAY_MS } from '../../../common/utcTime';
import type { PassageMoment } from '../../routing/passage/reckonPassage';
import type { AlertThresholds } from '../../weather/alertThresholds';

export const PROFILE_HEIGHT = 160;
const [LEFT, RIGHT, TOP, BOTTOM] = [24, 28, 16, 18];
/** So much above the danger limit is always drawn, or a breeze would look like a storm. */
const ABOVE_LIMIT_KN = 5;
const STEP_KN = 10;

/** The wind that the boat meets on her way, in pixels; a line breaks off where nothing is known. */
export function windProfile(
  moments: readonly PassageMoment[],
  { windSpeedWarn, windSpeedDanger }: AlertThresholds,
  width: number,
) {
  const [left, right, bottom] = [LEFT, Math.max(LEFT, width - RIGHT), PROFILE_HEIGHT - BOTTOM];
  const [first, last] = [moments[0]?.timeMs ?? 0, moments.at(-1)?.timeMs ?? 0];
  const gustOrWind = ({ weather: { wind } }: PassageMoment) => wind?.value.gust ?? wind?.value.speed ?? 0;
  const topKn = Math.max(windSpeedDanger + ABOVE_LIMIT_KN, ...moments.map(gustOrWind));
  const x = (timeMs: number) => left + ((timeMs - first) / (last - first || 1)) * (right - left);
  const y = (knots: number) => bottom - (knots / topKn) * (bottom - TOP);
  const line = (part: 'speed' | 'gust') =>
    moments
      .map(({ timeMs, weather }, i) => {
        const knots = weather.wind?.value[part] ?? null;
        if (knots === null) return '';
        const isBegun = (moments[i - 1]?.weather.wind?.value[part] ?? null) !== null;
        return `${isBegun ? 'L' : 'M'}${x(timeMs).toFixed(1)} ${y(knots).toFixed(1)}`;
      })
      .join('');
  const firstDay = Math.ceil(first / DAY_MS) * DAY_MS;
  return {
    ...{ left, right, top: TOP, bottom, x },
    lines: { wind: line('speed'), gusts: line('gust') },
    scale: Array.from({ length: Math.floor(topKn / STEP_KN) + 1 }, (_, i) => ({
      y: y(i * STEP_KN),
      knots: i * STEP_KN,
    })),
    days: Array.from(
      { length: Math.max(0, Math.floor((last - firstDay) / DAY_MS) + 1) },
      (_, i) => firstDay + i * DAY_MS,
    ),
    limits: [
      { y: y(windSpeedWarn), knots: windSpeedWarn, signal: 'warn' },
      { y: y(windSpeedDanger), knots: windSpeedDanger, signal: 'danger' },
    ],
  };
}

/** The hour with the strongest wind; the first one where none is known. */
export const strongestHour = (moments: readonly PassageMoment[]): number =>
  moments.reduce((most, { weather: { wind } }, i) => {
    const former = moments[most]?.weather.wind?.value.speed ?? -1;
    return (wind?.value.speed ?? -1) > former ? i : most;
  }, 0);
