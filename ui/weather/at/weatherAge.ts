import type { LatLng } from '../../../common/sphere';
import { DAY_MS, HOUR_MS } from '../../../common/utcTime';
import { FORECAST_FRESH_MS } from '../../core/net/forecastAge';

// Weather tells its age in two ways. A file knows when its model run began; a fetched forecast only knows when it was fetched, and the run
// behind it began 4 to 20 hours before. So no other module compares two ages.

/** The sailor's GRIB file, or a fetched forecast. */
export type WeatherSource = 'file' | 'forecast';

export interface PlaceAndTime extends LatLng {
  timeMs: number;
}

/** The distance between a source's values: that of its nodes, and of its time steps. */
export interface Spacing {
  deg: number;
  hours: number;
}

/** The values around a place and hour that has none near it: a gale can lie between them. */
export interface ValuesAround {
  /** The spacing in which it lies: of the nodes, of the steps, or of both. */
  spacing: Partial<Spacing>;
  at: readonly PlaceAndTime[];
}

/** The age of weather. */
export interface WeatherAge {
  source: WeatherSource;
  /** When it was fetched, or, if `isRunTime`, when its model run began. Null where the age doesn't matter. */
  fetchedAt: number | null;
  /** As in an imported file. */
  isRunTime?: boolean;
  /** The model that it is from; undefined if the source doesn't name it. */
  model?: string;
  /** Absent in a forecast, which tells each hour of its place. */
  spacing?: Spacing;
  /** If it has no value near this place and hour. */
  between?: ValuesAround;
}

/** The model of fetched forecasts: the service chooses the best ones for each place. */
export const SERVICE_MODEL = 'forecast service';

const modelOf = ({ source, model }: WeatherAge) => model ?? (source === 'forecast' ? SERVICE_MODEL : null);

/** Time from the start of a model run until it can be fetched. The longest is that of the ECMWF. */
const PUBLISHED_AFTER_MS = { earliest: 4 * HOUR_MS, latest: 8 * HOUR_MS };
/** Longest time between two runs of a model. */
const RUN_INTERVAL_MS = 12 * HOUR_MS;

/** The present time and the sailor's own refresh, for comparing ages. `LoadedWeather` has both. */
export interface Clock {
  warningsAtMs?: number;
  renewedAtMs?: number;
}

/** A time in the future was noted before the clock was set back. Its age is unknown, so it counts as the oldest. */
export const comparableTime = (timeMs: number | null, nowMs = Number.POSITIVE_INFINITY) =>
  timeMs === null || timeMs > nowMs + HOUR_MS ? Number.NEGATIVE_INFINITY : timeMs;

/** The same for an age. The file itself tells when its run began, whatever this computer's clock says. */
const timeOf = ({ fetchedAt, isRunTime }: WeatherAge, nowMs?: number) =>
  comparableTime(fetchedAt, isRunTime ? undefined : nowMs);

/** The time from which weather could be fetched. Sorts weather by age, in agreement with `isNewer`. */
export const fetchableMs = (age: WeatherAge, nowMs?: number): number =>
  timeOf(age, nowMs) + (age.isRunTime ? PUBLISHED_AFTER_MS.latest : 0);

/** Whether weather has its values farther apart than other weather, around a place and hour between them. */
const isCoarser = ({ between }: WeatherAge, { spacing }: WeatherAge) =>
  between !== undefined &&
  ((between.spacing.deg ?? 0) > (spacing?.deg ?? 0) || (between.spacing.hours ?? 0) > (spacing?.hours ?? 0));

/**
 * Whether weather is surely newer than other weather of the same place and hour, which then no longer counts. Of one model the later run
 * is newer, and of the service the forecast that was fetched hours after the other. Of two models each is the newest word of its own until
 * that has run again: if in doubt, both count. Coarse weather tells nothing new of a gale that can lie between its values.
 */
export function isNewer(
  weather: WeatherAge,
  other: WeatherAge,
  { warningsAtMs: nowMs, renewedAtMs = 0 }: Clock = {},
): boolean {
  if (isCoarser(weather, other)) return false;
  const [timeMs, otherMs] = [timeOf(weather, nowMs), timeOf(other, nowMs)];
  const model = modelOf(weather);
  if (model !== null && model === modelOf(other)) {
    const isRenewed = other.source === 'forecast' && otherMs < renewedAtMs && renewedAtMs <= timeMs;
    return isRenewed || timeMs - otherMs > (weather.isRunTime ? 0 : FORECAST_FRESH_MS);
  }
  const earliestMs = timeMs + (weather.isRunTime ? PUBLISHED_AFTER_MS.earliest : 0);
  return earliestMs - fetchableMs(other, nowMs) > RUN_INTERVAL_MS;
}

/** Whether weather was fetched so much later than other weather that it can have news. */
export const canHaveNews = (weather: WeatherAge, other: WeatherAge, afterMs: number, nowMs?: number) =>
  fetchableMs(weather, nowMs) - fetchableMs(other, nowMs) > afterMs;

/** Age from which weather counts as old. Views then highlight the age. */
export const OLD_AFTER_MS = DAY_MS;

const inHours = (timeMs: number) => Math.floor(timeMs / HOUR_MS) * HOUR_MS;

/** Whether weather fetched at that time is a day old, in whole hours, as views read the clock. False without a fetch time. */
export const isOldWeather = (fetchedAt: number | null, nowMs: number) =>
  fetchedAt !== null && inHours(nowMs) - inHours(comparableTime(fetchedAt, nowMs)) >= OLD_AFTER_MS;
