import { haversineNm, type LatLng } from '../../../common/sphere';
import { HOUR_MS } from '../../../common/utcTime';
import { formatDaysHours } from '../../core/i18n/durations';
import type { WeatherHere } from '../at/weatherAt';

export type Comfort = 'good' | 'moderate' | 'rough' | 'dangerous';

/** One waypoint reached on the way. */
export interface RouteWeatherSample<Waypoint extends LatLng = LatLng> {
  waypoint: Waypoint;
  etaHours: number;
  etaMs: number;
  weather: WeatherHere;
  /** Null when the wind or the sea isn't known: nothing is called good on half of the facts. */
  comfort: Comfort | null;
  alerts: TimelineAlert[];
}

export type TimelineAlert =
  'alertStorm' | 'alertGale' | 'alertHighSeas' | 'alertRoughSeas' | 'alertLowPressure';

export type WeatherAt = (at: LatLng, timeMs: number) => WeatherHere;

export function comfortClass(windKn: number, wavesM: number): Comfort {
  if (windKn > 40 || wavesM > 4) return 'dangerous';
  if (windKn > 25 || wavesM > 2.5) return 'rough';
  return windKn > 15 || wavesM > 1.5 ? 'moderate' : 'good';
}

/** The texts name these bounds, so they aren't the sailor's own limits. */
export function timelineAlerts({ wind, sea, pressure }: WeatherHere): TimelineAlert[] {
  const alerts: TimelineAlert[] = [];
  if (wind && wind.value.speed > 25) alerts.push(wind.value.speed > 33 ? 'alertStorm' : 'alertGale');
  if (sea && sea.value.height > 2.5) alerts.push(sea.value.height > 4 ? 'alertHighSeas' : 'alertRoughSeas');
  if (pressure && pressure.value < 1000) alerts.push('alertLowPressure');
  return alerts;
}

/** The weather at each waypoint when it is reached at an average speed. */
export function buildRouteWeatherTimeline<Waypoint extends LatLng>(
  waypoints: readonly Waypoint[],
  weatherAt: WeatherAt,
  speedKn: number,
  departureMs: number,
): RouteWeatherSample<Waypoint>[] {
  if (waypoints.length < 2) return [];
  let etaHours = 0;
  return waypoints.map((waypoint, i) => {
    const last = waypoints[i - 1];
    if (last) etaHours += haversineNm(last.lat, last.lng, waypoint.lat, waypoint.lng) / speedKn;
    const etaMs = departureMs + etaHours * HOUR_MS;
    const weather = weatherAt(waypoint, etaMs);
    const { wind, sea } = weather;
    const comfort = wind && sea && comfortClass(wind.value.speed, sea.value.height);
    return { waypoint, etaHours, etaMs, weather, comfort, alerts: timelineAlerts(weather) };
  });
}

export interface DepartureTimeScore {
  offsetHours: number;
  /** Null when the weather isn't known all the way. */
  result: { score: number; maxWindKn: number; maxWavesM: number; worst: Comfort } | null;
}

const DEPARTURES = 8;
const DEPARTURE_STEP_HOURS = 6;

/** Departures six hours apart from now on, by the worst wind and sea on the way. */
export function compareDepartureTimes(
  waypoints: readonly LatLng[],
  weatherAt: WeatherAt,
  speedKn: number,
  nowMs: number,
): DepartureTimeScore[] {
  return Array.from({ length: DEPARTURES }, (_, i) => {
    const offsetHours = i * DEPARTURE_STEP_HOURS;
    const departureMs = nowMs + offsetHours * HOUR_MS;
    const samples = buildRouteWeatherTimeline(waypoints, weatherAt, speedKn, departureMs);
    return { offsetHours, result: worstOf(samples) };
  });
}

function worstOf(samples: readonly RouteWeatherSample[]): DepartureTimeScore['result'] {
  const winds = samples.flatMap(({ weather }) => weather.wind?.value.speed ?? []);
  const waves = samples.flatMap(({ weather }) => weather.sea?.value.height ?? []);
  if (samples.length === 0 || winds.length < samples.length || waves.length < samples.length) return null;
  const maxWindKn = Math.round(Math.max(...winds));
  const maxWavesM = Math.round(Math.max(...waves) * 10) / 10;
  const windScore = Math.max(0, 100 - 2.5 * maxWindKn);
  const waveScore = Math.max(0, 100 - 20 * maxWavesM);
  const worst = comfortClass(Math.max(...winds), Math.max(...waves));
  return { score: Math.round((windScore + waveScore) / 2), maxWindKn, maxWavesM, worst };
}

/** "+6h", "+1d", "+1d6h" */
export function departureLabel(offsetHours: number): string {
  return `+${formatDaysHours(offsetHours)}`;
}

/** An arrow that points to where the wind blows. */
export function windFromArrow(fromDeg: number): string {
  return '↓↙←↖↑↗→↘'[Math.round(fromDeg / 45) % 8] ?? '';
}
