import { haversineNm, type LatLng } from '../../../common/sphere';
import { HOUR_MS } from '../../../common/utcTime';
import { dayAt, type ForecastPoint, hourAt } from '../../core/net/forecastPoint';
import { type GribFile, gribStepValidTimeMs } from '../grib/decode/gribFile';
import { nearestGribNode } from '../grib/decode/gribLookUp';
import { interpolateGribPoints } from '../grib/decode/interpolateGrib';

/** The weather at a place and time. Null where neither the file nor the forecast has a value. */
export interface RouteWeather {
  windKn: number | null;
  /** Degrees that the wind comes from. */
  windFromDeg: number | null;
  pressureHpa: number | null;
  wavesM: number | null;
  /** Whether the file lacked some of it, and the public forecast stood in. */
  isFilledUp: boolean;
}

export type Comfort = 'good' | 'moderate' | 'rough' | 'dangerous';

/** One waypoint reached on the way. */
export interface RouteWeatherSample<Waypoint extends LatLng = LatLng> extends RouteWeather {
  waypoint: Waypoint;
  etaHours: number;
  etaMs: number;
  /** Null when the wind or the sea isn't known: nothing is called good on half of the facts. */
  comfort: Comfort | null;
  alerts: TimelineAlert[];
}

export type TimelineAlert =
  'alertStorm' | 'alertGale' | 'alertHighSeas' | 'alertRoughSeas' | 'alertLowPressure';

export type WeatherAt = (at: LatLng, timeMs: number) => RouteWeather;

/** What a file says, between its times evenly; nothing outside of its area or its times. */
function sampleGribAt(file: GribFile, { lat, lng }: LatLng, timeMs: number) {
  const [first] = file.timeSteps;
  const steps = file.timeSteps.filter(({ member }) => member === first?.member);
  const next = steps.findIndex((step) => gribStepValidTimeMs(step) >= timeMs);
  const [before, after] = [steps[next - 1], steps[next]];
  if (!after) return null;
  const end = nearestGribNode(after, lat, lng);
  if (!end || gribStepValidTimeMs(after) === timeMs) return end;
  const start = before && nearestGribNode(before, lat, lng);
  if (!start) return null;
  const [from, to] = [gribStepValidTimeMs(before), gribStepValidTimeMs(after)];
  return interpolateGribPoints(start, end, (timeMs - from) / (to - from));
}

/** The file first; for what it lacks the forecasts of the places, as far as they are there. */
export function weatherFrom(
  file: GribFile,
  forecastOf: (at: LatLng) => ForecastPoint | undefined,
): WeatherAt {
  return (at, timeMs) => {
    const point = sampleGribAt(file, at, timeMs);
    const forecast = forecastOf(at);
    const hour = forecast && hourAt(forecast.hours, timeMs);
    const day = forecast && dayAt(forecast.marine, timeMs);
    const known = {
      windKn: point?.windSpeed ?? null,
      windFromDeg: point?.windDir ?? null,
      pressureHpa: point?.pressure ?? null,
      wavesM: point?.waveHeight ?? null,
    };
    const filled = {
      windKn: known.windKn ?? hour?.windSpeed ?? null,
      windFromDeg: known.windKn === null ? (hour?.windDir ?? null) : known.windFromDeg,
      pressureHpa: known.pressureHpa ?? hour?.pressure ?? null,
      wavesM: known.wavesM ?? day?.waveHeight ?? null,
    };
    const isFilledUp = filled.windKn !== known.windKn || filled.wavesM !== known.wavesM;
    return { ...filled, isFilledUp };
  };
}

export function comfortClass(windKn: number, wavesM: number): Comfort {
  if (windKn > 40 || wavesM > 4) return 'dangerous';
  if (windKn > 25 || wavesM > 2.5) return 'rough';
  return windKn > 15 || wavesM > 1.5 ? 'moderate' : 'good';
}

/** What each text says is above or below, so these bounds stay as they are. */
export function timelineAlerts({ windKn, wavesM, pressureHpa }: RouteWeather): TimelineAlert[] {
  const alerts: TimelineAlert[] = [];
  if (windKn !== null && windKn > 25) alerts.push(windKn > 33 ? 'alertStorm' : 'alertGale');
  if (wavesM !== null && wavesM > 2.5) alerts.push(wavesM > 4 ? 'alertHighSeas' : 'alertRoughSeas');
  if (pressureHpa !== null && pressureHpa < 1000) alerts.push('alertLowPressure');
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
    const { windKn, wavesM } = weather;
    const comfort = windKn === null || wavesM === null ? null : comfortClass(windKn, wavesM);
    return { ...weather, waypoint, etaHours, etaMs, comfort, alerts: timelineAlerts(weather) };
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
  const winds = samples.flatMap(({ windKn }) => windKn ?? []);
  const waves = samples.flatMap(({ wavesM }) => wavesM ?? []);
  if (samples.length === 0 || winds.length < samples.length || waves.length < samples.length) return null;
  const maxWindKn = Math.round(Math.max(...winds));
  const maxWavesM = Math.round(Math.max(...waves) * 10) / 10;
  const windScore = Math.max(0, 100 - 2.5 * maxWindKn);
  const waveScore = Math.max(0, 100 - 20 * maxWavesM);
  const worst = comfortClass(Math.max(...winds), Math.max(...waves));
  return { score: Math.round((windScore + waveScore) / 2), maxWindKn, maxWavesM, worst };
}

/** "+6h", "+1d", "+1d6h": each its own. */
export function departureLabel(offsetHours: number): string {
  const [days, hours] = [Math.floor(offsetHours / 24), offsetHours % 24];
  return `+${days ? `${days}d` : ''}${hours ? `${hours}h` : ''}`;
}

/** An arrow that points to where the wind blows. */
export function windFromArrow(fromDeg: number): string {
  return '↓↙←↖↑↗→↘'[Math.round(fromDeg / 45) % 8] ?? '';
}
