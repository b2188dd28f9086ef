import { angleBetween, degToRad, directionOf } from '../../../common/angles';
import type { Moving } from './collision';

type Movement = Pick<Moving, 'cog' | 'sog'>;

/** How a vessel moved in about the last minute: one that yaws makes a single course good. */
export interface Steadied extends Movement {
  /** Knots, whichever way it yawed meanwhile. */
  speed: number;
  since: number;
  at: number;
  /** Another movement that it seems to have taken up, and since when; null while it only yaws. */
  next: (Movement & { since: number }) | null;
}

const MEMORY_MS = 30_000;
/** A small craft reports every half minute: a single report may be a yaw. */
const LONGEST_MEMORY_MS = 90_000;
const REPORTS = 3;
/** Whoever changes more has altered course or speed, and nobody waits for more reports. */
const YAW_DEG = 15;
const YAW_KN = 1;
/** No yaw lasts so long, or from one report to the next: then what was before the turn says nothing any more. */
const TURNED_MS = 10_000;

/** In knots. */
const difference = (one: Movement, other: Movement) => {
  const turn = degToRad(one.cog - other.cog);
  return Math.hypot(one.sog - other.sog * Math.cos(turn), other.sog * Math.sin(turn));
};

export function steadied(
  before: Steadied | null,
  { cog, sog }: Movement,
  now: number,
  reportsEveryMs = 0,
): Steadied {
  const anew = { cog, sog, speed: sog, since: now, at: now, next: null };
  if (!before || now <= before.at) return anew;
  const isYaw =
    difference(anew, before) < YAW_KN ||
    (angleBetween(cog, before.cog) < YAW_DEG && Math.abs(sog - before.sog) < YAW_KN);
  const isNext = before.next && difference(anew, before.next) < difference(anew, before);
  const next = isNext ? before.next : isYaw ? null : anew;
  const patience = reportsEveryMs > LONGEST_MEMORY_MS ? 0 : Math.max(TURNED_MS, reportsEveryMs);
  if (next && now - next.since >= patience) return { ...anew, since: next.since };
  const passed = now - before.at;
  const memory = isYaw
    ? Math.min(LONGEST_MEMORY_MS, Math.max(MEMORY_MS, REPORTS * reportsEveryMs))
    : MEMORY_MS;
  const weight = Math.min(1, passed / Math.min(memory, now - before.since + passed));
  const mean = (part: (radians: number) => number) =>
    (1 - weight) * before.sog * part(degToRad(before.cog)) + weight * sog * part(degToRad(cog));
  const [east, north] = [mean(Math.sin), mean(Math.cos)];
  return {
    cog: directionOf(east, north),
    sog: Math.hypot(east, north),
    speed: (1 - weight) * before.speed + weight * sog,
    since: before.since,
    at: now,
    next,
  };
}
