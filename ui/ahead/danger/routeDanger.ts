import { maxBy } from '../../../common/maxBy';
import { type LatLng, pathLengthNm } from '../../../common/sphere';
import { DAY_MS, HOUR_MS, utcDate } from '../../../common/utcTime';
import { breather } from '../../core/breather';
import { placeOnRoute, type RoutePoint } from '../../planning/routes/alongRoute';
import { forecastEndMs } from '../../routing/passage/forecastOnTheWay';
import type { Passage } from '../../routing/passage/simulatePassage';
import { isPlaceUncertain } from '../../routing/passage/wayAhead';
import { type AlertThresholds, limitsAt } from '../../weather/alertThresholds';
import {
  assessWeather,
  type BeyondLimits,
  PARTS_TO_JUDGE,
  type WeatherPart,
} from '../../weather/assessWeather';
import {
  allowsAllClear,
  hourlyWeather,
  type LoadedWeather,
  lacksGusts,
  type WeatherHere,
  type WeatherValue,
} from '../../weather/at/weatherAt';
import type { CycloneAdvisories } from '../../weather/cyclones/cycloneAdvisories';
import { shareOfDangerLimit, figuresOf as valuesToJudge } from '../../weather/reachedLimits';
import { type CycloneDay, cycloneDaysOn } from './cycloneDays';
import { type LegDay, legDayCollector } from './legDays';
import { spellsOf } from './spellsOf';

/** Weather beyond the sailor's limits at a place and hour of the route: the worst of one leg and day. */
export interface RouteForecastAlert extends LatLng, BeyondLimits {
  /** Index of the waypoint before the place. */
  waypointIndex: number;
  /** The name of the leg if the place lies between two waypoints. */
  waypointName: string;
  timeMs: number;
  /** UTC: "2026-12-20". */
  day: string;
  /** Wind or waves as a share of the sailor's danger limit: 1 means that the limit is reached. See `shareOfDangerLimit`. */
  strain: number;
  /** Whether the boat will be at that place at that hour. Otherwise she is elsewhere on the route. */
  isMetByBoat: boolean;
  /** The less severe alert that the boat meets on the same leg and day; null if there is none. */
  alertMetByBoat: RouteForecastAlert | null;
}

/** Sort order: dangers first, then weather that the boat meets, then the stronger weather. */
export const worstFirst = (a: RouteForecastAlert, b: RouteForecastAlert) =>
  Number(b.severity === 'danger') - Number(a.severity === 'danger') ||
  Number(b.isMetByBoat) - Number(a.isMetByBoat) ||
  b.strain - a.strain;

/** Sort order: weather that the boat meets first, then by severity and strength. */
const metFirst = (a: RouteForecastAlert, b: RouteForecastAlert) =>
  Number(b.isMetByBoat) - Number(a.isMetByBoat) ||
  a.severity.localeCompare(b.severity) ||
  b.strain - a.strain;

/**
 * The parts of an hour's weather that are unknown or stale, so that the hour can't count as clear. Gusts aren't among them, because
 * many forecast files have none: `MetWeather.lacksGusts` reports them once for all hours.
 */
export const missingPartsOf = (weather: WeatherHere, nowMs: number): WeatherPart[] =>
  PARTS_TO_JUDGE.filter((part) => !allowsAllClear(weather[part], nowMs));

/** Whether all that is compared with the sailor's limits is known from a recent forecast. */
const isSure = (weather: WeatherHere, nowMs: number) =>
  missingPartsOf(weather, nowMs).length === 0 && !lacksGusts(weather, nowMs);

/** An hour on a leg, with the parts of its weather that are missing. */
interface HourOnLeg {
  waypointIndex: number;
  timeMs: number;
  missingParts: readonly WeatherPart[];
}

/** Days of a leg that couldn't be judged fully. */
export interface UnknownDays {
  /** Index of the waypoint before the leg. */
  waypointIndex: number;
  days: string[];
  missingParts: WeatherPart[];
}

/** Groups the hours with missing parts by leg. */
function unknownDays(hours: readonly HourOnLeg[]): UnknownDays[] {
  const legs = new Map<number, { days: Set<string>; parts: Set<WeatherPart> }>();
  for (const { waypointIndex, timeMs, missingParts } of hours) {
    if (missingParts.length === 0) continue;
    const leg = legs.get(waypointIndex) ?? { days: new Set(), parts: new Set() };
    legs.set(waypointIndex, leg);
    leg.days.add(utcDate(timeMs));
    for (const part of missingParts) leg.parts.add(part);
  }
  return [...legs].map(([waypointIndex, { days, parts }]) => ({
    waypointIndex,
    days: [...days].sort(),
    missingParts: [...parts],
  }));
}

/** Input of the check: a passage, with the weather and the limits to judge it by. */
export interface RouteCheckInput {
  /** The passage, under way the remaining one. */
  passage: Passage;
  waypoints: readonly RoutePoint[];
  onHand: LoadedWeather;
  limits: AlertThresholds;
  cyclones: CycloneAdvisories;
  nowMs: number;
}

type Place = LatLng & { legIndex: number };

/** The alert for one place and hour; null while the weather stays within the limits. */
function alertAt(
  { lat, lng, legIndex }: Place,
  timeMs: number,
  weather: WeatherHere,
  isMetByBoat: boolean,
  { waypoints, limits }: Pick<RouteCheckInput, 'waypoints' | 'limits'>,
): RouteForecastAlert | null {
  const beyondLimits = assessWeather([weather], limitsAt(limits, lat));
  if (!beyondLimits) return null;
  return {
    lat,
    lng,
    waypointIndex: legIndex,
    waypointName: placeOnRoute({ lat, lng }, legIndex, waypoints),
    timeMs,
    day: utcDate(timeMs),
    strain: shareOfDangerLimit(valuesToJudge(weather), limits),
    isMetByBoat,
    alertMetByBoat: null,
    ...beyondLimits,
  };
}

const isWorse = (a: RouteForecastAlert, b: RouteForecastAlert) =>
  a.severity === b.severity ? a.strain > b.strain : a.severity === 'danger';

/** Collects alerts and keeps the worst of each leg and day. */
function alertCollector() {
  const worst = new Map<string, RouteForecastAlert>();
  const keyOf = ({ waypointIndex, day }: RouteForecastAlert) => `${waypointIndex} ${day}`;
  return {
    add(alert: RouteForecastAlert | null) {
      if (!alert) return;
      const worstSoFar = worst.get(keyOf(alert));
      if (!worstSoFar || isWorse(alert, worstSoFar)) worst.set(keyOf(alert), alert);
    },
    /** The alert kept for the same leg and day. */
    ofSameDay: (alert: RouteForecastAlert) => worst.get(keyOf(alert)) ?? null,
    all: () => [...worst.values()],
  };
}

/** The weather that the boat meets on her passage, up to the end of the forecasts. */
export interface MetWeather {
  /** The worst of each leg and day. */
  alerts: RouteForecastAlert[];
  unknown: UnknownDays[];
  /** The departure lies beyond the end of every forecast. */
  isTooEarly: boolean;
  /** No recent source has gusts for some of the hours. Weather within the limits then isn't clear. */
  lacksGusts: boolean;
}

/** Judges the weather at the places and hours where the boat will be. */
export function weatherToMeet(input: Omit<RouteCheckInput, 'onHand' | 'cyclones'>): MetWeather {
  const { passage, nowMs } = input;
  const moments = passage.moments.filter(({ timeMs }) => timeMs < forecastEndMs(nowMs, passage));
  const worst = alertCollector();
  for (const moment of moments) worst.add(alertAt(moment, moment.timeMs, moment.weather, true, input));
  const hours = moments.map(({ legIndex, timeMs, weather }) => ({
    waypointIndex: legIndex,
    timeMs,
    missingParts: missingPartsOf(weather, nowMs),
  }));
  return {
    alerts: worst.all().sort(metFirst),
    unknown: unknownDays(hours),
    isTooEarly: moments.length === 0,
    lacksGusts: moments.some(({ weather }) => lacksGusts(weather, nowMs)),
  };
}

/** A gale that the boat meets: the place and hour at which it begins for her, with its worst weather. */
export interface GaleOnTheWay extends RouteForecastAlert {
  untilMs: number;
}

/** The gales that the boat meets on her passage, each with its own hours: one day can have two. */
export function galesToMeet(input: Omit<RouteCheckInput, 'onHand' | 'cyclones'>): GaleOnTheWay[] {
  const { passage, nowMs } = input;
  const moments = passage.moments.filter(({ timeMs }) => timeMs < forecastEndMs(nowMs, passage));
  const dangers = moments.flatMap((moment) => {
    const alert = alertAt(moment, moment.timeMs, moment.weather, true, input);
    return alert?.severity === 'danger' ? [alert] : [];
  });
  return spellsOf(dangers).map((gale) => {
    const [first] = gale;
    const { strain, reasons } = maxBy(gale, (hour) => hour.strain) ?? first;
    return { ...first, strain, reasons, untilMs: gale.at(-1)?.timeMs ?? first.timeMs };
  });
}

/** The result of checking the coming days along the passage, as far as the boat gets within the forecast. */
export interface RouteAlertCheck extends MetWeather {
  /** The first hour checked: the one in which the check was made. */
  fromMs: number;
  /** The coming days, UTC. `knownDays` are those on which the weather is known at all places checked. */
  days: string[];
  knownDays: string[];
  legDays: LegDay[];
  /** Distance that the boat sails before the forecast ends. */
  checkedNm: number;
  /** Last hour up to which the weather is known at all places checked. Null if there is none. */
  knownUntilMs: number | null;
  /** The days on which a cyclone threatens any place checked, or on which that isn't known. */
  cycloneDays: CycloneDay[];
  /** The values that were judged, to show their source and age. Empty if there was no weather data. */
  judged: (WeatherValue<unknown> | null)[];
}

const SAMPLE_NM = 20;

/**
 * A place every 20 miles along the passage, one at the start of each leg, and the last that the boat reaches within the
 * forecast.
 */
function samplePlaces({ moments }: Passage, endMs: number): { places: Place[]; checkedNm: number } {
  const reachedMoments = moments.filter(({ timeMs }) => timeMs < endMs);
  const places: Place[] = [];
  let sailedNm = 0;
  let lastSampleNm = 0;
  reachedMoments.forEach((moment, i) => {
    sailedNm += pathLengthNm(reachedMoments.slice(Math.max(0, i - 1), i + 1));
    const isDue = sailedNm - lastSampleNm >= SAMPLE_NM || reachedMoments[i - 1]?.legIndex !== moment.legIndex;
    if (!isDue && i < reachedMoments.length - 1) return;
    places.push(moment);
    lastSampleNm = sailedNm;
  });
  return { places, checkedNm: sailedNm };
}

/**
 * Judges every coming hour at each place, regardless of where the boat is then. Pauses after each place, so that the page stays
 * responsive.
 */
async function judgeEveryHour(
  places: readonly Place[],
  { fromMs, endMs }: { fromMs: number; endMs: number },
  input: RouteCheckInput,
  signal?: AbortSignal,
) {
  const { passage, onHand, nowMs } = input;
  const yieldToPage = breather();
  const worst = alertCollector();
  const legDays = legDayCollector();
  const incompleteHours: HourOnLeg[] = [];
  const judged: (WeatherValue<unknown> | null)[] = [];
  let areGustsMissing = false;
  for (const { legIndex, timeMs, weather } of passage.moments)
    if (timeMs < endMs) legDays.addMetHour(legIndex, timeMs, weather, isSure(weather, nowMs));
  for (const place of places) {
    const waypointIndex = place.legIndex;
    for (const hour of hourlyWeather(onHand, place, fromMs, (endMs - fromMs) / HOUR_MS)) {
      const { timeMs } = hour;
      worst.add(alertAt(place, timeMs, hour, false, input));
      const missingParts = missingPartsOf(hour, nowMs);
      legDays.addHour(waypointIndex, timeMs, hour, missingParts.length === 0);
      if (missingParts.length > 0) incompleteHours.push({ waypointIndex, timeMs, missingParts });
      judged.push(...PARTS_TO_JUDGE.flatMap((part) => hour[part] ?? []));
      areGustsMissing ||= timeMs <= passage.arrivalMs && lacksGusts(hour, nowMs);
    }
    await yieldToPage();
    signal?.throwIfAborted();
  }
  return { alerts: worst.all(), legDays: legDays.all(), incompleteHours, judged, areGustsMissing };
}

/**
 * Returns one alert for each leg and day: the one that the boat meets, unless there is a more severe one while she is
 * elsewhere.
 */
function mergedAlerts(
  metAlerts: readonly RouteForecastAlert[],
  alertsAnywhere: readonly RouteForecastAlert[],
): RouteForecastAlert[] {
  const worst = alertCollector();
  for (const alert of metAlerts) worst.add(alert);
  for (const alert of alertsAnywhere) {
    const met = worst.ofSameDay(alert);
    if (met?.severity !== alert.severity && met?.severity !== 'danger')
      worst.add({ ...alert, alertMetByBoat: met });
  }
  return worst.all().sort(metFirst);
}

/** Judges the coming days along the passage, with one alert for each leg and day. */
export async function checkRouteDanger(
  input: RouteCheckInput,
  signal?: AbortSignal,
): Promise<RouteAlertCheck> {
  const { passage, cyclones, nowMs } = input;
  const endMs = forecastEndMs(nowMs, passage);
  const fromMs = Math.floor(nowMs / HOUR_MS) * HOUR_MS;
  const { places, checkedNm } = samplePlaces(passage, endMs);
  const met = weatherToMeet(input);
  const anywhere = await judgeEveryHour(places, { fromMs, endMs }, input, signal);
  const { incompleteHours, legDays, judged, areGustsMissing } = anywhere;
  const days = Array.from({ length: Math.ceil((endMs - fromMs) / DAY_MS) }, (_, i) =>
    utcDate(fromMs + i * DAY_MS),
  );
  const incompleteDays = new Set(incompleteHours.map(({ timeMs }) => utcDate(timeMs)));
  const firstIncompleteMs = incompleteHours.reduce((first, { timeMs }) => Math.min(first, timeMs), endMs);
  const isWayKnown = places.length > 0 && !isPlaceUncertain(passage, nowMs);
  return {
    isTooEarly: met.isTooEarly,
    fromMs,
    days,
    checkedNm,
    judged,
    lacksGusts: areGustsMissing,
    alerts: mergedAlerts(met.alerts, anywhere.alerts),
    legDays,
    knownDays: isWayKnown ? days.filter((day) => !incompleteDays.has(day)) : [],
    knownUntilMs: firstIncompleteMs > fromMs && isWayKnown ? firstIncompleteMs - HOUR_MS : null,
    cycloneDays: await cycloneDaysOn(places, { fromMs, endMs }, cyclones, nowMs, signal),
    // Unknown hours after the arrival don't matter.
    unknown: unknownDays(incompleteHours.filter(({ timeMs }) => timeMs <= passage.arrivalMs)),
  };
}
