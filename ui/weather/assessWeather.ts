import { maxBy } from '../../common/maxBy';
import type { Text, Values } from '../core/i18n/texts';
import type { AlertThresholds } from './alertThresholds';
import { beyondLimit } from './assessmentTexts';
import type { WeatherHere } from './at/weatherAt';
import { crossSeaOf } from './crossSea';
import { reachedLimits } from './reachedLimits';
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

/** Weather beyond the sailor's limits or with dangerous seas, and the reasons. */
export interface BeyondLimits {
  severity: 'warning' | 'danger';
  reasons: { text: Text; values: Values }[];
  /**
   * The strongest wind and gust, the highest waves with their swell, and the lowest pressure. Directions are those that wind and
   * waves come from.
   */
  forecast: WorstWeather;
}

/** The parts of the weather that must be known before "no danger" can be reported. */
export const PARTS_TO_JUDGE = ['wind', 'sea', 'pressure'] as const;
/** A part of the weather that is compared with the sailor's limits. */
export type WeatherPart = (typeof PARTS_TO_JUDGE)[number] | 'gusts';

const tenth = (value: number) => Math.round(value * 10) / 10;

const rounded = (value: number | null | undefined) => (value == null ? null : tenth(value));

/**
 * Compares the worst weather of some hours with the sailor's limits, and looks for dangerous seas. Null if there is no reason for
 * a warning.
 */
export function assessWeather(hours: readonly WeatherHere[], limits: AlertThresholds): BeyondLimits | null {
  const wind = maxBy(hours, (hour) => hour.wind?.value.speed)?.wind?.value;
  const gust = maxBy(hours, (hour) => hour.wind?.value.gust)?.wind?.value.gust;
  const sea = maxBy(hours, (hour) => hour.sea?.value.height)?.sea?.value;
  const low = maxBy(hours, (hour) => hour.pressure && -hour.pressure.value)?.pressure?.value;
  const judged = { windKn: wind?.speed, gustKn: gust, pressureHpa: low, wavesM: sea?.height };
  const passed = reachedLimits(judged, limits).map(({ quantity, signal, limit }) => ({
    text: beyondLimit[quantity],
    values: { value: tenth(judged[quantity] as number), limit },
    isDanger: signal === 'danger',
  }));
  const reasons = [...passed, ...seaFaults(hours)].sort((a, b) => Number(b.isDanger) - Number(a.isDanger));
  if (reasons.length === 0) return null;
  return {
    severity: reasons.some(({ isDanger }) => isDanger) ? 'danger' : 'warning',
    reasons: reasons.map(({ text, values }) => ({ text, values })),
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

/** Dangerous cross seas, steep and breaking waves, which count even if the waves are below the sailor's limit. */
export function seaFaults(hours: readonly WeatherHere[]) {
  const seas = hours.flatMap(({ sea }) => (sea ? [sea.value] : []));
  const crossing = maxBy(seas.map(crossSeaOf), ({ risk, angle }) => (risk === 'high' ? angle : null));
  const waves = seas.map(({ height, period = 0 }) => waveSteepness(height, period));
  const steepest = maxBy(waves, ({ steep, steepness }) => (steep ? steepness : null));
  const faults: { text: Text; values: Values; isDanger: boolean }[] = [];
  if (crossing)
    faults.push({
      text: beyondLimit.crossSea,
      values: { value: Math.round(crossing.angle) },
      isDanger: true,
    });
  if (steepest) {
    const { steepness, breaking: isDanger } = steepest;
    const text = isDanger ? beyondLimit.breaking : beyondLimit.steep;
    faults.push({ text, values: { value: Math.round(1 / steepness) }, isDanger });
  }
  return faults;
}

/** The parts that are unknown in at least one of the hours. */
export function unknownParts(weather: readonly WeatherHere[]): WeatherPart[] {
  const parts = PARTS_TO_JUDGE.filter((part) =>
    weather.some((weatherOfHour) => weatherOfHour[part] === null),
  );
  return weather.some(({ wind }) => wind?.value.gust === null) ? [...parts, 'gusts'] : parts;
}
