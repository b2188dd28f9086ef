import { degToRad, normalizeAngle180, normalizeAngle360, radToDeg } from '../../onboard/signalk/units';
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
/** A small craft reports every half minute: a single report may be a yaw. */
const LONGEST_MEMORY_MS = 90_000;
const REPORTS = 3;
/** Whoever changes more has altered course or speed, and nobody waits for more reports. */
const YAW_DEG = 15;
const YAW_KN = 1;

export function steadied(
  before: Steadied | null,
  { cog, sog }: Pick<Moving, 'cog' | 'sog'>,
  now: number,
  reportsEveryMs = 0,
): Steadied {
  if (!before || now <= before.at) return { cog, sog, speed: sog, since: now, at: now };
  const passed = now - before.at;
  const isYaw =
    Math.abs(normalizeAngle180(cog - before.cog)) < YAW_DEG && Math.abs(sog - before.sog) < YAW_KN;
  const memory = isYaw
    ? Math.min(LONGEST_MEMORY_MS, Math.max(MEMORY_MS, REPORTS * reportsEveryMs))
    : MEMORY_MS;
  const weight = Math.min(1, passed / Math.min(memory, now - before.since + passed));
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
