/** Which way an arrow key leads, on the screen. */
const DIRECTIONS: Record<string, readonly [x: number, y: number]> = {
  ArrowUp: [0, -1],
  ArrowDown: [0, 1],
  ArrowLeft: [-1, 0],
  ArrowRight: [1, 0],
};

interface Spot {
  x: number;
  y: number;
}

/** The mark that an arrow key leads to: the nearest in that quarter of the chart. Null for other keys, and where there is none. */
export function nextMark<T extends Spot>(marks: readonly T[], from: Spot, key: string): T | null {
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

export function nearestMark<T extends Spot>(marks: readonly T[], to: Spot): T | null {
  let nearest: T | null = null;
  let least = Infinity;
  for (const mark of marks) {
    const away = Math.hypot(mark.x - to.x, mark.y - to.y);
    if (away < least) [nearest, least] = [mark, away];
  }
  return nearest;
}
