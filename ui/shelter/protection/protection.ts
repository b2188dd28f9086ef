import { HOUR_MS } from '../../../common/utcTime';
import { allowsAllClear, type WeatherHour } from '../../weather/at/weatherAt';
import type { WaveState } from '../../weather/passage/weatherGrid';
import { PROTECTION_ALERT_THRESHOLD } from './alertThreshold';
import { type ShelterSector, sectorProtectionScore } from './sectors';

export const SHELTER_WIND_WEIGHT = 0.7;
export const SHELTER_SWELL_WEIGHT = 0.3;

/** How well a place is sheltered in some weather, each from 0 to 100. */
export interface ProtectionScores {
  windScore: number;
  /** Null where the sea is unknown: then the wind counts alone. */
  swellScore: number | null;
  overallScore: number;
}

export interface ProtectionHour extends WeatherHour {
  /** Null where the wind is unknown. */
  scores: ProtectionScores | null;
}

/** The higher of swell and sea, and where it comes from; null where either is unknown. */
export function seaAgainst({
  height,
  direction,
  swellHeight = 0,
  swellDirection,
}: WaveState): { heightM: number; fromDeg: number } | null {
  const isSwell = swellHeight > height;
  const fromDeg = isSwell ? swellDirection : direction;
  if (fromDeg === undefined) return height === 0 && !isSwell ? { heightM: 0, fromDeg: 0 } : null;
  return { heightM: isSwell ? swellHeight : height, fromDeg };
}

/** Null where the wind is unknown, which is no shelter. */
export function scoreShelterProtection(
  sectors: readonly ShelterSector[],
  { wind, sea }: Pick<WeatherHour, 'wind' | 'sea'>,
): ProtectionScores | null {
  if (!wind) return null;
  const windScore = sectorProtectionScore(sectors, wind.value.direction, wind.value.speed);
  const against = sea && seaAgainst(sea.value);
  const swellScore = against && sectorProtectionScore(sectors, against.fromDeg, against.heightM * 10);
  const overallScore =
    swellScore === null
      ? windScore
      : Math.round(SHELTER_WIND_WEIGHT * windScore + SHELTER_SWELL_WEIGHT * swellScore);
  return { windScore, swellScore, overallScore };
}

export const protectionHours = (
  sectors: readonly ShelterSector[],
  hours: readonly WeatherHour[],
): ProtectionHour[] => hours.map((hour) => ({ ...hour, scores: scoreShelterProtection(sectors, hour) }));

/** Who anchors stays the night. */
export const NIGHT_HOURS = 24;

/** The hour of the least shelter, the first of equal ones; null where no wind is known. */
export const leastSheltered = (hours: readonly ProtectionHour[]): ProtectionHour | null =>
  hours.reduce<ProtectionHour | null>((least, hour) => {
    if (!hour.scores) return least;
    return !least?.scores || hour.scores.overallScore < least.scores.overallScore ? hour : least;
  }, null);

/** Whether the wind of the whole night is known from a forecast of today: what is missing may be the gale. */
export const isNightKnown = (hours: readonly WeatherHour[], nowMs: number): boolean =>
  hours.length > NIGHT_HOURS && hours.every(({ wind }) => allowsAllClear(wind, nowMs));

/** Higher than this a sea that comes in makes a place untenable, however little wind there is. */
const ROLLING_M = 1;

/** The hour of the highest sea that comes in; null where none does. The wind outweighs it in the score. */
export function rollingHour(hours: readonly ProtectionHour[]): { timeMs: number; heightM: number } | null {
  const rolling = hours.flatMap(({ timeMs, sea, scores }) => {
    const heightM = (sea && seaAgainst(sea.value)?.heightM) ?? 0;
    const comesIn = heightM >= ROLLING_M && (scores?.swellScore ?? 100) < PROTECTION_ALERT_THRESHOLD;
    return comesIn ? [{ timeMs, heightM }] : [];
  });
  return rolling.sort((a, b) => b.heightM - a.heightM || a.timeMs - b.timeMs)[0] ?? null;
}

export const fullHour = (timeMs: number) => Math.floor(timeMs / HOUR_MS) * HOUR_MS;

/** Every display of a score has the same bands: good, fair, poor and none. */
const BANDS = [
  { from: 80, colour: '#4ade80' },
  { from: 50, colour: '#facc15' },
  { from: 25, colour: '#fb923c' },
  { from: 0, colour: '#f87171' },
] as const;

export const protectionScoreColor = (score: number): string =>
  BANDS.find(({ from }) => score >= from)?.colour ?? '#f87171';
