import { haversineNm, type LatLng } from '../../../common/sphere';
import { HOUR_MS } from '../../../common/utcTime';
import type { Passage } from '../../routing/passage/reckonPassage';
import { type WeatherOnHand, type WeatherValue, weatherAt } from '../../weather/at/weatherAt';

/** An hour of the passage that a new forecast shows clearly worse than the one before. */
export interface RouteWeatherAlert extends LatLng {
  waypointIndex: number;
  timeMs: number;
  type: 'wind_increase' | 'pressure_drop';
  severity: 'danger' | 'warning';
  /** Knots or hectopascals. */
  value: number;
  previousValue: number;
  /** When the newer forecast came: the alert stands until there is another. */
  fetchedAt: number | null;
}

/** Thresholds for a change between two forecasts: the sailor's limits are for the weather itself. */
export const ROUTE_ALERT_THRESHOLDS = { windIncrease: 10, pressureDrop: 5 };

/** What has become worse on the passage since the weather that was on hand at the last check: the most of each kind. */
export function changesSince(
  before: WeatherOnHand,
  { moments }: Pick<Passage, 'moments'>,
  firstLeg: number,
): RouteWeatherAlert[] {
  const most = new Map<RouteWeatherAlert['type'], RouteWeatherAlert>();
  for (const { lat, lng, timeMs, legIndex, weather } of moments) {
    const former = weatherAt(before, { lat, lng }, timeMs);
    const compare = <T>(
      type: RouteWeatherAlert['type'],
      [now, then]: [WeatherValue<T> | null, WeatherValue<T> | null],
      amountIn: (value: T) => number,
      least: number,
    ) => {
      // Two sources differ without any change of the weather.
      if (!now || !then || now.source !== then.source || now.fetchedAt === then.fetchedAt) return;
      const [value, previousValue] = [amountIn(now.value), amountIn(then.value)];
      const change = type === 'wind_increase' ? value - previousValue : previousValue - value;
      const known = most.get(type);
      if (change <= least || (known && change <= Math.abs(known.value - known.previousValue))) return;
      const severity = change > 2 * least ? 'danger' : 'warning';
      const place = { lat, lng, timeMs, waypointIndex: legIndex + firstLeg };
      most.set(type, { ...place, type, severity, value, previousValue, fetchedAt: now.fetchedAt });
    };
    const { windIncrease, pressureDrop } = ROUTE_ALERT_THRESHOLDS;
    compare('wind_increase', [weather.wind, former.wind], ({ speed }) => speed, windIncrease);
    compare('pressure_drop', [weather.pressure, former.pressure], (hPa) => hPa, pressureDrop);
  }
  return [...most.values()];
}

/** Whether the forecast that brought a change is still the newest for its place and hour, which lies ahead. */
export function stillStands(change: RouteWeatherAlert, onHand: WeatherOnHand, nowMs: number): boolean {
  const { wind, pressure } = weatherAt(onHand, change, change.timeMs);
  const newest = change.type === 'wind_increase' ? wind : pressure;
  return change.timeMs >= nowMs - HOUR_MS && newest?.fetchedAt === change.fetchedAt;
}

/** Weather that the boat will meet, or that is announced there. */
export interface WeatherToTell extends LatLng {
  timeMs: number;
  severity: 'danger' | 'warning';
  /** By `strainOf`. */
  strain: number;
  /** What threatens the boat where she lies is told beside what she will meet on her way. */
  isAtAnchor?: boolean;
}

/** One that the sailor was told of. */
export interface ToldDanger extends WeatherToTell {
  toldAt: number;
}

/** From one forecast to the next the same storm comes a little earlier or later, and meets the boat elsewhere. */
const SAME_MS = 12 * HOUR_MS;
const SAME_NM = 150;
/** Clearly worse: ten knots, with a limit of thirty. */
const WORSE = 0.33;
/** One that was told days ahead is told once more when a quarter of that time is left. */
const NEARER = 1 / 4;
const DAYS_AHEAD_MS = 48 * HOUR_MS;

export const isSameWeather = (one: LatLng & { timeMs: number }, other: LatLng & { timeMs: number }) =>
  Math.abs(one.timeMs - other.timeMs) <= SAME_MS &&
  haversineNm(one.lat, one.lng, other.lat, other.lng) <= SAME_NM;

/** Whether weather that was told of has become so much worse that it is news again. */
export const hasBecomeWorse = (
  { strain, severity }: Pick<WeatherToTell, 'strain' | 'severity'>,
  before: Pick<WeatherToTell, 'strain' | 'severity'>,
) => strain >= before.strain + WORSE || (severity === 'danger' && before.severity !== 'danger');

const isSame = (one: WeatherToTell, other: WeatherToTell) =>
  !one.isAtAnchor === !other.isAtAnchor && isSameWeather(one, other);

/** What of the weather ahead is news, the worst first, and what is then known to have been told. */
export function weatherToTell<Weather extends WeatherToTell>(
  ahead: readonly Weather[],
  told: readonly ToldDanger[],
  nowMs: number,
): { news: Weather[]; told: ToldDanger[] } {
  const news: Weather[] = [];
  const worstFirst = [...ahead].sort(
    (a, b) => a.severity.localeCompare(b.severity) || b.strain - a.strain || a.timeMs - b.timeMs,
  );
  // A storm that lasts over midnight, or over a waypoint, is several alerts and one danger.
  const storms = worstFirst.filter((one, i) => !worstFirst.slice(0, i).some((worse) => isSame(worse, one)));
  const standing = storms.map((one): ToldDanger => {
    const { lat, lng, timeMs, strain, severity, isAtAnchor = false } = one;
    const known = told.filter((each) => isSame(each, one));
    const worst = Math.max(...known.map((each) => each.strain));
    const toldAt = Math.max(...known.map((each) => each.toldAt));
    const leftMs = timeMs - toldAt;
    const isNearer = leftMs > DAYS_AHEAD_MS && timeMs - nowMs < leftMs * NEARER;
    const wasDanger = known.some((each) => each.severity === 'danger');
    const isWorse = hasBecomeWorse(one, { strain: worst, severity: wasDanger ? 'danger' : 'warning' });
    const place = { lat, lng, timeMs, isAtAnchor };
    if (known.length > 0 && !isWorse && !(isNearer && severity === 'danger'))
      return { ...place, strain: worst, severity: wasDanger ? 'danger' : 'warning', toldAt };
    news.push(one);
    return { ...place, strain, severity, toldAt: nowMs };
  });
  // One that has gone from the forecast may come back: wind that goes up and down about a limit is no news.
  const gone = told.filter(
    (one) => one.timeMs > nowMs - SAME_MS && !standing.some(({ timeMs }) => timeMs === one.timeMs),
  );
  return { news, told: [...standing, ...gone].slice(0, 100) };
}
