import { scaleLinear } from 'd3-scale';
import { linePath, type Plot, type Scale } from '../core/kit/chart/plot';
import type { AlertThresholds } from '../weather/alertThresholds';
import { reachedLimits } from '../weather/reachedLimits';
import type { LegWeatherSummary } from './legWeather';

export const LEG_CHART_HEIGHT = 150;
/** Room for the scale, the limits' names and the days. The class `.days` has the same left and right margins. */
const MARGIN = { left: 34, right: 30, top: 8, bottom: 24 };
/** Height of the strip of comfort bars at the foot. */
const COMFORT_PX = 6;

type Signal = 'good' | 'warn' | 'danger';
type Days = LegWeatherSummary['days'];

const withoutNull = (values: readonly (number | null)[]) => values.filter((value) => value !== null);

/**
 * The shapes of the diagram of a leg's weather, with a column for each day: wind in the colours of the sailor's limits, waves,
 * pressure, comfort, and a band on the days when the boat is on the leg.
 */
export function legChart(days: Days, limits: AlertThresholds, width: number) {
  const left = MARGIN.left;
  const top = MARGIN.top;
  const right = Math.max(left, width - MARGIN.right);
  const bottom = LEG_CHART_HEIGHT - MARGIN.bottom;
  const dayPx = (right - left) / days.length;
  const x = scaleLinear([-0.5, days.length - 0.5], [left, right]);
  const yScale = (domain: readonly [number, number]) => scaleLinear(domain, [bottom - COMFORT_PX, top]);
  const worstOfDays = days.map(({ onLeg }) => onLeg);
  const winds = worstOfDays.map(({ windKn }) => windKn);
  const waves = worstOfDays.map(({ wavesM }) => wavesM);
  const pressures = worstOfDays.map(({ pressureHpa }) => pressureHpa);
  const topKn = Math.max(20, 10 * Math.ceil(Math.max(...withoutNull(winds), limits.windSpeedWarn) / 10));
  const topM = Math.max(2, Math.ceil(Math.max(...withoutNull(waves), 0)));
  const lowestHpa = Math.min(...withoutNull(pressures));
  const highestHpa = Math.max(...withoutNull(pressures));
  const paddingHpa = lowestHpa === highestHpa ? 5 : 0; // centres a constant pressure
  const plot: Plot = { x, y: yScale([0, topKn]) };
  const line = (values: readonly (number | null)[], y: Scale) =>
    linePath(values.map((value, i) => [x(i), value === null ? null : y(value)]));
  const windSignal = (windKn: number): Signal => reachedLimits({ windKn }, limits)[0]?.signal ?? 'good';
  const dots = winds.flatMap((windKn, day) =>
    windKn === null ? [] : [{ day, x: x(day), y: plot.y(windKn), windKn, signal: windSignal(windKn) }],
  );
  return {
    plot,
    scaleKn: [0, topKn / 2, topKn],
    boatThere: days.flatMap(({ met }, day) =>
      met ? [{ day, x: left + day * dayPx, y: top, width: dayPx, height: bottom - top }] : [],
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
    waves: line(waves, yScale([0, topM])),
    pressure: line(pressures, yScale([lowestHpa - paddingHpa, highestHpa + paddingHpa])),
    comfort: worstOfDays.flatMap(({ comfort }, day) => {
      if (comfort === null) return [];
      const signal: Signal = comfort <= 25 ? 'danger' : comfort <= 50 ? 'warn' : 'good';
      const bar = { x: x(day) - 0.325 * dayPx, y: bottom - COMFORT_PX + 2, width: 0.65 * dayPx, height: 4 };
      return [{ ...bar, signal, day }];
    }),
  };
}
