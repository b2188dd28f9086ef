import type { WeatherHere } from './at/weatherAt';
import { USUAL_GUST_RATIO } from './grib/decode/gribFile';
import type { Wind } from './passage/weatherGrid';
import { type Comfort, comfortIndex, comfortLabel, seaOf, waveComfortScore } from './seaState';

// The comfort of an hour is that of its sea, and no better than its wind allows: the waves can be from another source, which doesn't know
// of the gale.

type WindAndSea = Pick<WeatherHere, 'wind' | 'sea'>;

/** The wind in knots. Strong gusts count as the wind that usually has them. */
export const windWithGusts = ({ speed, gust }: Pick<Wind, 'speed' | 'gust'>) =>
  Math.max(speed, (gust ?? 0) / USUAL_GUST_RATIO);

/** Beaufort 6. A weaker wind leaves comfort to the sea. */
const STRONG_KN = 22;
/** With so many, a gale scores 28, and 39 knots score 0. Where the waves of that wind are forecast, they score less. */
const POINTS_PER_KNOT = 6;

/** The highest comfort score in a wind, 0 to 100. */
export const comfortInWind = (wind: Pick<Wind, 'speed' | 'gust'>): number =>
  Math.max(0, Math.min(100, Math.round(100 - POINTS_PER_KNOT * (windWithGusts(wind) - STRONG_KN))));

/** Lowest score that is called good. */
export const GOOD_COMFORT = 60;

/**
 * Comfort score, 0 to 100. Null without a wave period, because short, steep waves would be rated like a long swell, unless the wind alone
 * is too strong.
 */
export function comfortScoreOf({ wind, sea }: WindAndSea): number | null {
  const inWind = wind ? comfortInWind(wind.value) : 100;
  if (sea?.value.period !== undefined) return Math.min(inWind, waveComfortScore(seaOf(sea.value)));
  return inWind < GOOD_COMFORT ? inWind : null;
}

/** Comfort index, 1 to 10; null if wind or waves are unknown. `windKn` is the apparent wind of a boat under way. */
export function comfortIndexOf(
  { wind, sea }: WindAndSea,
  windKn = wind?.value.speed ?? 0,
): (Comfort & { index: number }) | null {
  if (!wind || !sea) return null;
  const rating = comfortIndex(seaOf(sea.value), windKn);
  const highest = Math.max(1, comfortInWind(wind.value) / 10);
  return rating.index <= highest ? rating : { index: highest, ...comfortLabel(highest) };
}
