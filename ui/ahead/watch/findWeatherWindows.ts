import { directionOf, RAD } from '../../../common/angles';
import { compass8 } from '../../../common/compass';
import { HOUR_MS, utcText } from '../../../common/utcTime';
import type { AlertThresholds } from '../../weather/alertThresholds';
import { allowsAllClear, lacksGusts, type WeatherHour } from '../../weather/at/weatherAt';

export const WINDOW_MIN_HOURS = 6;
/**
 * Range of wind and gusts in a weather window. With less wind a boat motors. The sailor's own limits apply where they are lower
 * than the maxima.
 */
export const WINDOW_MIN_WIND_KTS = 8;
export const WINDOW_MAX_WIND_KTS = 20;
export const WINDOW_GUST_CAP_KTS = 25;
export const WINDOW_EXCELLENT_MIN_HOURS = 18;
const WINDOW_WAVE_GOOD_M = 1.5;
const WINDOW_WAVE_FAIR_M = 2;
/** In a departure window, gusts may exceed the limit for the wind by this factor. */
const CALM_GUST_FACTOR = 1.4;

export type WindowQuality = 'excellent' | 'good' | 'moderate';

/** A run of hours that are all known and within the sailor's limits. */
interface Spell {
  startMs: number;
  /** Start of the last hour. */
  endMs: number;
  durationHours: number;
  avgWindSpeed: number;
  maxWindSpeed: number;
}

/** A spell with a good sailing breeze. */
export interface WeatherWindow extends Spell {
  minWindSpeed: number;
  avgWindDir: number;
  /** "SW" */
  dominantWindDir: string;
  maxWindGust: number;
  avgWaveHeight: number;
  maxWaveHeight: number;
  avgPressure: number | null;
  /** 0 to 100. */
  score: number;
  quality: WindowQuality;
}

/** A spell calm enough to leave in. */
export type CalmDepartureWindow = Spell;

/** An hour whose wind, gusts and sea are known from a forecast less than a day old. */
interface KnownHour {
  timeMs: number;
  windKn: number;
  gustKn: number;
  fromDeg: number;
  wavesM: number;
  pressureHpa: number | null;
}

function knownHour(hour: WeatherHour, nowMs: number): KnownHour | null {
  const { timeMs, wind, sea, pressure } = hour;
  if (!wind || !sea || wind.value.gust === null || lacksGusts(hour, nowMs)) return null;
  if (!allowsAllClear(wind, nowMs) || !allowsAllClear(sea, nowMs)) return null;
  const { speed: windKn, gust: gustKn, direction: fromDeg } = wind.value;
  return { timeMs, windKn, gustKn, fromDeg, wavesM: sea.value.height, pressureHpa: pressure?.value ?? null };
}

/** The last hour before the first gap in wind, gusts or sea; null if the first hour already lacks one of them. */
export function knownUntilMs(hours: readonly WeatherHour[], nowMs: number): number | null {
  const firstGap = hours.findIndex((hour) => !knownHour(hour, nowMs));
  const lastKnownHour = firstGap < 0 ? hours.at(-1) : hours[firstGap - 1];
  return lastKnownHour?.timeMs ?? null;
}

type Run = [KnownHour, ...KnownHour[]];

/**
 * Runs of at least six consecutive hours that all qualify. An unknown hour ends a run, as does a sea beyond the limit.
 */
function runsOf(
  hours: readonly WeatherHour[],
  { waveHeightWarn, waveHeightDanger }: AlertThresholds,
  nowMs: number,
  qualifies: (hour: KnownHour) => boolean,
): Run[] {
  const runs: Run[] = [];
  let run: KnownHour[] = [];
  const endRun = () => {
    const [first, ...others] = run;
    if (first && run.length >= WINDOW_MIN_HOURS) runs.push([first, ...others]);
    run = [];
  };
  for (const weatherHour of hours) {
    const hour = knownHour(weatherHour, nowMs);
    const isWithinLimits =
      hour !== null && hour.wavesM < Math.min(waveHeightWarn, waveHeightDanger) && qualifies(hour);
    const previousHour = run.at(-1);
    if (previousHour && previousHour.timeMs + HOUR_MS !== weatherHour.timeMs) endRun();
    if (isWithinLimits) run.push(hour);
    else endRun();
  }
  endRun();
  return runs;
}

const roundToTenth = (value: number) => Math.round(value * 10) / 10;
const mean = (values: readonly number[]) => values.reduce((sum, value) => sum + value, 0) / values.length;

function spellOf(run: Run): Spell {
  const winds = run.map(({ windKn }) => windKn);
  return {
    startMs: run[0].timeMs,
    endMs: (run.at(-1) as KnownHour).timeMs,
    durationHours: run.length,
    avgWindSpeed: roundToTenth(mean(winds)),
    maxWindSpeed: roundToTenth(Math.max(...winds)),
  };
}

/** Finds spells with a good sailing breeze in the hours of a place or of a passage, the best first. */
export function findWeatherWindows(
  hours: readonly WeatherHour[],
  limits: AlertThresholds,
  nowMs: number,
): WeatherWindow[] {
  const maxWindKn = Math.min(limits.windSpeedWarn, WINDOW_MAX_WIND_KTS);
  const maxGustKn = Math.min(limits.windGustWarn, WINDOW_GUST_CAP_KTS);
  const isBreeze = ({ windKn, gustKn }: KnownHour) =>
    windKn >= WINDOW_MIN_WIND_KTS && windKn <= maxWindKn && gustKn <= maxGustKn;
  return runsOf(hours, limits, nowMs, isBreeze)
    .map(buildWeatherWindow)
    .sort((a, b) => b.score - a.score);
}

function buildWeatherWindow(run: Run): WeatherWindow {
  const spell = spellOf(run);
  const waves = run.map(({ wavesM }) => wavesM);
  const pressures = run.flatMap(({ pressureHpa }) => pressureHpa ?? []);
  const directions = run.map(({ fromDeg }) => fromDeg);
  const figures = {
    ...spell,
    maxWindGust: roundToTenth(Math.max(...run.map(({ gustKn }) => gustKn))),
    maxWaveHeight: roundToTenth(Math.max(...waves)),
  };
  return {
    ...figures,
    minWindSpeed: roundToTenth(Math.min(...run.map(({ windKn }) => windKn))),
    avgWindDir: Math.round(circularMeanDeg(directions)) % 360,
    dominantWindDir: dominantCompassPoint(directions),
    avgWaveHeight: roundToTenth(mean(waves)),
    avgPressure: pressures.length > 0 ? Math.round(mean(pressures)) : null,
    ...scoreWeatherWindow(figures),
  };
}

/** Minimum duration in hours, and the points for it. The first row that a window reaches counts. */
const DURATION_POINTS = [
  [48, 30],
  [36, 25],
  [24, 20],
  [12, 12],
  [0, 5],
] as const;
const BEST_WIND_KN = 14;

const wavePoints = (metres: number) =>
  metres <= 1 ? 15 : metres <= WINDOW_WAVE_GOOD_M ? 12 : metres <= WINDOW_WAVE_FAIR_M ? 7 : 2;
const clamp = (min: number, max: number, value: number) => Math.max(min, Math.min(max, value));

type ScoredValues = Pick<
  WeatherWindow,
  'durationHours' | 'avgWindSpeed' | 'maxWindSpeed' | 'maxWindGust' | 'maxWaveHeight'
>;

/** Scores duration, wind near 14 knots, steadiness, gusts and waves. A short window is never excellent. */
export function scoreWeatherWindow(spell: ScoredValues): Pick<WeatherWindow, 'score' | 'quality'> {
  const { durationHours, avgWindSpeed, maxWindSpeed, maxWindGust, maxWaveHeight } = spell;
  const points =
    (DURATION_POINTS.find(([hours]) => durationHours >= hours)?.[1] ?? 0) +
    Math.max(0, 35 - 3 * Math.abs(avgWindSpeed - BEST_WIND_KN)) +
    clamp(0, 5, 5 - (maxWindSpeed - avgWindSpeed)) +
    clamp(0, 15, 3 * (WINDOW_GUST_CAP_KTS - maxWindGust)) +
    wavePoints(maxWaveHeight);
  const score = Math.round(clamp(0, 100, points));
  const isLong = durationHours >= WINDOW_EXCELLENT_MIN_HOURS;
  return { score, quality: score >= 70 && isLong ? 'excellent' : score >= 45 ? 'good' : 'moderate' };
}

/** Finds spells calm enough to leave in, in the order of time. A spell without any wind counts, too. */
export function findCalmDepartureWindows(
  hours: readonly WeatherHour[],
  limits: AlertThresholds,
  nowMs: number,
): CalmDepartureWindow[] {
  const maxWindKn = Math.min(limits.windSpeedWarn, WINDOW_MAX_WIND_KTS);
  const maxGustKn = Math.min(limits.windGustWarn, CALM_GUST_FACTOR * maxWindKn);
  const isCalm = ({ windKn, gustKn }: KnownHour) => windKn < maxWindKn && gustKn < maxGustKn;
  return runsOf(hours, limits, nowMs, isCalm).map(spellOf);
}

/** Circular mean of directions in degrees, from 0 up to but not including 360. */
export const circularMeanDeg = (directions: readonly number[]): number =>
  directionOf(
    directions.reduce((sum, degrees) => sum + Math.sin(degrees * RAD), 0),
    directions.reduce((sum, degrees) => sum + Math.cos(degrees * RAD), 0),
  );

/** The most frequent direction as one of eight compass points; the first one if two are equally frequent. */
export function dominantCompassPoint(directions: readonly number[]): string {
  const counts = new Map<string, number>();
  for (const point of directions.map(compass8)) counts.set(point, (counts.get(point) ?? 0) + 1);
  const maxCount = Math.max(...counts.values());
  return [...counts].find(([, count]) => count === maxCount)?.[0] ?? 'N';
}

/** "2026-06-14T06:00-12-13.4": the window's start, duration in hours and mean wind. */
export const weatherWindowKey = ({ startMs, durationHours, avgWindSpeed }: Spell) =>
  `${utcText(startMs)}-${durationHours}-${avgWindSpeed}`;

/** Hours until a window opens; 0 once it has. */
export const hoursUntil = ({ startMs }: Pick<Spell, 'startMs'>, nowMs: number) =>
  Math.max(0, Math.round((startMs - nowMs) / HOUR_MS));

/** "8-14" */
export const windRange = ({ minWindSpeed, maxWindSpeed }: WeatherWindow) =>
  [...new Set([minWindSpeed, maxWindSpeed].map(Math.round))].join('-');
