export interface Place {
  x: number;
  y: number;
}

export interface Box extends Place {
  width: number;
  height: number;
}

/** Something that a note or a popup should leave free. */
export interface Obstacle extends Box {
  /** How bad it is to cover it. */
  weight: number;
}

/** So bad is it to cover a button or the forecast's time. A panel weighs 1: it can be moved, or folded. */
export const BUTTONS_WEIGH = 40;

/** Between a panel, its neighbours and the edge of the chart. */
export const GAP = 10;
/** What an open panel needs to be of use. The rest of it can be reached by scrolling. */
export const USEFUL_PX = 230;

const overlap = (from: number, length: number, otherFrom: number, otherLength: number) =>
  Math.max(0, Math.min(from + length, otherFrom + otherLength) - Math.max(from, otherFrom));

const within = (value: number, length: number, room: number) =>
  Math.max(GAP, Math.min(value, room - length - GAP));

/** Where it covers least of what is taken; among such places the one nearest to the wish. */
export function bestPlace(box: Box, room: Pick<Box, 'width' | 'height'>, taken: readonly Obstacle[]) {
  const beside = (of: (t: Obstacle) => number[]) => taken.flatMap(of);
  const xs = [box.x, ...beside((t) => [t.x - box.width - GAP, t.x + t.width + GAP])];
  const ys = [box.y, ...beside((t) => [t.y - box.height - GAP, t.y + t.height + GAP])];
  let best = { x: GAP, y: GAP, covered: Number.POSITIVE_INFINITY, away: Number.POSITIVE_INFINITY };
  for (const wishedX of new Set(xs)) {
    const x = within(wishedX, box.width, room.width);
    for (const wishedY of new Set(ys)) {
      const y = within(wishedY, box.height, room.height);
      const covered = taken.reduce(
        (sum, t) =>
          sum + t.weight * overlap(x, box.width, t.x, t.width) * overlap(y, box.height, t.y, t.height),
        0,
      );
      const away = Math.hypot(x - box.x, y - box.y);
      if (covered < best.covered || (covered === best.covered && away < best.away))
        best = { x, y, covered, away };
    }
  }
  return best;
}

/** The largest part of the chart that none of this covers; null when none is that large. */
export function freeBox(
  room: Pick<Box, 'width' | 'height'>,
  taken: readonly Box[],
  leastPx = USEFUL_PX,
): Box | null {
  const stretches = (length: number, edges: readonly number[]) => {
    const ends = [0, length, ...edges.filter((edge) => edge > 0 && edge < length)];
    return ends.flatMap((from) => ends.filter((to) => to - from >= leastPx).map((to) => [from, to] as const));
  };
  const across = stretches(
    room.width,
    taken.flatMap(({ x, width }) => [x, x + width]),
  );
  const down = stretches(
    room.height,
    taken.flatMap(({ y, height }) => [y, y + height]),
  );
  const free = across
    .flatMap(([x, right]) => down.map(([y, bottom]) => ({ x, y, width: right - x, height: bottom - y })))
    .filter((box) =>
      taken.every(
        (t) =>
          overlap(box.x, box.width, t.x, t.width) === 0 || overlap(box.y, box.height, t.y, t.height) === 0,
      ),
    );
  return free.reduce<Box | null>(
    (best, box) => (best && best.width * best.height >= box.width * box.height ? best : box),
    null,
  );
}

/** The nearest place inside the chart at which `leastPx` of the height are seen: the rest scrolls. */
export function placeInside(
  { x, y, width, height }: Box,
  room: Pick<Box, 'width' | 'height'>,
  leastPx = USEFUL_PX,
): Place {
  return { x: within(x, width, room.width), y: within(y, Math.min(height, leastPx), room.height) };
}
