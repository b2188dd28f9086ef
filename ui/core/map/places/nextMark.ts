/** Directions of the arrow keys on the screen, where y increases downwards. */
const DIRECTIONS: Record<string, readonly [x: number, y: number]> = {
  ArrowUp: [0, -1],
  ArrowDown: [0, 1],
  ArrowLeft: [-1, 0],
  ArrowRight: [1, 0],
};

interface Point {
  x: number;
  y: number;
}

/** The mark to focus after an arrow key: the nearest one within 45° of its direction. Null without one, and for other keys. */
export function nextMark<T extends Point>(marks: readonly T[], from: Point, key: string): T | null {
  const direction = DIRECTIONS[key];
  if (!direction) return null;
  const [right, down] = direction;
  return nearestMark(
    marks.filter(({ x, y }) => {
      const ahead = (x - from.x) * right + (y - from.y) * down;
      const aside = Math.abs((x - from.x) * down) + Math.abs((y - from.y) * right);
      return ahead > 0 && ahead >= aside;
    }),
    from,
  );
}

/** The mark nearest to a point; null if there are no marks. */
export function nearestMark<T extends Point>(marks: readonly T[], to: Point): T | null {
  let nearest: T | null = null;
  let shortest = Infinity;
  for (const mark of marks) {
    const distance = Math.hypot(mark.x - to.x, mark.y - to.y);
    if (distance < shortest) {
      nearest = mark;
      shortest = distance;
    }
  }
  return nearest;
}
