import type { Polar } from './polar';

/** Above the fastest ocean racers, but below a speed whose decimal point was lost. */
const MAX_BOAT_KN = 40;
const MAX_WIND_KN = 80;

/** A table that ends before this angle has no speeds for running. */
const RUNNING_FROM_DEG = 150;

/** What looks wrong in a polar, with the values for the question to the sailor. */
export type PolarDoubt =
  | { about: 'speed'; speed: number; angle: number; wind: number }
  | { about: 'angle' | 'wind' | 'ends'; value: number };

/** Returns the first value that is impossible for a boat, or that the table ends too early; null if all looks right. */
export function polarDoubt({ twa, tws, speeds }: Polar): PolarDoubt | null {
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
