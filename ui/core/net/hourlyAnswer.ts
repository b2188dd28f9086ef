import * as v from 'valibot';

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

/** The weather services' answer for one point. Speeds become knots: the marine service gives currents in km/h. */
export const HourlyAnswer = v.pipe(
  v.object({
    hourly: v.objectWithRest({ time: Times }, Values),
    hourly_units: v.optional(v.record(v.string(), v.string()), {}),
  }),
  v.transform(({ hourly, hourly_units: units }): Hourly => {
    const inKnots = Object.entries(hourly).map(([name, series]) => [
      name,
      units[name] === 'km/h'
        ? (series as (number | null)[]).map((speed) => (speed === null ? null : speed * KNOTS_PER_KMH))
        : series,
    ]);
    return Object.fromEntries(inKnots);
  }),
);

/** One point comes alone, several in a list. */
export const HourlyAnswers = v.pipe(
  v.unknown(),
  v.transform((body) => (Array.isArray(body) ? body : [body])),
  v.array(HourlyAnswer),
);
