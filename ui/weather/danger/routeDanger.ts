import type { LatLng } from '../../../common/sphere';
import { DAY_MS, HOUR_MS, utcDate } from '../../../common/utcTime';
import { breather } from '../../core/breather';
import type { Text, Values } from '../../core/i18n/texts';
import type { AlertThresholds } from '../alertThresholds';
import { everyHour, type Known, type WeatherHere, type WeatherOnHand, weatherAt } from '../at/weatherAt';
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
  /** The moment of a forecast file that was judged; null for the coming days. */
  momentMs: number | null;
  alerts: RouteForecastAlert[];
  /** The days that were to be judged, and how many that makes over all places. */
  days: string[];
  asked: number;
  /** Tells where the weather judged comes from, and how old it is. All null: nothing was there to judge. */
  judged: (Known<unknown> | null)[];
  /** A forecast file knows the wind and never its gusts: said once, since they would keep all clear days away. */
  lacksGusts: boolean;
  /** Where something isn't fully known, with the days. */
  unknown: { place: SamplePoint; days: string[]; lacks: WeatherPart[] }[];
}

/** What has to be known before a place counts as clear. */
export const PARTS_TO_JUDGE = ['wind', 'sea', 'pressure'] as const;
export type WeatherPart = (typeof PARTS_TO_JUDGE)[number] | 'gusts';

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

const lacksGust = ({ wind }: WeatherHere) => wind !== null && wind.value.gust === null;

const isFromFile = ({ wind }: WeatherHere) => wind?.source === 'file';

/** What isn't known everywhere in this weather. `saysGusts` tells where missing gusts are spoken of elsewhere. */
export function lackedBy(
  weather: readonly WeatherHere[],
  saysGusts: (here: WeatherHere) => boolean = () => false,
): WeatherPart[] {
  const parts = PARTS_TO_JUDGE.filter((part) => weather.some((here) => here[part] === null));
  const unknownGust = weather.some((here) => lacksGust(here) && !saysGusts(here));
  return unknownGust ? [...parts, 'gusts'] : parts;
}

interface DayToJudge {
  day: string;
  hours: readonly WeatherHere[];
}

type Judged = Pick<RouteAlertCheck, 'alerts' | 'unknown' | 'judged' | 'lacksGusts'>;

function judge(place: SamplePoint, days: readonly DayToJudge[], limits: AlertThresholds): Judged {
  const { index: waypointIndex, name: waypointName, lat, lng } = place;
  const alerts = days.flatMap(({ day, hours }) => {
    const found = assessWeather(hours, limits);
    return found ? [{ waypointIndex, waypointName, lat, lng, day, ...found }] : [];
  });
  const judged = days.flatMap(({ hours }) =>
    PARTS_TO_JUDGE.map((part) => hours.find((hour) => hour[part])?.[part] ?? null),
  );
  const lacksGusts = days.some(({ hours }) => hours.some((hour) => lacksGust(hour) && isFromFile(hour)));
  const lacking = days.map(({ day, hours }) => ({ day, lacks: lackedBy(hours, isFromFile) }));
  const unknown = lacking.filter(({ lacks }) => lacks.length > 0);
  const lacks = [...new Set(unknown.flatMap((day) => day.lacks))];
  return {
    alerts,
    judged,
    lacksGusts,
    unknown: unknown.length > 0 ? [{ place, days: unknown.map(({ day }) => day), lacks }] : [],
  };
}

/** What there is to judge a route by. */
export interface RouteToJudge {
  places: readonly SamplePoint[];
  onHand: WeatherOnHand;
  limits: AlertThresholds;
  nowMs: number;
  /** That of the forecast file which the chart shows, to judge it alone; null for the coming days. */
  momentMs: number | null;
}

/** Today and the six days after it, each from now on. */
function comingDays(place: SamplePoint, onHand: WeatherOnHand, nowMs: number): DayToJudge[] {
  const from = Math.floor(nowMs / HOUR_MS) * HOUR_MS;
  const today = Math.floor(nowMs / DAY_MS) * DAY_MS;
  const hours = everyHour(onHand, place, from, (today + FORECAST_DAYS * DAY_MS - from) / HOUR_MS);
  const hoursToday = hours.length - 24 * (FORECAST_DAYS - 1);
  return Array.from({ length: FORECAST_DAYS }, (_, i) => {
    const end = hoursToday + 24 * i;
    const ofDay = hours.slice(Math.max(0, end - 24), end);
    return { day: utcDate(today + i * DAY_MS), hours: ofDay };
  });
}

/** Judges the weather at every place. A long route takes a while, in which the page stays free. */
export async function checkRouteDanger(
  { places, onHand, limits, nowMs, momentMs }: RouteToJudge,
  signal?: AbortSignal,
): Promise<RouteAlertCheck> {
  const breathe = breather();
  const parts: Judged[] = [];
  let days: string[] = [];
  for (const place of places) {
    const toJudge =
      momentMs === null
        ? comingDays(place, onHand, nowMs)
        : [{ day: utcDate(momentMs), hours: [weatherAt(onHand, place, momentMs)] }];
    days = toJudge.map(({ day }) => day);
    parts.push(judge(place, toJudge, limits));
    await breathe();
    signal?.throwIfAborted();
  }
  return {
    momentMs,
    days,
    asked: parts.length * days.length,
    alerts: parts.flatMap(({ alerts }) => alerts),
    unknown: parts.flatMap(({ unknown }) => unknown),
    judged: parts.flatMap(({ judged }) => judged),
    lacksGusts: parts.some(({ lacksGusts }) => lacksGusts),
  };
}
