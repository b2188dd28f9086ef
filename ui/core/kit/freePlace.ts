/** Finds places for panels, notes and popups on the chart, from plain boxes in pixels. */

export interface Place {
  x: number;
  y: number;
}

export interface Box extends Place {
  width: number;
  height: number;
}

/** Something on the chart that a note or a popup should not cover. */
export interface Obstacle extends Box {
  /** Cost of covering it, for each pixel. */
  weight: number;
}

/** The weight of a button and of the slider for the forecast's time. A panel has much less: it can be moved or folded. */
export const BUTTON_WEIGHT = 40;

/** Distance between a panel, its neighbours and the edge of the chart. */
export const GAP_PX = 10;
/** Minimum size at which an open panel is useful. The rest of its content can be scrolled to. */
export const USEFUL_PX = 230;

export const overlaps = (a: Box, b: Box) =>
  a.x < b.x + b.width && b.x < a.x + a.width && a.y < b.y + b.height && b.y < a.y + a.height;

/** The length that two stretches have in common. */
const commonLength = (from: number, length: number, otherFrom: number, otherLength: number) =>
  Math.max(0, Math.min(from + length, otherFrom + otherLength) - Math.max(from, otherFrom));

const commonArea = (a: Box, b: Box) =>
  commonLength(a.x, a.width, b.x, b.width) * commonLength(a.y, a.height, b.y, b.height);

const clamp = (value: number, length: number, room: number) =>
  Math.max(GAP_PX, Math.min(value, room - length - GAP_PX));

/**
 * Finds the place at which a box covers the least; of several such places, the one nearest to where the box is now. Tries the
 * places beside each obstacle.
 */
export function bestPlace(box: Box, room: Pick<Box, 'width' | 'height'>, obstacles: readonly Obstacle[]) {
  const { width, height } = box;
  const xs = [box.x, ...obstacles.flatMap((o) => [o.x - width - GAP_PX, o.x + o.width + GAP_PX])];
  const ys = [box.y, ...obstacles.flatMap((o) => [o.y - height - GAP_PX, o.y + o.height + GAP_PX])];
  let best = { x: GAP_PX, y: GAP_PX, covered: Number.POSITIVE_INFINITY, distance: Number.POSITIVE_INFINITY };
  for (const x of new Set(xs.map((wanted) => clamp(wanted, width, room.width)))) {
    for (const y of new Set(ys.map((wanted) => clamp(wanted, height, room.height)))) {
      const covered = obstacles.reduce(
        (sum, obstacle) => sum + obstacle.weight * commonArea({ x, y, width, height }, obstacle),
        0,
      );
      const distance = Math.hypot(x - box.x, y - box.y);
      if (covered < best.covered || (covered === best.covered && distance < best.distance))
        best = { x, y, covered, distance };
    }
  }
  return best;
}

/** The largest part of the chart that none of the boxes covers; null if none is `minPx` wide and high. */
export function freeBox(
  room: Pick<Box, 'width' | 'height'>,
  boxes: readonly Box[],
  minPx = USEFUL_PX,
): Box | null {
  /** All stretches from one edge to another that are long enough. */
  const stretches = (length: number, edges: readonly number[]) => {
    const ends = [0, length, ...edges.filter((edge) => edge > 0 && edge < length)];
    return ends.flatMap((from) => ends.filter((to) => to - from >= minPx).map((to) => [from, to] as const));
  };
  const columns = stretches(
    room.width,
    boxes.flatMap(({ x, width }) => [x, x + width]),
  );
  const rows = stretches(
    room.height,
    boxes.flatMap(({ y, height }) => [y, y + height]),
  );
  const freeBoxes = columns
    .flatMap(([x, right]) => rows.map(([y, bottom]) => ({ x, y, width: right - x, height: bottom - y })))
    .filter((candidate) => boxes.every((box) => commonArea(candidate, box) === 0));
  return freeBoxes.reduce<Box | null>(
    (best, box) => (best && best.width * best.height >= box.width * box.height ? best : box),
    null,
  );
}

/**
 * Moves a panel inside the chart if it isn't. Of its height at least `minPx` stay visible; the rest can be scrolled
 * to.
 */
export function placeInside(
  { x, y, width, height }: Box,
  room: Pick<Box, 'width' | 'height'>,
  minPx = USEFUL_PX,
): Place {
  return { x: clamp(x, width, room.width), y: clamp(y, Math.min(height, minPx), room.height) };
}
