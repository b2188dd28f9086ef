import * as v from 'valibot';
import { type Figure, isPossible } from '../../../common/possible';
import { haversineNm } from '../../../common/sphere';
import { DAY_MS, HOUR_MS, utcMs } from '../../../common/utcTime';

/** Hourly series by the service's names for them, all as long as `time`. Null where the service has no value. */
export type Hourly = { time: string[] } & Record<string, (number | null)[] | string[] | undefined>;

const KNOTS_PER_KMH = 1 / 1.852;

/**
 * When a forecast was made: when it was fetched, or earlier if its hours begin before the day that was asked for. A service whose
 * models stand still goes on sending their last run.
 */
export function madeAtMs({ time: [first] }: Hourly, fetchedAt: number, pastDays: number): number {
  // Fetched shortly after midnight, it can have been made for the day before.
  const firstDayMs = (Math.floor((fetchedAt - HOUR_MS) / DAY_MS) - pastDays) * DAY_MS;
  return fetchedAt - Math.max(0, first === undefined ? 0 : firstDayMs - utcMs(first));
}

/** One series; all null if the response doesn't have it. */
export function seriesOf(hourly: Hourly, name: string): (number | null)[] {
  const series = name === 'time' ? undefined : (hourly[name] as (number | null)[] | undefined);
  return series ?? hourly.time.map(() => null);
}

/**
 * Checked by a plain function, because a response for many points has a million values, and a schema for each value would block
 * the page.
 */
const Values = v.custom<(number | null)[]>(
  (list) => Array.isArray(list) && list.every((value) => value === null || typeof value === 'number'),
);
/** Longest forecast. Charts have a line for each day, so a single wrong year would crash the page, and so would a value for each minute. */
const MAX_HOURS = 400 * 24;
const Times = v.custom<string[]>(
  (list) =>
    Array.isArray(list) &&
    list.every((time, i) => typeof time === 'string' && (i === 0 || time > list[i - 1])) &&
    list.length <= MAX_HOURS &&
    (list.length === 0 || utcMs(list.at(-1)) - utcMs(list[0]) <= MAX_HOURS * HOUR_MS),
);

/**
 * The unit of a series, and which range of possible values applies to it. Its name may end with that of a model or an ensemble member.
 */
const FIGURES: readonly [name: RegExp, figure: Figure, unit: string][] = [
  [/direction/, 'directionDeg', '°'],
  [/^wind_?(speed|gusts)/, 'windKn', 'kn'],
  [/^pressure_msl/, 'seaPressureHpa', 'hPa'],
  [/wave_height/, 'waveM', 'm'],
  [/wave_(peak_)?period/, 'wavePeriodS', 's'],
  [/^ocean_current_velocity/, 'currentKn', 'kn'],
  [/^sea_surface_temperature/, 'waterC', '°C'],
];

/** Replaces impossible values, such as -9999 for "none", by null, and so all values of a series in another unit than its own. */
function withoutImpossible(
  name: string,
  series: (number | null)[],
  givenUnit: string | undefined,
): (number | null)[] {
  const [, figure, unit] = FIGURES.find(([names]) => names.test(name)) ?? [];
  if (!figure) return series;
  if (givenUnit !== undefined && givenUnit !== unit) return series.map(() => null);
  const isValid = (value: number | null) => value === null || isPossible(figure, value);
  return series.every(isValid) ? series : series.map((value) => (isValid(value) ? value : null));
}

const WithSeries = v.object({ hourly: v.looseObject({}) });

/** Where the series of a response are for: the middle of the model's cell. */
const PlaceOfSeries = v.object({ latitude: v.number(), longitude: v.number() });

/** Maximum distance of that place from the one that was asked for, more than the cells of any model are wide. */
const MAX_OFF_NM = 60;

/**
 * The response to a request with this path, without the hourly series of other parts of the world (`hasSeries`). Throws if no other is
 * left.
 */
export function forPlacesIn(path: string, body: unknown): unknown {
  const query = new URLSearchParams(path.slice(path.indexOf('?')));
  const degrees = (name: string) => query.get(name)?.split(',').map(Number) ?? [];
  const [lats, lngs] = [degrees('latitude'), degrees('longitude')];
  const isElsewhere = (response: unknown, i: number): boolean => {
    const [lat, lng] = [lats[i], lngs[i]];
    if (lat === undefined || lng === undefined || !v.is(WithSeries, response)) return false;
    if (!v.is(PlaceOfSeries, response)) return true;
    return haversineNm(lat, lng, response.latitude, response.longitude) > MAX_OFF_NM;
  };
  const responses = [body].flat();
  if (!responses.some(isElsewhere)) return body;
  if (responses.every(isElsewhere)) throw new Error('This response is for other places');
  return responses.map((response, i) => (isElsewhere(response, i) ? withoutSeries(response) : response));
}

const withoutSeries = (response: unknown) =>
  v.is(WithSeries, response) ? { ...response, hourly: { time: response.hourly.time } } : response;

/** False for the place of a request that was answered for another part of the world. */
export const hasSeries = (hourly: Hourly): boolean => Object.keys(hourly).length > 1;

/**
 * Schema of the weather services' response for one point. Currents, which come in km/h, become knots. A response with shorter series
 * is refused: thousands of short ones beside a long `time` would block the page.
 */
export const HourlyResponse = v.pipe(
  v.object({
    hourly: v.pipe(
      v.objectWithRest({ time: Times }, Values),
      v.check(({ time, ...lists }) => Object.values(lists).every(({ length }) => length === time.length)),
    ),
    hourly_units: v.optional(v.record(v.string(), v.string()), {}),
  }),
  v.transform(({ hourly, hourly_units: units }): Hourly => {
    const { time, ...lists } = hourly;
    const validSeries = Object.entries(lists).map(([name, series]) => {
      const isInKmh = units[name] === 'km/h';
      const inKnots = isInKmh
        ? series.map((speed) => (speed === null ? null : speed * KNOTS_PER_KMH))
        : series;
      return [name, withoutImpossible(name, inKnots, isInKmh ? 'kn' : units[name])];
    });
    return { time, ...Object.fromEntries(validSeries) };
  }),
);

/** Schema of the response for any number of points. The services send a single one without a list around it. */
export const HourlyResponses = v.pipe(
  v.unknown(),
  v.transform((body) => (Array.isArray(body) ? body : [body])),
  v.array(HourlyResponse),
);
