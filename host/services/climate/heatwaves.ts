import { RAD } from '../../../common/angles';
import { foldLongitude } from '../../../common/sphere';

/** A day's heatwaves as satellites see them. Its rows can run either way. */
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
/** What lies beyond "extreme" counts as that. */
const HIGHEST = 4;
/** A heatwave that is named is at least some 150 miles across: there are thousands of smaller ones. */
const LEAST_CELLS = 25;
const KM_PER_DEG = 111.2;

const LABELS = { 1: 'Moderate', 2: 'Strong', 3: 'Severe', 4: 'Extreme' };

const latOf = (row: number) => (row + 0.5) * CELL_DEG - 90;
const lngOf = (column: number) => (column + 0.5) * CELL_DEG - 180;
const round = (value: number) => Number(value.toFixed(2));

/** The category that at least half of each cell's water has reached; row 0 is the southernmost. */
function cellsOf({ lats, lngs, categories, mask }: HeatwaveGrid): Uint8Array {
  const counts = new Uint32Array(ROWS * COLUMNS * (HIGHEST + 1));
  const columns = Array.from(lngs, (lng) =>
    Math.min(COLUMNS - 1, Math.floor((foldLongitude(lng) + 180) / CELL_DEG)),
  );
  for (let y = 0; y < lats.length; y++) {
    const row = Math.min(ROWS - 1, Math.floor(((lats[y] ?? 0) + 90) / CELL_DEG));
    for (let x = 0; x < columns.length; x++) {
      const at = y * columns.length + x;
      const category = categories[at] ?? -1;
      if (mask[at] !== 0 || category < 0 || category > HIGHEST + 1) continue;
      const slot = (row * COLUMNS + (columns[x] ?? 0)) * (HIGHEST + 1) + Math.min(HIGHEST, category);
      counts[slot] = (counts[slot] ?? 0) + 1;
    }
  }
  return Uint8Array.from({ length: ROWS * COLUMNS }, (_, cell) => {
    const own = counts.subarray(cell * (HIGHEST + 1), (cell + 1) * (HIGHEST + 1));
    const half = own.reduce((sum, count) => sum + count, 0) / 2;
    let hotter = 0;
    for (let category = HIGHEST; category > 0; category--) {
      hotter += own[category] ?? 0;
      if (hotter > 0 && hotter >= half) return category;
    }
    return 0;
  });
}

/** The cells that hang together with one, each with its column counted on across 180°. */
function spread(cells: Uint8Array, seen: Uint8Array, start: number) {
  const found = [{ row: Math.floor(start / COLUMNS), column: start % COLUMNS }];
  seen[start] = 1;
  for (const { row, column } of found)
    for (const [north, east] of [
      [0, 1],
      [0, -1],
      [1, 0],
      [-1, 0],
    ] as const) {
      const next = { row: row + north, column: column + east };
      const at = next.row * COLUMNS + ((next.column + COLUMNS) % COLUMNS);
      if (next.row < 0 || next.row >= ROWS || seen[at] || !cells[at]) continue;
      seen[at] = 1;
      found.push(next);
    }
  return found.map((cell) => ({
    ...cell,
    category: cells[cell.row * COLUMNS + ((cell.column + COLUMNS) % COLUMNS)] ?? 0,
  }));
}

function eventOf(cells: ReturnType<typeof spread>) {
  const mean = (of: (cell: (typeof cells)[number]) => number) =>
    cells.reduce((sum, cell) => sum + of(cell), 0) / cells.length;
  const rows = cells.map(({ row }) => row).sort((a, b) => a - b);
  const columns = cells.map(({ column }) => column).sort((a, b) => a - b);
  const half = CELL_DEG / 2;
  // The cell nearest to the middle: that of a crescent round a cape would lie on land.
  const [middleRow, middleColumn] = [mean(({ row }) => row), mean(({ column }) => column)];
  const off = ({ row, column }: (typeof cells)[number]) => Math.hypot(row - middleRow, column - middleColumn);
  const centre = cells.reduce((nearest, cell) => (off(cell) < off(nearest) ? cell : nearest));
  return {
    bounds: {
      south: latOf(rows[0] ?? 0) - half,
      north: latOf(rows.at(-1) ?? 0) + half,
      west: foldLongitude(lngOf(columns[0] ?? 0) - half),
      east: foldLongitude(lngOf(columns.at(-1) ?? 0) + half),
    },
    centerLat: latOf(centre.row),
    centerLng: foldLongitude(lngOf(centre.column)),
    maxCategory: Math.max(...new Set(cells.map(({ category }) => category))),
    meanCategory: round(mean(({ category }) => category)),
    cellCount: cells.length,
    approxAreaKm2: Math.round(
      cells.length * mean(({ row }) => Math.cos(latOf(row) * RAD)) * (CELL_DEG * KM_PER_DEG) ** 2,
    ),
  };
}

/** What `mhw/current.json` tells of a day. */
export function heatwavesIn(grid: HeatwaveGrid, date: string, generatedAt: string) {
  const categories = cellsOf(grid);
  const seen = new Uint8Array(categories.length);
  const cells: { lat: number; lng: number; category: number }[] = [];
  const events: ReturnType<typeof eventOf>[] = [];
  for (const [at, category] of categories.entries()) {
    if (category === 0) continue;
    cells.push({ lat: latOf(Math.floor(at / COLUMNS)), lng: lngOf(at % COLUMNS), category });
    const joined = seen[at] ? [] : spread(categories, seen, at);
    if (joined.length >= LEAST_CELLS) events.push(eventOf(joined));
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
