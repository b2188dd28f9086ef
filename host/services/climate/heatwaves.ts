import { RAD } from '../../../common/angles';
import { foldLongitude } from '../../../common/sphere';

/** A day's marine heatwaves as observed by satellite. The first row can be the southernmost or the northernmost. */
export interface HeatwaveGrid {
  lats: ArrayLike<number>;
  lngs: ArrayLike<number>;
  /** Row by row: 0 for none, to 5 for beyond extreme. */
  categories: ArrayLike<number>;
  /** 0 is open water. */
  mask: ArrayLike<number>;
}

const CELL_DEG = 0.5;
const ROWS = 180 / CELL_DEG;
const COLUMNS = 360 / CELL_DEG;
/** The highest category in the result. NOAA's category 5, "beyond extreme", counts as 4. */
const HIGHEST = 4;
/** Minimum size of the heatwaves that are listed as events, some 150 miles across. There are thousands of smaller ones. */
const MIN_EVENT_CELLS = 25;
const KM_PER_DEG = 111.2;

const LABELS = { 1: 'Moderate', 2: 'Strong', 3: 'Severe', 4: 'Extreme' };

const latOf = (row: number) => (row + 0.5) * CELL_DEG - 90;
const lngOf = (column: number) => (column + 0.5) * CELL_DEG - 180;
const round = (value: number) => Number(value.toFixed(2));

/**
 * Reduces the grid to cells of half a degree, with the southernmost row first. Each cell gets the category that at least half
 * of its water reaches.
 */
function halfDegreeCells({ lats, lngs, categories, mask }: HeatwaveGrid): Uint8Array {
  const counts = new Uint32Array(ROWS * COLUMNS * (HIGHEST + 1));
  const columns = Array.from(lngs, (lng) =>
    Math.min(COLUMNS - 1, Math.floor((foldLongitude(lng) + 180) / CELL_DEG)),
  );
  for (let y = 0; y < lats.length; y++) {
    const row = Math.min(ROWS - 1, Math.floor(((lats[y] ?? 0) + 90) / CELL_DEG));
    for (let x = 0; x < columns.length; x++) {
      const index = y * columns.length + x;
      const category = categories[index] ?? -1;
      if (mask[index] !== 0 || category < 0 || category > HIGHEST + 1) continue;
      const slot = (row * COLUMNS + (columns[x] ?? 0)) * (HIGHEST + 1) + Math.min(HIGHEST, category);
      counts[slot] = (counts[slot] ?? 0) + 1;
    }
  }
  return Uint8Array.from({ length: ROWS * COLUMNS }, (_, cell) => {
    const countByCategory = counts.subarray(cell * (HIGHEST + 1), (cell + 1) * (HIGHEST + 1));
    const half = countByCategory.reduce((sum, count) => sum + count, 0) / 2;
    let reached = 0;
    for (let category = HIGHEST; category > 0; category--) {
      reached += countByCategory[category] ?? 0;
      if (reached > 0 && reached >= half) return category;
    }
    return 0;
  });
}

/**
 * Flood fill: the cells of the heatwave that `start` belongs to. If it crosses 180°, its column numbers continue below 0 or
 * beyond the last column.
 */
function connectedCells(cells: Uint8Array, visited: Uint8Array, start: number) {
  const connected = [{ row: Math.floor(start / COLUMNS), column: start % COLUMNS }];
  visited[start] = 1;
  for (const { row, column } of connected)
    for (const [north, east] of [
      [0, 1],
      [0, -1],
      [1, 0],
      [-1, 0],
    ] as const) {
      const next = { row: row + north, column: column + east };
      const index = next.row * COLUMNS + ((next.column + COLUMNS) % COLUMNS);
      if (next.row < 0 || next.row >= ROWS || visited[index] || !cells[index]) continue;
      visited[index] = 1;
      connected.push(next);
    }
  return connected.map((cell) => ({
    ...cell,
    category: cells[cell.row * COLUMNS + ((cell.column + COLUMNS) % COLUMNS)] ?? 0,
  }));
}

/** The summary of a heatwave. */
function eventOf(cells: ReturnType<typeof connectedCells>) {
  const mean = (value: (cell: (typeof cells)[number]) => number) =>
    cells.reduce((sum, cell) => sum + value(cell), 0) / cells.length;
  const rows = cells.map(({ row }) => row).sort((a, b) => a - b);
  const columns = cells.map(({ column }) => column).sort((a, b) => a - b);
  const half = CELL_DEG / 2;
  // The centre is the cell nearest to the mean position, which could lie on land, as in a crescent round a cape.
  const meanRow = mean(({ row }) => row);
  const meanColumn = mean(({ column }) => column);
  const distance = ({ row, column }: (typeof cells)[number]) =>
    Math.hypot(row - meanRow, column - meanColumn);
  const centre = cells.reduce((nearest, cell) => (distance(cell) < distance(nearest) ? cell : nearest));
  return {
    bounds: {
      south: latOf(rows[0] ?? 0) - half,
      north: latOf(rows.at(-1) ?? 0) + half,
      west: foldLongitude(lngOf(columns[0] ?? 0) - half),
      east: foldLongitude(lngOf(columns.at(-1) ?? 0) + half),
    },
    centerLat: latOf(centre.row),
    centerLng: foldLongitude(lngOf(centre.column)),
    // A set, because an argument for each cell could be too many.
    maxCategory: Math.max(...new Set(cells.map(({ category }) => category))),
    meanCategory: round(mean(({ category }) => category)),
    cellCount: cells.length,
    approxAreaKm2: Math.round(
      cells.length * mean(({ row }) => Math.cos(latOf(row) * RAD)) * (CELL_DEG * KM_PER_DEG) ** 2,
    ),
  };
}

/** The content of `mhw/current.json`: the day's heatwaves as single cells, and the large ones as events. */
export function heatwavesIn(grid: HeatwaveGrid, date: string, generatedAt: string) {
  const categories = halfDegreeCells(grid);
  const visited = new Uint8Array(categories.length);
  const cells: { lat: number; lng: number; category: number }[] = [];
  const events: ReturnType<typeof eventOf>[] = [];
  for (const [index, category] of categories.entries()) {
    if (category === 0) continue;
    cells.push({ lat: latOf(Math.floor(index / COLUMNS)), lng: lngOf(index % COLUMNS), category });
    const heatwave = visited[index] ? [] : connectedCells(categories, visited, index);
    if (heatwave.length >= MIN_EVENT_CELLS) events.push(eventOf(heatwave));
  }
  events.sort((a, b) => b.maxCategory - a.maxCategory || b.cellCount - a.cellCount);
  return {
    meta: {
      source: 'NOAA Coral Reef Watch',
      dataset: 'NOAA_DHW',
      date,
      gridDeg: CELL_DEG,
      categoryLabels: LABELS,
      generatedAt,
      version: 2,
    },
    events: events.map((event, i) => ({ id: `mhw-${String(i + 1).padStart(4, '0')}`, ...event })),
    cells,
  };
}
