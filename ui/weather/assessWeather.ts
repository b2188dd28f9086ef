import type { Text, Values } from '../core/i18n/texts';
import type { AlertThresholds } from './alertThresholds';
import { beyondLimit } from './assessmentTexts';
import type { WeatherHere } from './at/weatherAt';
import { crossSeaOf } from './crossSea';
import { passedLimits } from './passedLimits';
import { waveSteepness } from './seaState';

interface WorstWeather {
  windSpeed: number | null;
  windDir: number | null;
  windGust: number | null;
  pressure: number | null;
  waveHeight: number | null;
  waveDir: number | null;
  swellHeight: number | null;
}

/** Weather beyond the sailor's limits, and why. */
export interface BeyondLimits {
  severity: 'warning' | 'danger';
  reasons: { text: Text; values: Values }[];
  /** Each value with the direction that it comes from. */
  forecast: WorstWeather;
}

/** What has to be known before a place counts as clear. */
export const PARTS_TO_JUDGE = ['wind', 'sea', 'pressure'] as const;
export type WeatherPart = (typeof PARTS_TO_JUDGE)[number] | 'gusts';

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
export function assessWeather(hours: readonly WeatherHere[], limits: AlertThresholds): BeyondLimits | null {
  const wind = worst(hours, (hour) => hour.wind?.value.speed)?.wind?.value;
  const gust = worst(hours, (hour) => hour.wind?.value.gust)?.wind?.value.gust;
  const sea = worst(hours, (hour) => hour.sea?.value.height)?.sea?.value;
  const low = worst(hours, (hour) => hour.pressure && -hour.pressure.value)?.pressure?.value;
  const judged = { windKn: wind?.speed, gustKn: gust, pressureHpa: low, wavesM: sea?.height };
  const passed = passedLimits(judged, limits).map(({ by, signal, limit }) => ({
    text: beyondLimit[by],
    values: { value: tenth(judged[by] as number), limit },
    isDanger: signal === 'danger',
  }));
  const found = [...passed, ...seaFaults(hours)].sort((a, b) => Number(b.isDanger) - Number(a.isDanger));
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
    const text = isDanger ? beyondLimit.crossSeaHigh : beyondLimit.crossSea;
    faults.push({ text, values: { value: Math.round(crossing.angle) }, isDanger });
  }
  const [breaking] = steepest;
  if (breaking) {
    const value = Math.round(1 / breaking.steepness);
    faults.push({ text: beyondLimit.breaking, values: { value }, isDanger: true });
  }
  return faults;
}

export const lacksGust = ({ wind }: WeatherHere) => wind !== null && wind.value.gust === null;

/** What isn't known everywhere in this weather. */
export function lackedBy(weather: readonly WeatherHere[]): WeatherPart[] {
  const parts = PARTS_TO_JUDGE.filter((part) => weather.some((here) => here[part] === null));
  return weather.some(lacksGust) ? [...parts, 'gusts'] : parts;
}
