import { angleBetween } from '../../../common/angles';
import { compass8 } from '../../../common/compass';
import type { LatLng } from '../../../common/sphere';
import { HOUR_MS, instantMs } from '../../../common/utcTime';
import { formatLetters } from '../../core/i18n/format';
import { inBothLanguages, type Text, type Values } from '../../core/i18n/texts';
import type { Passage } from '../../routing/passage/reckonPassage';
import type { AlertThresholds } from '../../weather/alertThresholds';
import {
  detectWeatherAnomalies,
  formatPressureChange,
  type WeatherAnomaly,
} from '../../weather/anomalies/anomalies';
import { everyHour, type WeatherHour, type WeatherOnHand } from '../../weather/at/weatherAt';
import { isSameWeather } from '../danger/routeWatch';
import { predictive } from './predictiveTexts';

export type PredictiveAlertType =
  'weather_degradation' | 'anchorage_exposure' | 'pressure_anomaly' | 'model_divergence';

/** What wind, pressure or the forecast itself announce where the boat will be. */
export interface PredictiveAlert extends LatLng {
  type: PredictiveAlertType;
  severity: 'danger' | 'warning';
  timeMs: number;
  message: Text;
  values: Values;
}

/** The weather at the place where the boat is in that hour. */
export interface PlacedHour extends WeatherHour, LatLng {}

/** Knots and hectopascals over six hours. */
export const WATCH_DEGRADATION_TRIGGER_KTS = 12;
const DEGRADATION_DANGER_KTS = 20;
export const WATCH_PRESSURE_DROP_HPA = -4;
const PRESSURE_DANGER_HPA = -8;
const OVER_HOURS = 6;
/** Degrees from the present wind, and the least wind that makes them matter. */
const WATCH_ANCHORAGE_SHIFT_DEG = 90;
const WATCH_ANCHORAGE_WIND_KTS = 15;
const ANCHORAGE_DANGER_KTS = 25;
/** Nobody is warned in the night of what he was told of days before. */
const ANCHORAGE_HOURS = 48;

/** The full hours that lie before the boat, with some before them to compare with. */
export function hoursOnTheWay({ moments }: Passage, onHand: WeatherOnHand): PlacedHour[] {
  const ahead = moments.filter(({ timeMs }) => timeMs % HOUR_MS === 0);
  const [start] = ahead;
  if (!start) return [];
  const { lat, lng } = start;
  const before = everyHour(onHand, start, start.timeMs - OVER_HOURS * HOUR_MS, OVER_HOURS);
  return [
    ...before.map((hour) => ({ ...hour, lat, lng })),
    ...ahead.map(({ weather, timeMs, lat, lng }) => ({ ...weather, timeMs, lat, lng })),
  ];
}

/** The first stretch of hours in which something goes up by at least so much within six hours, at its most. */
function firstRise(
  hours: readonly PlacedHour[],
  fromMs: number,
  least: number,
  riseOf: (now: PlacedHour, before: PlacedHour) => number | null,
): { hour: PlacedHour; rise: number } | null {
  const byTime = new Map(hours.map((hour) => [hour.timeMs, hour]));
  let most: { hour: PlacedHour; rise: number } | null = null;
  for (const hour of hours) {
    const before = byTime.get(hour.timeMs - OVER_HOURS * HOUR_MS);
    const rise = hour.timeMs >= fromMs && before ? riseOf(hour, before) : null;
    if (rise !== null && rise >= least) {
      if (!most || rise > most.rise) most = { hour, rise };
    } else if (most) break;
  }
  return most;
}

/** Two sources differ without any change of the weather. */
const windRise = ({ wind: now }: PlacedHour, { wind: before }: PlacedHour) =>
  now && now.source === before?.source ? now.value.speed - before.value.speed : null;
const pressureFall = ({ pressure: now }: PlacedHour, { pressure: before }: PlacedHour) =>
  now && now.source === before?.source ? before.value - now.value : null;

export function detectWeatherDegradation(hours: readonly PlacedHour[], fromMs: number): PredictiveAlert[] {
  const wind = firstRise(hours, fromMs, WATCH_DEGRADATION_TRIGGER_KTS, windRise);
  const fall = firstRise(hours, fromMs, -WATCH_PRESSURE_DROP_HPA, pressureFall);
  const placeOf = ({ lat, lng, timeMs }: PlacedHour) => ({ lat, lng, timeMs });
  return [
    ...(wind
      ? [
          {
            ...placeOf(wind.hour),
            type: 'weather_degradation',
            severity: wind.rise >= DEGRADATION_DANGER_KTS ? 'danger' : 'warning',
            message: predictive.windRise,
            values: {
              rise: Math.round(wind.rise),
              speed: Math.round(wind.hour.wind?.value.speed ?? 0),
            },
          } as const,
        ]
      : []),
    ...(fall
      ? [
          {
            ...placeOf(fall.hour),
            type: 'pressure_anomaly',
            severity: -fall.rise <= PRESSURE_DANGER_HPA ? 'danger' : 'warning',
            message: predictive.pressureFall,
            values: { fall: Math.round(fall.rise), pressure: Math.round(fall.hour.pressure?.value ?? 0) },
          } as const,
        ]
      : []),
  ];
}

/**
 * What will trouble a boat where she lies: a wind that turns so far that she is no longer sheltered, or one beyond the
 * sailor's limit, from whichever side.
 */
export function detectAnchorageExposure(
  hours: readonly WeatherHour[],
  place: LatLng,
  { windSpeedDanger }: Pick<AlertThresholds, 'windSpeedDanger'>,
): PredictiveAlert | null {
  const present = hours[0]?.wind?.value.direction;
  const coming = hours.slice(1, ANCHORAGE_HOURS + 1).map(({ wind, timeMs }) => {
    const { speed = 0, direction = 0 } = wind?.value ?? {};
    const shift = wind && present !== undefined ? angleBetween(present, direction) : 0;
    return { timeMs, speed, direction, shift };
  });
  type Coming = (typeof coming)[number];
  const isTurned = ({ shift, speed }: Coming) =>
    shift >= WATCH_ANCHORAGE_SHIFT_DEG && speed >= WATCH_ANCHORAGE_WIND_KTS;
  const exposes = (hour: Coming) => isTurned(hour) || hour.speed >= windSpeedDanger;
  const first = coming.findIndex(exposes);
  if (first < 0) return null;
  const end = coming.findIndex((hour, i) => i > first && !exposes(hour));
  const [worst] = coming.slice(first, end < 0 ? undefined : end).sort((a, b) => b.speed - a.speed);
  const { shift, speed, direction } = worst as Coming;
  return {
    lat: place.lat,
    lng: place.lng,
    timeMs: coming[first]?.timeMs ?? 0,
    type: 'anchorage_exposure',
    severity: speed >= Math.min(ANCHORAGE_DANGER_KTS, windSpeedDanger) ? 'danger' : 'warning',
    message: isTurned(worst as Coming) ? predictive.exposure : predictive.galeAtAnchor,
    values: {
      shift: Math.round(shift),
      speed: Math.round(speed),
      from: inBothLanguages((language) => formatLetters(compass8(direction), language)),
    },
  };
}

function figureOf({ data: { windShift, pressure, pressureChange, windSpeed } }: WeatherAnomaly): string {
  if (windShift !== undefined) return `${Math.round(windShift)}°`;
  if (pressure !== undefined) return `${Math.round(pressure)} hPa`;
  if (pressureChange !== undefined) return `${formatPressureChange(pressureChange)}/3 h`;
  return `${Math.round(windSpeed ?? 0)} kts`;
}

/** What the hours on the way announce, of each kind the worst of a storm. Nothing that lies behind her, or where she isn't then. */
export function announcedOnTheWay(hours: readonly PlacedHour[], fromMs: number): PredictiveAlert[] {
  const anomalies = detectWeatherAnomalies(hours, fromMs).flatMap((anomaly): PredictiveAlert[] => {
    const { severity, type, title, time } = anomaly;
    // A rise of the wind is told from a lower one on already.
    if (severity === 'info' || type === 'wind_escalation') return [];
    const timeMs = instantMs(time.length > 10 ? time : `${time}T12:00`);
    const hour = hours.find((each) => each.timeMs >= Math.max(timeMs, fromMs)) ?? hours.at(-1);
    if (!hour) return [];
    const { lat, lng } = hour;
    return [
      {
        lat,
        lng,
        timeMs: hour.timeMs,
        type: 'pressure_anomaly',
        severity,
        message: predictive.anomaly,
        values: { title: { text: title }, figure: figureOf(anomaly) },
      },
    ];
  });
  return dedupeAlerts([...detectWeatherDegradation(hours, fromMs), ...anomalies]);
}

/** The worst first, and of each type only the worst of one storm. */
export function dedupeAlerts(alerts: readonly PredictiveAlert[]): PredictiveAlert[] {
  const worstFirst = [...alerts].sort((a, b) => a.severity.localeCompare(b.severity));
  return worstFirst.filter(
    (alert, i) =>
      !worstFirst
        .slice(0, i)
        .some(({ type, ...worse }) => type === alert.type && isSameWeather(worse, alert)),
  );
}
