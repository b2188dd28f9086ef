/** A point on the chart, in pixels or as a fraction of the world's width. */
export interface Spot {
  x: number;
  y: number;
}

/** Drops each spot that would overlap an earlier one, so the most important must come first. Keeps the order. */
export function withoutOverlaps<T extends Spot>(spots: readonly T[], gapX: number, gapY: number): T[] {
  const keptSpots = new Map<string, T[]>();
  return spots.filter((spot) => {
    const column = Math.floor(spot.x / gapX);
    const row = Math.floor(spot.y / gapY);
    for (let c = column - 1; c <= column + 1; c++) {
      for (let r = row - 1; r <= row + 1; r++) {
        const near = keptSpots.get(`${c},${r}`);
        if (near?.some(({ x, y }) => Math.abs(x - spot.x) < gapX && Math.abs(y - spot.y) < gapY))
          return false;
      }
    }
    const key = `${column},${row}`;
    const cell = keptSpots.get(key);
    if (cell) cell.push(spot);
    else keptSpots.set(key, [spot]);
    return true;
  });
}
