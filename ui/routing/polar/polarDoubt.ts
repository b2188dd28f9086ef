import type { Polar } from './polar';

/** Knots. The fastest ocean racers stay below; a lost decimal point doesn't. */
const FASTEST_BOAT = 40;
const STRONGEST_WIND = 80;

/** A table that ends earlier says nothing of running: its last speed would hold there. */
const RUNNING_FROM = 150;

export type PolarDoubt =
  | { about: 'speed'; speed: number; angle: number; wind: number }
  | { about: 'angle' | 'wind' | 'ends'; value: number };

/** What no boat does, and so most likely a slip in the file, or what a table lacks; null when all is possible. */
export function polarDoubt({ twa, tws, speeds }: Polar): PolarDoubt | null {
  const angle = twa.find((value) => value < 0 || value > 180);
  if (angle !== undefined) return { about: 'angle', value: angle };
  const wind = tws.find((value) => value < 0 || value > STRONGEST_WIND);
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
  if (fastest.speed === 0 || fastest.speed > FASTEST_BOAT) return { about: 'speed', ...fastest };
  const last = Math.max(...twa);
  return last < RUNNING_FROM ? { about: 'ends', value: last } : null;
}
