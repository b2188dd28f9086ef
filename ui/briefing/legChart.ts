import { scaleLinear } from 'd3-scale';
import { linePath, type Plot, type Scale } from '../core/kit/chart/plot';
import type { AlertThresholds } from '../weather/alertThresholds';
import { reachedLimits } from '../weather/reachedLimits';
import type { LegWeatherSummary } from './legWeather';

export const LEG_CHART_HEIGHT = 150;
/** Room for the scale, the limits' names and the days. They stand in `.days` too. */
const [LEFT, RIGHT, TOP, BOTTOM] = [34, 30, 8, 24];
const COMFORT_PX = 6;

type Mark = 'good' | 'warn' | 'danger';
type Days = LegWeatherSummary['days'];

const withoutNull = (values: readonly (number | null)[]) => values.filter((value) => value !== null);

/** The shapes of a leg's chart: wind in the colours of the sailor's limits, waves, pressure and comfort. */
export function legChart(days: Days, limits: AlertThresholds, width: number) {
  const [left, right, bottom] = [LEFT, Math.max(LEFT, width - RIGHT), LEG_CHART_HEIGHT - BOTTOM];
  const dayPx = (right - left) / days.length;
  const x = scaleLinear([-0.5, days.length - 0.5], [left, right]);
  const up = (domain: readonly [number, number]) => scaleLinear(domain, [bottom - COMFORT_PX, TOP]);
  const onLegs = days.map(({ onLeg }) => onLeg);
  const values = (key: 'windKn' | 'wavesM' | 'pressureHpa') => onLegs.map((day) => day[key]);
  const mostWind = Math.max(
    20,
    10 * Math.ceil(Math.max(...withoutNull(values('windKn')), limits.windSpeedWarn) / 10),
  );
  const mostWaves = Math.max(2, Math.ceil(Math.max(...withoutNull(values('wavesM')), 0)));
  const pressures = withoutNull(values('pressureHpa'));
  const [low, high] = [Math.min(...pressures), Math.max(...pressures)];
  const spread = low === high ? 5 : 0;
  const plot: Plot = { x, y: up([0, mostWind]) };
  const line = (all: readonly (number | null)[], y: Scale) =>
    linePath(all.map((value, i) => [x(i), value === null ? null : y(value)]));
  const windSignal = (windKn: number): Mark => reachedLimits({ windKn }, limits)[0]?.signal ?? 'good';
  const dots = onLegs.flatMap(({ windKn }, day) =>
    windKn === null ? [] : [{ day, x: x(day), y: plot.y(windKn), windKn, signal: windSignal(windKn) }],
  );
  return {
    plot,
    scaleKn: [0, mostWind / 2, mostWind],
    aboard: days.flatMap(({ met }, i) =>
      met ? [{ day: i, x: left + i * dayPx, y: TOP, width: dayPx, height: bottom - TOP }] : [],
    ),
    wind: dots.slice(1).flatMap((to, i) => {
      const from = dots[i];
      if (!from || to.day - from.day > 1) return [];
      return [
        {
          day: to.day,
          d: linePath([from, to].map((dot) => [dot.x, dot.y])),
          signal: windSignal(Math.max(from.windKn, to.windKn)),
        },
      ];
    }),
    dots,
    waves: line(values('wavesM'), up([0, mostWaves])),
    pressure: line(values('pressureHpa'), up([low - spread, high + spread])),
    comfort: onLegs.flatMap(({ comfort }, i) => {
      if (comfort === null) return [];
      const signal: Mark = comfort <= 25 ? 'danger' : comfort <= 50 ? 'warn' : 'good';
      const bar = { x: x(i) - 0.325 * dayPx, y: bottom - COMFORT_PX + 2, width: 0.65 * dayPx, height: 4 };
      return [{ ...bar, signal, day: i }];
    }),
  };
}
