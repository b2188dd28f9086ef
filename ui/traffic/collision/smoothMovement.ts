import { angleBetween, degToRad, directionOf } from '../../../common/angles';
import type { Moving } from './collision';

type Movement = Pick<Moving, 'cog' | 'sog'>;

/** A vessel's course and speed, averaged over the last 30 to 90 seconds so that yawing cancels out. */
export interface SmoothedMovement extends Movement {
  /** Average speed regardless of direction, in knots. `sog` is lower for a vessel that yaws. */
  speed: number;
  /** Start of this movement. */
  since: number;
  updatedAt: number;
  /** A possible new movement and its start, until later reports confirm it; null while the vessel only yaws. */
  next: (Movement & { since: number }) | null;
}

const AVERAGED_MS = 30_000;
/**
 * Maximum averaging time. It is used for small craft, which report every half minute: they are averaged over several reports,
 * because a single one may be a yaw.
 */
const MAX_AVERAGED_MS = 90_000;
const AVERAGED_REPORTS = 3;
/** Smaller differences than these in course and speed count as yawing. */
const YAW_DEG = 15;
const YAW_KN = 1;
/**
 * A difference that lasts this long, and at least until the vessel's next report, is a new movement: the average is restarted.
 * If reports come less often than `MAX_AVERAGED_MS`, a single one is enough.
 */
const TURNED_MS = 10_000;

/** The difference between two movements as vectors, in knots. */
const differenceKn = (a: Movement, b: Movement) => {
  const turn = degToRad(a.cog - b.cog);
  return Math.hypot(a.sog - b.sog * Math.cos(turn), b.sog * Math.sin(turn));
};

/** The smoothed movement after a new report. `reportsEveryMs` is the interval of the vessel's reports, 0 while unknown. */
export function smoothMovement(
  before: SmoothedMovement | null,
  { cog, sog }: Movement,
  now: number,
  reportsEveryMs = 0,
): SmoothedMovement {
  const reported = { cog, sog, speed: sog, since: now, updatedAt: now, next: null };
  if (!before || now <= before.updatedAt) return reported;
  const isYaw =
    differenceKn(reported, before) < YAW_KN ||
    (angleBetween(cog, before.cog) < YAW_DEG && Math.abs(sog - before.sog) < YAW_KN);
  const isNext = before.next && differenceKn(reported, before.next) < differenceKn(reported, before);
  const next = isNext ? before.next : isYaw ? null : reported;
  const confirmedAfterMs = reportsEveryMs > MAX_AVERAGED_MS ? 0 : Math.max(TURNED_MS, reportsEveryMs);
  if (next && now - next.since >= confirmedAfterMs) return { ...reported, since: next.since };

  const passedMs = now - before.updatedAt;
  const averagedMs = isYaw
    ? Math.min(MAX_AVERAGED_MS, Math.max(AVERAGED_MS, AVERAGED_REPORTS * reportsEveryMs))
    : AVERAGED_MS;
  const weight = Math.min(1, passedMs / Math.min(averagedMs, now - before.since + passedMs));
  const average = (component: (radians: number) => number) =>
    (1 - weight) * before.sog * component(degToRad(before.cog)) + weight * sog * component(degToRad(cog));
  const east = average(Math.sin);
  const north = average(Math.cos);
  return {
    cog: directionOf(east, north),
    sog: Math.hypot(east, north),
    speed: (1 - weight) * before.speed + weight * sog,
    since: before.since,
    updatedAt: now,
    next,
  };
}
