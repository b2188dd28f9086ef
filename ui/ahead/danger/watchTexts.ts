import type { LatLng } from '../../../common/sphere';
import { utcMs } from '../../../common/utcTime';
import { formatLatLng2 } from '../../core/i18n/format';
import { contentLanguage } from '../../core/i18n/language';
import type { TextLookup } from '../../core/i18n/texts';
import { dayAndClockText, dayText } from '../../core/i18n/times';
import { judgedParts } from '../../weather/assessmentTexts';
import { type PredictiveAlert, subjectOf } from '../watch/predictiveAlerts';
import type { RouteWeatherAlert } from './forecastChanges';
import { type RouteForecastAlert, type UnknownDays, worstFirst } from './routeDanger';
import { watch, weather } from './texts';
import type { RouteFindings } from './useRouteWatch';
import { isSameWeather } from './weatherToNotify';

/** "46.00°N 6.98°W, Fri 25 Dec 06:00 UTC" */
export const placeAndHour = ({ lat, lng, timeMs }: { lat: number; lng: number; timeMs: number }) =>
  `${formatLatLng2(lat, lng)}, ${dayAndClockText(timeMs, contentLanguage())}`;

/** "Wind 38 kts · Waves 4 m": what exceeds the sailor's limits. */
export const reasonsText = ({ reasons }: Pick<RouteForecastAlert, 'reasons'>, t: TextLookup) =>
  reasons.map(({ text, values }) => t(text, values)).join(' · ');

export const alertText = (alert: RouteForecastAlert, t: TextLookup) =>
  t(watch.meets, { place: alert.waypointName, at: placeAndHour(alert), reasons: reasonsText(alert, t) });

/** "Wind +12 kts in the new forecast: 28 kts" */
function changeInShort({ type, value, previousValue }: RouteWeatherAlert, t: TextLookup): string {
  const text = type === 'wind_increase' ? watch.windIncrease : watch.pressureDrop;
  return t(text, { value: Math.round(Math.abs(value - previousValue)), now: Math.round(value) });
}

export const changeText = (change: RouteWeatherAlert, t: TextLookup) =>
  t(watch.announced, { message: changeInShort(change, t), at: placeAndHour(change) });

/** "Wind rises by 14 kts within 6 h, to 28 kts, 46.00°N 6.98°W, Fri 25 Dec 06:00 UTC" */
export const predictiveAlertText = (alert: PredictiveAlert, t: TextLookup) =>
  t(watch.announced, { message: t(alert.message, alert.values), at: placeAndHour(alert) });

/** "WPT 1 → 2: Fri 25 Dec, Sat 26 Dec (Waves)" */
export function unknownText({ waypointIndex, days, missingParts }: UnknownDays, t: TextLookup): string {
  const dates = days.map((day) => dayText(utcMs(`${day}T00:00`), contentLanguage())).join(', ');
  const parts = missingParts.map((part) => t(judgedParts[part])).join(', ');
  const place = `WPT ${waypointIndex + 1} → ${waypointIndex + 2}`;
  return t(weather.notJudgedAt, { place, days: `${dates} (${parts})` });
}

/** A finding of the route watch as text. */
export interface NewsLine {
  severity: 'danger' | 'warning';
  text: string;
  /** Time and reason alone, for a single line of the sidebar. */
  short: string;
}

type News = Pick<RouteFindings, 'alerts' | 'changes' | 'predictiveAlerts' | 'unknown' | 'isTooEarly'>;

/**
 * All findings of the route watch as lines: dangers, then what is unknown, since it may be worse than any warning, then
 * warnings.
 */
export function newsLines({ alerts, changes, predictiveAlerts, unknown, isTooEarly }: News, t: TextLookup) {
  const line = (
    { severity, timeMs }: { severity: NewsLine['severity']; timeMs: number },
    what: string,
    text: string,
  ) => ({
    severity,
    text,
    short: t(watch.inShort, { time: dayAndClockText(timeMs, contentLanguage()), what }),
  });
  // An alert for a dangerous storm is enough: other findings about the same storm get no line of their own.
  const isCovered = (weather: LatLng & { timeMs: number }) =>
    alerts.some((alert) => alert.severity === 'danger' && isSameWeather(alert, weather));
  const findings: NewsLine[] = [
    ...alerts.toSorted(worstFirst).map((alert) => line(alert, reasonsText(alert, t), alertText(alert, t))),
    ...predictiveAlerts
      .filter((alert) => subjectOf(alert) !== 'passage' || !isCovered(alert))
      .map((alert) => line(alert, t(alert.message, alert.values), predictiveAlertText(alert, t))),
    ...changes
      .filter((change) => !isCovered(change))
      .map((change) => line(change, changeInShort(change, t), changeText(change, t))),
  ];
  const gaps: NewsLine[] = [];
  if (isTooEarly)
    gaps.push({ severity: 'warning', text: t(weather.tooEarly), short: t(watch.tooEarlyInShort) });
  if (unknown.length > 0) {
    const days = unknown.map((leg) => unknownText(leg, t)).join('; ');
    gaps.push({ severity: 'warning', text: t(watch.notSeen, { days }), short: t(watch.notSeenInShort) });
  }
  const withSeverity = (severity: NewsLine['severity']) =>
    findings.filter((news) => news.severity === severity);
  return [...withSeverity('danger'), ...gaps, ...withSeverity('warning')];
}
