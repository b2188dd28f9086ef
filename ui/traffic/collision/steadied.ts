import { degToRad, normalizeAngle360, radToDeg } from '../../onboard/signalk/units';
import type { Moving } from './collision';

/** How a vessel moved in about the last minute: one that yaws makes a single course good. */
export interface Steadied extends Pick<Moving, 'cog' | 'sog'> {
  /** Knots, whichever way it yawed meanwhile. */
  speed: number;
  since: number;
  at: number;
}

/** After a turn the old course is gone within the minute. */
const MEMORY_MS = 30_000;

export function steadied(
  before: Steadied | null,
  { cog, sog }: Pick<Moving, 'cog' | 'sog'>,
  now: number,
): Steadied {
  if (!before || now <= before.at) return { cog, sog, speed: sog, since: now, at: now };
  const passed = now - before.at;
  const weight = Math.min(1, passed / Math.min(MEMORY_MS, now - before.since + passed));
  const mean = (part: (radians: number) => number) =>
    (1 - weight) * before.sog * part(degToRad(before.cog)) + weight * sog * part(degToRad(cog));
  const [east, north] = [mean(Math.sin), mean(Math.cos)];
  return {
    cog: normalizeAngle360(radToDeg(Math.atan2(east, north))),
    sog: Math.hypot(east, north),
    speed: (1 - weight) * before.speed + weight * sog,
    since: before.since,
    at: now,
  };
}
