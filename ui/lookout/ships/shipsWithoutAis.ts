import { angleBetween } from '../../../common/angles';

/** Time without an AIS match after which a ship counts as one without AIS. The transponder of a moving ship reports more often. */
const CERTAIN_MS = 10_000;
/** Turn of the boat after which `CERTAIN_MS` starts again: bearings from the camera are wrong during a turn. */
const TURNED_DEG = 30;

/** A ship in sight without an AIS match: start time of this state, and the boat's heading at that time. */
interface UnmatchedShip {
  since: number;
  heading: number;
}

/** Ships in sight without an AIS match, by the camera's id for the ship. */
export type UnmatchedShips = ReadonlyMap<string, UnmatchedShip>;
export const NONE_UNMATCHED: UnmatchedShips = new Map();

/** Updates the ships without a match. Pass null for the heading while ships can't be compared with AIS: that clears them. */
export function updateUnmatchedShips(
  before: UnmatchedShips,
  unmatched: readonly { id: string }[],
  heading: number | null,
  now: number,
): UnmatchedShips {
  if (heading === null) return NONE_UNMATCHED;
  return new Map(
    unmatched.map(({ id }) => {
      const shipBefore = before.get(id);
      const isSteady = shipBefore && angleBetween(shipBefore.heading, heading) < TURNED_DEG;
      return [id, isSteady ? shipBefore : { since: now, heading }];
    }),
  );
}

/**
 * Whether a ship certainly sends no AIS. `heardAt` is when the receiver last heard any ship: time after that doesn't count,
 * because the receiver may be broken.
 */
export const isWithoutAis = (ship: UnmatchedShip | undefined, heardAt: number | null) =>
  ship !== undefined && heardAt !== null && heardAt - ship.since >= CERTAIN_MS;

/** A ship that was hidden by a wave or a sail gets a new id. It is recognised if it reappears soon and near its old bearing. */
const HIDDEN_MS = 5 * 60_000;
const MOVED_DEG = 20;

interface InSight {
  id: string;
  /** Degrees true. */
  bearing: number;
}

/** A ship without AIS that was reported to the sailor. */
export interface ReportedShip extends InSight {
  lastSeenAt: number;
}

/** Returns the ships without AIS (`isDark`) that weren't reported yet, and the updated list of reported ones. */
export function newToSailor(
  reportedBefore: readonly ReportedShip[],
  inSight: readonly (InSight & { isDark: boolean })[],
  now: number,
): { newShips: InSight[]; reportedShips: ReportedShip[] } {
  const newShips: InSight[] = [];
  const reportedInSight: ReportedShip[] = [];
  const idsInSight = new Set(inSight.map(({ id }) => id));
  let hidden = reportedBefore.filter(
    (ship) => !idsInSight.has(ship.id) && Math.abs(now - ship.lastSeenAt) < HIDDEN_MS,
  );
  for (const { id, bearing, isDark } of inSight) {
    const isReported = reportedBefore.some((ship) => ship.id === id);
    if (!isReported && !isDark) continue;
    reportedInSight.push({ id, bearing, lastSeenAt: now });
    if (isReported) continue;
    const reappeared = hidden.find((ship) => angleBetween(ship.bearing, bearing) < MOVED_DEG);
    if (reappeared) hidden = hidden.filter((ship) => ship !== reappeared);
    else newShips.push({ id, bearing });
  }
  return { newShips, reportedShips: [...hidden, ...reportedInSight] };
}
