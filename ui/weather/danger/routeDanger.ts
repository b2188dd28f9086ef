import type { LatLng } from '../../../common/sphere';
import { DAY_MS, HOUR_MS, utcDate } from '../../../common/utcTime';
import type { Text, Values } from '../../core/i18n/texts';
import type { AlertThresholds } from '../alertThresholds';
import { type Known, type WeatherHere, type WeatherOnHand, weatherAt, weatherHours } from '../at/weatherAt';
import { crossSeaOf } from '../crossSea';
import { passedLimits } from '../passedLimits';
import { waveSteepness } from '../seaState';
import type { SamplePoint } from './alongRoute';
import { reasons as texts } from './texts';

/** A day, or a moment of a forecast file, at which the weather of a place goes beyond the sailor's limits. */
export interface RouteForecastAlert extends LatLng {
  waypointIndex: number;
  waypointName: string;
  /** UTC: "2026-12-20". */
  day: string;
  severity: 'warning' | 'danger';
  reasons: { text: Text; values: Values }[];
  /** The worst of the day, each value with the direction that it comes from. */
  forecast: WorstWeather;
}

interface WorstWeather {
  windSpeed: number | null;
  windDir: number | null;
  windGust: number | null;
  pressure: number | null;
  waveHeight: number | null;
  waveDir: number | null;
  swellHeight: number | null;
}

/** What a check has found, and where it couldn't look. */
export interface RouteAlertCheck {
  alerts: RouteForecastAlert[];
  /** The days that were to be judged, and how many that makes over all places. */
  days: string[];
  asked: number;
  /** Tells where the weather judged comes from, and how old it is. */
  judged: (Known<unknown> | null)[];
  /** Where something isn't fully known, with the days. */
  unknown: { place: SamplePoint; days: string[]; lacks: WeatherPart[] }[];
}

/** What has to be known before a place counts as clear. */
const PARTS = ['wind', 'sea', 'pressure'] as const;
export type WeatherPart = (typeof PARTS)[number];

const FORECAST_DAYS = 7;

const tenth = (value: number) => Math.round(value * 10) / 10;

/** The hour in which something is at its highest. */
function worst(
  hours: readonly WeatherHere[],
  amount: (hour: WeatherHere) => number | null | undefined,
): WeatherHere | null {
  const ofHour = (hour: WeatherHere | null) => (hour && amount(hour)) ?? Number.NEGATIVE_INFINITY;
  return hours.reduce<WeatherHere | null>((most, hour) => (ofHour(hour) > ofHour(most) ? hour : most), null);
}

const rounded = (value: number | null | undefined) => (value == null ? null : tenth(value));

/** What the hours of a day, or a single moment, hold against the sailor's limits. Null when nothing reaches them. */
export function assessWeather(
  hours: readonly WeatherHere[],
  limits: AlertThresholds,
): Pick<RouteForecastAlert, 'severity' | 'reasons' | 'forecast'> | null {
  const wind = worst(hours, (hour) => hour.wind?.value.speed)?.wind?.value;
  const gust = worst(hours, (hour) => hour.wind?.value.gust)?.wind?.value.gust;
  const sea = worst(hours, (hour) => hour.sea?.value.height)?.sea?.value;
  const low = worst(hours, (hour) => hour.pressure && -hour.pressure.value)?.pressure?.value;
  const judged = { windKn: wind?.speed, gustKn: gust, pressureHpa: low, wavesM: sea?.height };
  const passed = passedLimits(judged, limits).map(({ by, signal, limit }) => ({
    text: texts[by],
    values: { value: tenth(judged[by] as number), limit },
    isDanger: signal === 'danger',
  }));
  const found = [...passed, ...seaFaults(hours)];
  if (found.length === 0) return null;
  return {
    severity: found.some(({ isDanger }) => isDanger) ? 'danger' : 'warning',
    reasons: found.map(({ text, values }) => ({ text, values })),
    forecast: {
      windSpeed: rounded(wind?.speed),
      windDir: wind ? Math.round(wind.direction) : null,
      windGust: rounded(gust),
      pressure: rounded(low),
      waveHeight: rounded(sea?.height),
      waveDir: sea?.direction === undefined ? null : Math.round(sea.direction),
      swellHeight: rounded(sea?.swellHeight),
    },
  };
}

const CROSS_SEAS = { none: 0, moderate: 1, high: 2 };

/** Seas that are dangerous for another reason than their height. */
function seaFaults(hours: readonly WeatherHere[]) {
  const seas = hours.flatMap(({ sea }) => (sea ? [sea.value] : []));
  const crossings = seas.map(crossSeaOf).sort((a, b) => CROSS_SEAS[b.risk] - CROSS_SEAS[a.risk]);
  const steepest = seas
    .map(({ height, period = 0 }) => waveSteepness(height, period))
    .filter(({ breaking }) => breaking)
    .sort((a, b) => b.steepness - a.steepness);
  const faults: { text: Text; values: Values; isDanger: boolean }[] = [];
  const [crossing] = crossings;
  if (crossing && crossing.risk !== 'none') {
    const isDanger = crossing.risk === 'high';
    const text = isDanger ? texts.crossSeaHigh : texts.crossSea;
    faults.push({ text, values: { value: Math.round(crossing.angle) }, isDanger });
  }
  const [breaking] = steepest;
  if (breaking) {
    const value = Math.round(1 / breaking.steepness);
    faults.push({ text: texts.breaking, values: { value }, isDanger: true });
  }
  return faults;
}

const lackedBy = (hours: readonly WeatherHere[], expected: number) =>
  PARTS.filter((part) => hours.filter((hour) => hour[part] !== null).length < expected);

type Judged = Pick<RouteAlertCheck, 'alerts' | 'unknown' | 'judged'>;

function judge(
  place: SamplePoint,
  days: readonly { day: string; hours: readonly WeatherHere[]; lacks: WeatherPart[] }[],
  limits: AlertThresholds,
): Judged {
  const { index: waypointIndex, name: waypointName, lat, lng } = place;
  const alerts = days.flatMap(({ day, hours }) => {
    const found = assessWeather(hours, limits);
    return found ? [{ waypointIndex, waypointName, lat, lng, day, ...found }] : [];
  });
  const judged = days.flatMap(({ hours }) => hours.slice(0, 1).flatMap(({ wind, sea }) => [wind, sea]));
  const unknown = days.filter(({ lacks }) => lacks.length > 0);
  if (unknown.length === 0) return { alerts, judged, unknown: [] };
  const lacks = PARTS.filter((part) => unknown.some((day) => day.lacks.includes(part)));
  return { alerts, judged, unknown: [{ place, days: unknown.map(({ day }) => day), lacks }] };
}

const together = (parts: readonly Judged[], days: string[]): RouteAlertCheck => ({
  alerts: parts.flatMap(({ alerts }) => alerts),
  unknown: parts.flatMap(({ unknown }) => unknown),
  judged: parts.flatMap(({ judged }) => judged),
  days,
  asked: parts.length * days.length,
});

/** Today and the six days after it, each from now on, at every place. */
export function checkComingDays(
  places: readonly SamplePoint[],
  onHand: WeatherOnHand,
  limits: AlertThresholds,
  nowMs: number,
): RouteAlertCheck {
  const from = Math.floor(nowMs / HOUR_MS) * HOUR_MS;
  const today = Math.floor(nowMs / DAY_MS) * DAY_MS;
  const hoursLeft = (today + FORECAST_DAYS * DAY_MS - from) / HOUR_MS;
  const days = Array.from({ length: FORECAST_DAYS }, (_, i) => utcDate(today + i * DAY_MS));
  const parts = places.map((place) => {
    const hours = weatherHours(onHand, place, from, hoursLeft);
    const byDay = days.map((day, i) => {
      const start = today + i * DAY_MS;
      const ofDay = hours.filter(({ timeMs }) => timeMs >= start && timeMs < start + DAY_MS);
      const expected = i === 0 ? hoursLeft - 24 * (FORECAST_DAYS - 1) : 24;
      return { day, hours: ofDay, lacks: lackedBy(ofDay, expected) };
    });
    return judge(place, byDay, limits);
  });
  return together(parts, days);
}

/** One moment, at every place: that of the forecast file which the chart shows. */
export function checkMoment(
  places: readonly SamplePoint[],
  onHand: WeatherOnHand,
  limits: AlertThresholds,
  timeMs: number,
): RouteAlertCheck {
  const parts = places.map((place) => {
    const weather = weatherAt(onHand, place, timeMs);
    return judge(place, [{ day: utcDate(timeMs), hours: [weather], lacks: lackedBy([weather], 1) }], limits);
  });
  return together(parts, [utcDate(timeMs)]);
}
