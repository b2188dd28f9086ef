import { utcMs } from '../../../common/utcTime';
import { formatLatLng2 } from '../../core/i18n/format';
import { contentLanguage } from '../../core/i18n/language';
import type { TextLookup } from '../../core/i18n/texts';
import { dayAndClockText, dayText } from '../times';
import type { PredictiveAlert } from '../watch/predictiveAlerts';
import type { RouteForecastAlert, UnknownDays } from './routeDanger';
import type { RouteWeatherAlert } from './routeWatch';
import { watch, weather } from './texts';

/** "46.00°N 6.98°W, Fri 25 Dec 06:00 UTC" */
export const placeAndHour = ({ lat, lng, timeMs }: { lat: number; lng: number; timeMs: number }) =>
  `${formatLatLng2(lat, lng)}, ${dayAndClockText(timeMs, contentLanguage())}`;

export const reasonsText = ({ reasons }: Pick<RouteForecastAlert, 'reasons'>, t: TextLookup) =>
  reasons.map(({ text, values }) => t(text, values)).join(' · ');

export const alertText = (alert: RouteForecastAlert, t: TextLookup) =>
  t(watch.meets, { place: alert.waypointName, at: placeAndHour(alert), reasons: reasonsText(alert, t) });

export function changeText(change: RouteWeatherAlert, t: TextLookup): string {
  const text = change.type === 'wind_increase' ? watch.windIncrease : watch.pressureDrop;
  const value = Math.round(Math.abs(change.value - change.previousValue));
  return t(text, { value, now: Math.round(change.value), at: placeAndHour(change) });
}

/** "Wind rises by 14 kts within 6 h, to 28 kts: 46.00°N 6.98°W, Fri 25 Dec 06:00 UTC" */
export const announcedText = (alert: PredictiveAlert, t: TextLookup) =>
  t(watch.announced, { message: t(alert.message, alert.values), at: placeAndHour(alert) });

const PART_TEXTS = {
  wind: weather.wind,
  gusts: weather.gusts,
  sea: weather.waves,
  pressure: weather.pressure,
};

/** "WPT 1 → 2: Fri 25 Dec, Sat 26 Dec (Waves)" */
export function unknownText({ waypointIndex, days, lacks }: UnknownDays, t: TextLookup): string {
  const dates = days.map((day) => dayText(utcMs(`${day}T00:00`), contentLanguage())).join(', ');
  const parts = lacks.map((part) => t(PART_TEXTS[part])).join(', ');
  const place = `WPT ${waypointIndex + 1} → ${waypointIndex + 2}`;
  return t(weather.notJudgedAt, { place, days: `${dates} (${parts})` });
}
