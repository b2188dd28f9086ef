import { angleBetween } from '../../../common/angles';

/** Ships under way tell of themselves so often, and a bearing that was wrong for a moment is right again. */
const CERTAIN_MS = 10_000;
/** While the boat turns, a late picture or compass puts ships where they aren't. */
const TURNED_DEG = 30;

/** Since when no transponder told of a ship in sight, without a break, and where the bow pointed then. */
interface Missed {
  since: number;
  heading: number;
}

type MissedShips = ReadonlyMap<string, Missed>;
export const NONE_MISSED: MissedShips = new Map();

/** For the ships that no transponder tells of now. Without a heading nobody can compare, and it begins anew. */
export function missShips(
  before: MissedShips,
  ships: readonly { id: string }[],
  heading: number | null,
  at: number,
): MissedShips {
  if (heading === null) return NONE_MISSED;
  return new Map(
    ships.map(({ id }) => {
      const missed = before.get(id);
      const isSteady = missed && angleBetween(missed.heading, heading) < TURNED_DEG;
      return [id, isSteady ? missed : { since: at, heading }];
    }),
  );
}

/** Only a receiver that was heard meanwhile can have missed it: a dead one hears no ship at all. */
export const isWithoutAis = (missed: Missed | undefined, heardAt: number | null) =>
  missed !== undefined && heardAt !== null && heardAt - missed.since >= CERTAIN_MS;

/** A ship behind a wave or a sail comes back as a new one, near its old bearing. */
const HIDDEN_MS = 5 * 60_000;
const MOVED_DEG = 20;

interface InSight {
  id: string;
  /** Degrees true. */
  bearing: number;
}

/** A ship without a transponder that the sailor has been told of, and when it was last seen. */
export interface ToldShip extends InSight {
  at: number;
}

/** Which of these are new to the sailor, and all that he then knows of. */
export function newToSailor(
  told: readonly ToldShip[],
  inSight: readonly (InSight & { isDark: boolean })[],
  at: number,
): { fresh: InSight[]; told: ToldShip[] } {
  const fresh: InSight[] = [];
  const seen: ToldShip[] = [];
  const ids = new Set(inSight.map(({ id }) => id));
  let hidden = told.filter((ship) => !ids.has(ship.id) && Math.abs(at - ship.at) < HIDDEN_MS);
  for (const { id, bearing, isDark } of inSight) {
    const isTold = told.some((ship) => ship.id === id);
    if (!isTold && !isDark) continue;
    seen.push({ id, bearing, at });
    if (isTold) continue;
    const back = hidden.find((ship) => angleBetween(ship.bearing, bearing) < MOVED_DEG);
    if (back) hidden = hidden.filter((ship) => ship !== back);
    else fresh.push({ id, bearing });
  }
  return { fresh, told: [...hidden, ...seen] };
}
