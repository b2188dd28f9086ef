import type { LatLng } from '../../../common/sphere';
import { HOUR_MS } from '../../../common/utcTime';
import type { Text, Values } from '../../core/i18n/texts';
import type { AlertThresholds } from '../alertThresholds';
import { type Known, type WeatherHour, type WeatherOnHand, weatherHours } from '../at/weatherAt';
import { passedLimits } from '../passedLimits';
import { watch } from './texts';

/** What is wrong at a waypoint now, or has become worse since the forecast before. */
export interface RouteWeatherAlert {
  waypointIndex: number;
  type: 'wind_increase' | 'pressure_drop';
  severity: 'danger' | 'warning';
  message: { text: Text; values: Values };
  /** Knots or hectopascals. */
  value: number;
  /** By the forecast before; 0 for a wind that is too strong by itself. */
  previousValue: number;
  checkedAt: number;
}

/** What the watch knows of a waypoint. */
export interface WatchedPoint {
  key: string;
  alerts: readonly RouteWeatherAlert[];
  /** The dangers of the last hours, each with the time when it last stood. */
  dangers: readonly { text: Text; lastAt: number }[];
  /** The last check for which a forecast came; null before the first. */
  checkedAt: number | null;
  /** The newest forecast, and the one before it. */
  newest: readonly WeatherHour[];
  former: readonly WeatherHour[];
}

/** Thresholds for a change between two forecasts: the sailor's limits are for the weather itself. */
export const ROUTE_ALERT_THRESHOLDS = { windIncrease: 10, pressureDrop: 5 };

/** A danger that comes back within this time is still the same: wind that goes up and down about a limit. */
const SAME_DANGER_MS = 3 * HOUR_MS;

/** Two forecasts are only compared for hours that both hold. */
const HOURS_KEPT = 72;

export const routeAlertPointKey = ({ lat, lng }: LatLng) => `${lat.toFixed(2)},${lng.toFixed(2)}`;

type IsNew = (known: Known<unknown>, nowMs: number) => boolean;

/** Each waypoint in the weather of this hour. What the former check found stays where no new forecast came. */
export function watchWaypoints(
  waypoints: readonly LatLng[],
  before: readonly WatchedPoint[],
  onHand: WeatherOnHand,
  limits: AlertThresholds,
  isNew: IsNew,
  nowMs: number,
): WatchedPoint[] {
  const hourMs = Math.floor(nowMs / HOUR_MS) * HOUR_MS;
  const ofThisHour = (hours: readonly WeatherHour[] = []) =>
    hours.find(({ timeMs }) => timeMs === hourMs) ?? null;
  return waypoints.map((waypoint, waypointIndex) => {
    const key = routeAlertPointKey(waypoint);
    const last = before.find((point) => point.key === key);
    const newest = weatherHours(onHand, waypoint, hourMs, HOURS_KEPT);
    const now = ofThisHour(newest);
    const isOther = now?.wind?.fetchedAt !== ofThisHour(last?.newest)?.wind?.fetchedAt;
    const former = (isOther ? last?.newest : last?.former) ?? [];
    const found = now ? alertsOf(now, ofThisHour(former), limits) : [];
    const alerts = found.map(({ message, ...alert }): RouteWeatherAlert => {
      const values = { ...message.values, wpt: waypointIndex + 1 };
      return { ...alert, waypointIndex, message: { text: message.text, values }, checkedAt: nowMs };
    });
    const point = { key, newest, former };
    if (now?.wind && isNew(now.wind, nowMs))
      return { ...point, alerts, dangers: dangersOf(alerts, last, nowMs), checkedAt: nowMs };
    const stays = last?.alerts.filter((old) => !alerts.some((alert) => isSameKind(alert, old))) ?? [];
    const all = [...alerts, ...stays.map((alert) => ({ ...alert, waypointIndex }))];
    const dangers = dangersOf(all, last, nowMs);
    return { ...point, alerts: all, dangers, checkedAt: last?.checkedAt ?? null };
  });
}

const isDanger = ({ severity }: RouteWeatherAlert) => severity === 'danger';

/** Those of now, and those that may come back. */
function dangersOf(
  alerts: readonly RouteWeatherAlert[],
  last: WatchedPoint | undefined,
  nowMs: number,
): WatchedPoint['dangers'] {
  const standing = alerts.filter(isDanger).map(({ message }) => ({ text: message.text, lastAt: nowMs }));
  const over = last?.dangers.filter(
    ({ text, lastAt }) => nowMs - lastAt < SAME_DANGER_MS && standing.every((danger) => danger.text !== text),
  );
  return [...standing, ...(over ?? [])];
}

const isSameKind = (one: RouteWeatherAlert, other: RouteWeatherAlert) =>
  one.message.text === other.message.text;

function alertsOf(now: WeatherHour, former: WeatherHour | null, limits: AlertThresholds) {
  const alerts: Omit<RouteWeatherAlert, 'waypointIndex' | 'checkedAt'>[] = [];
  const { wind, pressure } = now;
  const message = (text: Text, value: number) => ({ text, values: { value: Math.round(value) } });
  const [tooMuch] = passedLimits({ windKn: wind?.value.speed }, limits);
  if (wind && tooMuch) {
    const severity = tooMuch.signal === 'danger' ? 'danger' : 'warning';
    const { speed } = wind.value;
    const text = message(watch.wind, speed);
    alerts.push({ type: 'wind_increase', severity, message: text, value: speed, previousValue: 0 });
  }
  const compare = (
    type: RouteWeatherAlert['type'],
    text: Text,
    [value, previousValue]: [number, number],
    least: number,
  ) => {
    const change = Math.abs(value - previousValue);
    const severity = change > 2 * least ? 'danger' : 'warning';
    alerts.push({ type, severity, message: message(text, change), value, previousValue });
  };
  const { windIncrease, pressureDrop } = ROUTE_ALERT_THRESHOLDS;
  // Two sources differ without any change of the weather.
  if (wind && former?.wind?.source === wind.source) {
    const speeds: [number, number] = [wind.value.speed, former.wind.value.speed];
    if (speeds[0] - speeds[1] > windIncrease) {
      compare('wind_increase', watch.windIncrease, speeds, windIncrease);
    }
  }
  if (pressure && former?.pressure?.source === pressure.source) {
    const pressures: [number, number] = [pressure.value, former.pressure.value];
    if (pressures[1] - pressures[0] > pressureDrop) {
      compare('pressure_drop', watch.pressureDrop, pressures, pressureDrop);
    }
  }
  return alerts;
}

/** The dangers to notify of: all of them when one is new, else none. */
export function dangersToTell(
  points: readonly WatchedPoint[],
  before: readonly WatchedPoint[],
): RouteWeatherAlert[] {
  const isTold = (key: string, { message, checkedAt }: RouteWeatherAlert) =>
    before.some(
      (point) =>
        point.key === key &&
        point.dangers.some(
          ({ text, lastAt }) => text === message.text && checkedAt - lastAt < SAME_DANGER_MS,
        ),
    );
  const isNews = points.some(({ key, alerts }) => alerts.some((a) => isDanger(a) && !isTold(key, a)));
  return isNews ? points.flatMap(({ alerts }) => alerts.filter(isDanger)) : [];
}
