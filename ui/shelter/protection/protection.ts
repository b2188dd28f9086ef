import { maxBy } from '../../../common/maxBy';
import { HOUR_MS } from '../../../common/utcTime';
import { allowsAllClear, type WeatherHour, type WeatherValue } from '../../weather/at/weatherAt';
import type { WaveState, Wind } from '../../weather/passage/weatherGrid';
import { PROTECTION_ALERT_THRESHOLD } from './alertThreshold';
import { type ShelterSector, sectorProtectionScore } from './sectors';

export const SHELTER_WIND_WEIGHT = 0.7;
export const SHELTER_SWELL_WEIGHT = 0.3;

/** How well a place is protected in an hour's weather, from 0 to 100. */
export interface ProtectionScores {
  windScore: number;
  /** Null if the sea is unknown. The overall score is then that of the wind. */
  swellScore: number | null;
  overallScore: number;
}

/** Waves of this height that run into an anchorage make it untenable, however little wind there is. */
const ROLLING_M = 1;

export interface ProtectionHour extends WeatherHour {
  /** Null where the wind is unknown. */
  scores: ProtectionScores | null;
  /** Height of the sea that runs in and makes the anchorage untenable; null without one. */
  rollingM: number | null;
}

/**
 * The total sea, or the swell if that is higher, with the direction it comes from. Null if there are waves from an unknown
 * direction.
 */
export function dominantSea({
  height,
  direction,
  swellHeight = 0,
  swellDirection,
  period,
  swellPeriod,
}: WaveState): { heightM: number; fromDeg: number; periodS?: number | undefined } | null {
  const isSwell = swellHeight > height;
  const fromDeg = isSwell ? swellDirection : direction;
  if (fromDeg === undefined) return height === 0 && !isSwell ? { heightM: 0, fromDeg: 0 } : null;
  return { heightM: isSwell ? swellHeight : height, fromDeg, periodS: isSwell ? swellPeriod : period };
}

const windScoreOf = (sectors: readonly ShelterSector[], { direction, speed }: Wind) =>
  sectorProtectionScore(sectors, direction, speed);

/** Null if the sea's direction is unknown. The function expects knots of wind: a metre of waves counts as ten. */
function seaScoreOf(sectors: readonly ShelterSector[], sea: WaveState): number | null {
  const waves = dominantSea(sea);
  return waves && sectorProtectionScore(sectors, waves.fromDeg, waves.heightM * 10);
}

/** Scores the protection from an hour's wind and sea. Null if the wind is unknown. */
export function scoreShelterProtection(
  sectors: readonly ShelterSector[],
  { wind, sea }: Pick<WeatherHour, 'wind' | 'sea'>,
): ProtectionScores | null {
  if (!wind) return null;
  const windScore = windScoreOf(sectors, wind.value);
  const swellScore = sea && seaScoreOf(sectors, sea.value);
  const overallScore =
    swellScore === null
      ? windScore
      : Math.round(SHELTER_WIND_WEIGHT * windScore + SHELTER_SWELL_WEIGHT * swellScore);
  return { windScore, swellScore, overallScore };
}

/** What the witnesses say of an hour's wind or sea, the strongest first. */
const allSaid = <T>(strongest: WeatherValue<T> | null): WeatherValue<T>[] =>
  strongest
    ? [strongest, ...(strongest.said ?? []).map((value) => ({ ...value, said: strongest.said }))]
    : [];

/**
 * Adds the protection scores to the weather of each hour. Of what the witnesses say, the wind and the sea count from which the place
 * is protected least: the strongest may come over land.
 */
export const protectionHours = (
  sectors: readonly ShelterSector[],
  hours: readonly WeatherHour[],
): ProtectionHour[] =>
  hours.map((hour) => {
    const seas = allSaid(hour.sea).map((sea) => ({ sea, score: seaScoreOf(sectors, sea.value) }));
    const wind = maxBy(allSaid(hour.wind), ({ value }) => -windScoreOf(sectors, value));
    const sea = maxBy(seas, ({ score }) => score && -score)?.sea ?? hour.sea;
    const rolling = seas.flatMap(({ sea, score }) => {
      const heightM = dominantSea(sea.value)?.heightM ?? 0;
      return heightM >= ROLLING_M && (score ?? 100) < PROTECTION_ALERT_THRESHOLD ? [heightM] : [];
    });
    const weather = { ...hour, wind, sea };
    return {
      ...weather,
      scores: scoreShelterProtection(sectors, weather),
      rollingM: rolling.length > 0 ? Math.max(...rolling) : null,
    };
  });

/** Assumed length of a stay at anchor, for which an anchorage is scored. */
export const STAY_HOURS = 24;

/** The hour with the lowest score, the first one if several are equal. Null if no wind is known. */
export const leastSheltered = (hours: readonly ProtectionHour[]): ProtectionHour | null =>
  maxBy(hours, ({ scores }) => scores && -scores.overallScore);

/** Whether the wind is known for all 24 hours from a forecast less than a day old. A missing hour could hold a gale. */
export const isWindKnownForStay = (hours: readonly WeatherHour[], nowMs: number): boolean =>
  hours.length > STAY_HOURS && hours.every(({ wind }) => allowsAllClear(wind, nowMs));

/**
 * The hour with the highest sea that makes the anchorage untenable; null without any. Reported besides the score, in which the
 * wind outweighs the sea.
 */
export function rollingHour(hours: readonly ProtectionHour[]): { timeMs: number; heightM: number } | null {
  const rolling = hours.flatMap(({ timeMs, rollingM }) =>
    rollingM === null ? [] : [{ timeMs, heightM: rollingM }],
  );
  return rolling.sort((a, b) => b.heightM - a.heightM || a.timeMs - b.timeMs)[0] ?? null;
}

export const startOfHour = (timeMs: number) => Math.floor(timeMs / HOUR_MS) * HOUR_MS;

/** Good, fair, poor and no protection. The icons have the same bands. */
const BANDS = [
  { minScore: 80, colour: '#4ade80' },
  { minScore: 50, colour: '#facc15' },
  { minScore: 25, colour: '#fb923c' },
  { minScore: 0, colour: '#f87171' },
] as const;

export const protectionScoreColor = (score: number): string =>
  BANDS.find(({ minScore }) => score >= minScore)?.colour ?? '#f87171';
