import type { Polar } from './polar';

/**
 * Maximum plausible boat speed: above that of the fastest ocean racers, but below a speed whose decimal point was lost.
 */
const MAX_BOAT_KN = 40;
const MAX_WIND_KN = 80;

/** A table that ends before this angle has no speeds for running. */
const RUNNING_FROM_DEG = 150;

/**
 * A value that looks wrong in a polar, for the question to the sailor. With `ends` it is the last angle of a table
 * without speeds for running.
 */
export type ImplausibleValue =
  | { about: 'speed'; speed: number; angle: number; wind: number }
  | { about: 'angle' | 'wind' | 'ends'; value: number };

/** Returns the first implausible value of a polar; null if all are plausible. */
export function implausibleValueIn({ twa, tws, speeds }: Polar): ImplausibleValue | null {
  const angle = twa.find((value) => value < 0 || value > 180);
  if (angle !== undefined) return { about: 'angle', value: angle };
  const wind = tws.find((value) => value < 0 || value > MAX_WIND_KN);
  if (wind !== undefined) return { about: 'wind', value: wind };
  const cells = speeds.flatMap((row, i) =>
    row.map((speed, j) => ({ speed, angle: twa[i] ?? 0, wind: tws[j] ?? 0 })),
  );
  const [slowest] = cells.sort((a, b) => a.speed - b.speed);
  const fastest = cells.at(-1);
  if (!slowest || !fastest) return null;
  if (slowest.speed < 0) return { about: 'speed', ...slowest };
  const intoTheWind = cells.find(({ angle, speed }) => angle === 0 && speed > 0);
  if (intoTheWind) return { about: 'speed', ...intoTheWind };
  if (fastest.speed === 0 || fastest.speed > MAX_BOAT_KN) return { about: 'speed', ...fastest };
  const lastAngle = Math.max(...twa);
  return lastAngle < RUNNING_FROM_DEG ? { about: 'ends', value: lastAngle } : null;
}
