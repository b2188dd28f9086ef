import type { AlertThresholds } from '../weather/alertThresholds';
import { passedLimits } from '../weather/passedLimits';
import type { LegWeatherSummary } from './legWeather';

export const LEG_CHART_HEIGHT = 150;
/** Room for the scale, the limits' names and the days. They stand in `.days` too. */
const [LEFT, RIGHT, TOP, BOTTOM] = [34, 30, 8, 24];
const COMFORT_PX = 6;

type Mark = 'good' | 'warn' | 'danger';
type Days = LegWeatherSummary['days'];

/** A line through what is known; it breaks off where nothing is. */
function lineThrough(points: readonly ({ x: number; y: number } | null)[]): string {
  return points
    .map((point, i) => point && `${points[i - 1] ? 'L' : 'M'}${point.x.toFixed(1)} ${point.y.toFixed(1)}`)
    .filter(Boolean)
    .join('');
}

const known = (values: readonly (number | null)[]) => values.filter((value) => value !== null);

/** The shapes of a leg's chart: wind in the colours of the sailor's limits, waves, pressure and comfort. */
export function legChart(days: Days, limits: AlertThresholds, width: number) {
  const [left, right, bottom] = [LEFT, Math.max(LEFT, width - RIGHT), LEG_CHART_HEIGHT - BOTTOM];
  const dayPx = (right - left) / days.length;
  const x = (index: number) => left + (index + 0.5) * dayPx;
  const y = (value: number, least: number, most: number) =>
    bottom - COMFORT_PX - ((value - least) / (most - least)) * (bottom - COMFORT_PX - TOP);
  const onLegs = days.map(({ onLeg }) => onLeg);
  const values = (key: 'windKn' | 'wavesM' | 'pressureHpa') => onLegs.map((day) => day[key]);
  const mostWind = Math.max(
    20,
    10 * Math.ceil(Math.max(...known(values('windKn')), limits.windSpeedWarn) / 10),
  );
  const mostWaves = Math.max(2, Math.ceil(Math.max(...known(values('wavesM')), 0)));
  const pressures = known(values('pressureHpa'));
  const [low, high] = [Math.min(...pressures), Math.max(...pressures)];
  const spread = low === high ? 5 : 0;
  const course = (all: readonly (number | null)[], least: number, most: number) =>
    all.map((value, i) => (value === null ? null : { x: x(i), y: y(value, least, most) }));
  const windSignal = (windKn: number): Mark => passedLimits({ windKn }, limits)[0]?.signal ?? 'good';
  const wind = course(values('windKn'), 0, mostWind);
  const dots = wind.flatMap((point, i) => {
    const windKn = onLegs[i]?.windKn;
    return point && windKn != null ? [{ ...point, windKn, signal: windSignal(windKn), day: i }] : [];
  });
  return {
    left,
    right,
    aboard: days.flatMap(({ met }, i) =>
      met ? [{ day: i, x: left + i * dayPx, y: TOP, width: dayPx, height: bottom - TOP }] : [],
    ),
    scale: [0, mostWind / 2, mostWind].map((value) => ({ y: y(value, 0, mostWind), text: String(value) })),
    limits: (
      [
        [limits.windSpeedWarn, 'warn'],
        [limits.windSpeedDanger, 'danger'],
      ] as const
    )
      .filter(([value]) => value <= mostWind)
      .map(([value, signal]) => ({ value, signal, y: y(value, 0, mostWind) })),
    wind: dots.slice(1).flatMap((to, i) => {
      const from = dots[i];
      if (!from || to.day - from.day > 1) return [];
      return [
        { day: to.day, d: lineThrough([from, to]), signal: windSignal(Math.max(from.windKn, to.windKn)) },
      ];
    }),
    dots,
    waves: lineThrough(course(values('wavesM'), 0, mostWaves)),
    pressure: lineThrough(course(values('pressureHpa'), low - spread, high + spread)),
    comfort: onLegs.flatMap(({ comfort }, i) => {
      if (comfort === null) return [];
      const signal: Mark = comfort <= 25 ? 'danger' : comfort <= 50 ? 'warn' : 'good';
      const bar = { x: x(i) - 0.325 * dayPx, y: bottom - COMFORT_PX + 2, width: 0.65 * dayPx, height: 4 };
      return [{ ...bar, signal, day: i }];
    }),
  };
}
