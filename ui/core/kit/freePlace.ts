export interface Place {
  x: number;
  y: number;
}

export interface Box extends Place {
  width: number;
  height: number;
}

/** Something that a panel should leave free. */
export interface Taken extends Box {
  /** How bad it is to cover it. */
  weight: number;
}

/** So bad is it to cover a button or the forecast's time. Another panel weighs 1: it can be moved, or closed. */
export const BUTTONS_WEIGH = 40;

/** Between a panel, its neighbours and the edge of the chart. */
export const GAP = 10;
/** What an open panel needs to be of use. The rest of it can be reached by scrolling. */
export const USEFUL_PX = 230;
/** Its head and one row of buttons, rather than that another panel's buttons are covered. */
const LEAST_PX = 140;

const overlap = (from: number, length: number, otherFrom: number, otherLength: number) =>
  Math.max(0, Math.min(from + length, otherFrom + otherLength) - Math.max(from, otherFrom));

const within = (value: number, length: number, room: number) =>
  Math.max(GAP, Math.min(value, room - length - GAP));

/** Where it covers least of what is taken; among such places the one nearest to the wish. */
export function bestPlace(box: Box, room: Pick<Box, 'width' | 'height'>, taken: readonly Taken[]) {
  const beside = (of: (t: Taken) => number[]) => taken.flatMap(of);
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

/** Enough of the chart to see a place and what is around it. */
export const SIGHT_PX = 160;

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

/** How long a panel can grow there, down to the next neighbour below. */
export function heightAt(panel: Box, room: Pick<Box, 'height'>, taken: readonly Taken[]): number {
  const below = taken.filter(
    ({ x, y, width }) => y >= panel.y + panel.height && overlap(panel.x, panel.width, x, width) > 0,
  );
  return Math.min(room.height, ...below.map(({ y }) => y)) - GAP - panel.y;
}

/**
 * Finds a panel room on the chart, as near as can be to the place that `wished` names. `height` is what it has there,
 * down to the next neighbour: a long panel rather scrolls than covers another. On a full chart it covers panels, but
 * leaves the buttons free as long as it can.
 */
export function freePlace(
  wished: Box,
  room: Pick<Box, 'width' | 'height'>,
  taken: readonly Taken[],
): Place & { height: number } {
  const whole = bestPlace(wished, room, taken);
  if (whole.covered === 0) return { x: whole.x, y: whole.y, height: room.height - GAP - whole.y };
  const placeFor = (height: number) => ({ height, ...bestPlace({ ...wished, height }, room, taken) });
  const useful = placeFor(Math.min(wished.height, USEFUL_PX));
  const least = useful.covered > 0 ? placeFor(Math.min(wished.height, LEAST_PX)) : useful;
  const part = least.covered === 0 ? least : useful;
  // A full chart's panels are covered anyway, a button never for length's sake.
  const next = part.covered === 0 ? taken : taken.filter(({ weight }) => weight >= BUTTONS_WEIGH);
  const height = heightAt({ ...wished, ...part }, room, next);
  return { x: part.x, y: part.y, height };
}
