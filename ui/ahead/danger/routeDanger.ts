import { type LatLng, pathLengthNm } from '../../../common/sphere';
import { DAY_MS, HOUR_MS, utcDate } from '../../../common/utcTime';
import { breather } from '../../core/breather';
import { placeOnRoute, type RoutePoint } from '../../planning/routes/alongRoute';
import { forecastEndMs } from '../../routing/passage/forecastOnTheWay';
import type { Passage } from '../../routing/passage/reckonPassage';
import type { AlertThresholds } from '../../weather/alertThresholds';
import {
  assessWeather,
  type BeyondLimits,
  lacksGust,
  PARTS_TO_JUDGE,
  type WeatherPart,
} from '../../weather/assessWeather';
import {
  allowsAllClear,
  everyHour,
  type WeatherHere,
  type WeatherOnHand,
  type WeatherValue,
} from '../../weather/at/weatherAt';
import { strainOf, figuresOf as valuesToJudge } from '../../weather/reachedLimits';
import { type LegDay, worstOfLegDays } from './legDays';

/** Weather beyond the sailor's limits at a place and hour of the route: the worst of one leg and day. */
export interface RouteForecastAlert extends LatLng, BeyondLimits {
  /** The waypoint before it. */
  waypointIndex: number;
  /** Names the leg where the place lies between two waypoints. */
  waypointName: string;
  timeMs: number;
  /** UTC: "2026-12-20". */
  day: string;
  /** By `strainOf`. */
  strain: number;
  /** The boat is there at that hour; else the weather is there while she is elsewhere. */
  isMet: boolean;
  /** What she meets on that leg and day herself, where that isn't as bad. */
  met: RouteForecastAlert | null;
}

/** Orders alerts: dangers, then what the boat meets herself, then the strongest. */
export const worstFirst = (a: RouteForecastAlert, b: RouteForecastAlert) =>
  Number(b.severity === 'danger') - Number(a.severity === 'danger') ||
  Number(b.isMet) - Number(a.isMet) ||
  b.strain - a.strain;

const isFromFile = ({ wind }: WeatherHere) => wind?.source === 'file';

/** What can't show this hour to be safe: it is unknown or old. That a file has no gusts is said elsewhere, once. */
function unclearIn(here: WeatherHere, nowMs: number): WeatherPart[] {
  const parts = PARTS_TO_JUDGE.filter((part) => !allowsAllClear(here[part], nowMs));
  return lacksGust(here) && !isFromFile(here) ? [...parts, 'gusts'] : parts;
}

/** Days of a leg that couldn't be judged fully. */
export interface UnknownDays {
  /** The waypoint before the leg. */
  waypointIndex: number;
  days: string[];
  lacks: WeatherPart[];
}

function unknownDays(
  unclear: readonly { waypointIndex: number; timeMs: number; lacks: readonly WeatherPart[] }[],
): UnknownDays[] {
  const legs = new Map<number, { days: Set<string>; lacks: Set<WeatherPart> }>();
  for (const { waypointIndex, timeMs, lacks } of unclear) {
    const leg = legs.get(waypointIndex) ?? { days: new Set(), lacks: new Set() };
    legs.set(waypointIndex, leg);
    if (lacks.length > 0) leg.days.add(utcDate(timeMs));
    for (const part of lacks) leg.lacks.add(part);
  }
  return [...legs].flatMap(([waypointIndex, { days, lacks }]) =>
    days.size > 0 ? [{ waypointIndex, days: [...days].sort(), lacks: [...lacks] }] : [],
  );
}

/** What there is to judge of a route. */
export interface RouteToJudge {
  /** What lies before the boat. */
  passage: Passage;
  /** Which leg of the route the passage begins with. */
  firstLeg: number;
  waypoints: readonly RoutePoint[];
  onHand: WeatherOnHand;
  limits: AlertThresholds;
  nowMs: number;
}

type Place = LatLng & { legIndex: number };

function alertAt(
  { lat, lng, legIndex }: Place,
  timeMs: number,
  weather: WeatherHere,
  isMet: boolean,
  { firstLeg, waypoints, limits }: Pick<RouteToJudge, 'firstLeg' | 'waypoints' | 'limits'>,
): RouteForecastAlert | null {
  const found = assessWeather([weather], limits);
  if (!found) return null;
  const waypointIndex = legIndex + firstLeg;
  return {
    lat,
    lng,
    waypointIndex,
    waypointName: placeOnRoute({ lat, lng }, waypointIndex, waypoints),
    timeMs,
    day: utcDate(timeMs),
    strain: strainOf(valuesToJudge(weather), limits),
    isMet,
    met: null,
    ...found,
  };
}

const isWorse = (one: RouteForecastAlert, other: RouteForecastAlert) =>
  one.severity === other.severity ? one.strain > other.strain : one.severity === 'danger';

/** Keeps the worst alert of each leg and day. */
function worstOfDays() {
  const worst = new Map<string, RouteForecastAlert>();
  const keyOf = ({ waypointIndex, day }: RouteForecastAlert) => `${waypointIndex} ${day}`;
  return {
    add(alert: RouteForecastAlert | null) {
      const known = alert && worst.get(keyOf(alert));
      if (alert && (!known || isWorse(alert, known))) worst.set(keyOf(alert), alert);
    },
    like: (alert: RouteForecastAlert) => worst.get(keyOf(alert)) ?? null,
    all: () => [...worst.values()],
  };
}

/** What the boat meets on her passage, as far as a forecast can reach. */
export interface MetWeather {
  /** The worst of each leg and day. */
  alerts: RouteForecastAlert[];
  unknown: UnknownDays[];
  /** No forecast reaches the departure yet. */
  isTooEarly: boolean;
}

export function weatherToMeet(toJudge: Omit<RouteToJudge, 'onHand'>): MetWeather {
  const { passage, firstLeg, nowMs } = toJudge;
  const within = passage.moments.filter(({ timeMs }) => timeMs < forecastEndMs(nowMs));
  const worst = worstOfDays();
  for (const moment of within) worst.add(alertAt(moment, moment.timeMs, moment.weather, true, toJudge));
  const unclear = within.map(({ legIndex, timeMs, weather }) => {
    return { waypointIndex: legIndex + firstLeg, timeMs, lacks: unclearIn(weather, nowMs) };
  });
  return {
    alerts: worst.all().sort(inOrder),
    unknown: unknownDays(unclear),
    isTooEarly: within.length === 0,
  };
}

/** What a check of the coming days has found along the whole passage, and how far it could look. */
export interface RouteAlertCheck extends MetWeather {
  /** The first hour that was looked at: today counts from then on. */
  fromMs: number;
  /** The coming days, UTC, and those on which the whole way is known. */
  days: string[];
  knownDays: string[];
  legDays: LegDay[];
  /** So far the boat gets within the forecast. */
  lookedNm: number;
  /** Until then every hour is known everywhere; null where one of the first is not. */
  knownUntilMs: number | null;
  /** Tells where the weather judged comes from, and how old it is. All null: nothing was there to judge. */
  judged: (WeatherValue<unknown> | null)[];
  /** A forecast file knows the wind and never its gusts: said once, since they would keep all clear days away. */
  lacksGusts: boolean;
}

const PLACES_APART_NM = 20;

/** Places along the passage, with its ends, as far as the boat gets within the forecast. */
function placesWithin({ moments }: Passage, endMs: number): { places: Place[]; lookedNm: number } {
  const within = moments.filter(({ timeMs }) => timeMs < endMs);
  const places: Place[] = [];
  let [lookedNm, placedNm] = [0, 0];
  within.forEach((moment, i) => {
    lookedNm += pathLengthNm(within.slice(Math.max(0, i - 1), i + 1));
    const isDue = lookedNm - placedNm >= PLACES_APART_NM || within[i - 1]?.legIndex !== moment.legIndex;
    if (!isDue && i < within.length - 1) return;
    places.push(moment);
    placedNm = lookedNm;
  });
  return { places, lookedNm };
}

/**
 * Judges the coming days everywhere on the passage, one alert for each leg and day. A long route takes a while, in which
 * the page stays free.
 */
export async function checkRouteDanger(
  toJudge: RouteToJudge,
  signal?: AbortSignal,
): Promise<RouteAlertCheck> {
  const { passage, firstLeg, onHand, nowMs } = toJudge;
  const breathe = breather();
  const endMs = forecastEndMs(nowMs);
  const fromMs = Math.floor(nowMs / HOUR_MS) * HOUR_MS;
  const { places, lookedNm } = placesWithin(passage, endMs);
  const met = weatherToMeet(toJudge);
  const elsewhere = worstOfDays();
  const unclear: { waypointIndex: number; timeMs: number; lacks: WeatherPart[] }[] = [];
  const judged: (WeatherValue<unknown> | null)[] = [];
  const legDays = worstOfLegDays();
  for (const { legIndex, timeMs, weather } of passage.moments)
    if (timeMs < endMs) legDays.addMet(legIndex + firstLeg, timeMs, weather);
  let lacksGusts = false;
  for (const place of places) {
    for (const here of everyHour(onHand, place, fromMs, (endMs - fromMs) / HOUR_MS)) {
      elsewhere.add(alertAt(place, here.timeMs, here, false, toJudge));
      const lacks = unclearIn(here, nowMs);
      const waypointIndex = place.legIndex + firstLeg;
      legDays.add(waypointIndex, here.timeMs, here, lacks.length === 0);
      if (lacks.length > 0) unclear.push({ waypointIndex, timeMs: here.timeMs, lacks });
      judged.push(...PARTS_TO_JUDGE.flatMap((part) => here[part] ?? []));
      lacksGusts ||= lacksGust(here) && isFromFile(here);
    }
    await breathe();
    signal?.throwIfAborted();
  }
  const worst = worstOfDays();
  for (const alert of met.alerts) worst.add(alert);
  for (const alert of elsewhere.all()) {
    const own = worst.like(alert);
    // As bad elsewhere as where she is: hers is the place and hour to tell.
    if (own?.severity !== alert.severity && own?.severity !== 'danger') worst.add({ ...alert, met: own });
  }
  const days = Array.from({ length: Math.ceil((endMs - fromMs) / DAY_MS) }, (_, i) =>
    utcDate(fromMs + i * DAY_MS),
  );
  const firstUnclearMs = unclear.reduce((first, { timeMs }) => Math.min(first, timeMs), endMs);
  return {
    isTooEarly: met.isTooEarly,
    fromMs,
    days,
    lookedNm,
    judged,
    lacksGusts,
    alerts: worst.all().sort(inOrder),
    legDays: legDays.all(),
    knownDays:
      places.length > 0 ? days.filter((day) => !unclear.some((at) => utcDate(at.timeMs) === day)) : [],
    knownUntilMs: firstUnclearMs > fromMs && places.length > 0 ? firstUnclearMs - HOUR_MS : null,
    // What comes after the arrival, and isn't known, is told by how far the check has looked.
    unknown: unknownDays(unclear.filter(({ timeMs }) => timeMs <= passage.arrivalMs)),
  };
}

/** What she meets stands first, and of it the worst. */
const inOrder = (a: RouteForecastAlert, b: RouteForecastAlert) =>
  Number(b.isMet) - Number(a.isMet) || a.severity.localeCompare(b.severity) || b.strain - a.strain;
