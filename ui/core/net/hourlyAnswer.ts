import * as v from 'valibot';
import { type Figure, isPossible } from '../../../common/possible';

/** One list a series, as long as the list of times; null where the service has no value. */
export type Hourly = { time: string[] } & Record<string, (number | null)[] | string[] | undefined>;

const KNOTS_PER_KMH = 1 / 1.852;

export function seriesOf(hourly: Hourly, name: string): (number | null)[] {
  const series = name === 'time' ? undefined : (hourly[name] as (number | null)[] | undefined);
  return series ?? hourly.time.map(() => null);
}

/** Many points have a million values; checking each by a schema of its own would hold up the page. */
const Values = v.custom<(number | null)[]>(
  (list) => Array.isArray(list) && list.every((value) => value === null || typeof value === 'number'),
);
const Times = v.custom<string[]>(
  (list) => Array.isArray(list) && list.every((time) => typeof time === 'string'),
);

/** What a series tells, by the service's name for it, which the name of a model or member may follow. */
const FIGURES: readonly [name: RegExp, figure: Figure][] = [
  [/direction/, 'directionDeg'],
  [/^wind_?(speed|gusts)/, 'windKn'],
  [/^pressure_msl/, 'seaPressureHpa'],
  [/wave_height/, 'waveM'],
  [/wave_(peak_)?period/, 'wavePeriodS'],
  [/^ocean_current_velocity/, 'currentKn'],
  [/^sea_surface_temperature/, 'waterC'],
];

function withoutImpossible(name: string, series: (number | null)[]): (number | null)[] {
  const figure = FIGURES.find(([names]) => names.test(name))?.[1];
  if (!figure) return series;
  const isSound = (value: number | null) => value === null || isPossible(figure, value);
  return series.every(isSound) ? series : series.map((value) => (isSound(value) ? value : null));
}

/** The weather services' answer for one point. Speeds become knots: the marine service gives currents in km/h. */
export const HourlyAnswer = v.pipe(
  v.object({
    hourly: v.objectWithRest({ time: Times }, Values),
    hourly_units: v.optional(v.record(v.string(), v.string()), {}),
  }),
  v.transform(({ hourly, hourly_units: units }): Hourly => {
    const { time, ...lists } = hourly;
    const sound = Object.entries(lists).map(([name, series]) => {
      const inKnots =
        units[name] === 'km/h'
          ? series.map((speed) => (speed === null ? null : speed * KNOTS_PER_KMH))
          : series;
      return [name, withoutImpossible(name, inKnots)];
    });
    return { time, ...Object.fromEntries(sound) };
  }),
);

/** One point comes alone, several in a list. */
export const HourlyAnswers = v.pipe(
  v.unknown(),
  v.transform((body) => (Array.isArray(body) ? body : [body])),
  v.array(HourlyAnswer),
);
