import { beforeEach, expect, test } from 'vitest';
import { stubStorage } from '../core/store/storageForTests';
import {
  type ActiveMbtilesChart,
  CELLS,
  chartZIndexes,
  loadActiveMbtilesCharts,
  moved,
  saveActiveMbtilesCharts,
  toggled,
} from './activeCharts';
import type { MbtilesChartRecord } from './chartDatabase';
import { chartList, viewOf } from './chartList';

let storage: Map<string, string>;
beforeEach(() => {
  storage = stubStorage();
});

const entry = (id: string): ActiveMbtilesChart => ({ id, opacity: 1, visible: true });

test('the single active chart of an earlier version is migrated, once', () => {
  storage.set('brivanta-mbtiles-active', 'bay');
  expect(loadActiveMbtilesCharts()).toEqual([entry('bay')]);
  expect([...storage.keys()]).toEqual(['brivanta-mbtiles-active-charts']);
  saveActiveMbtilesCharts([]);
  expect(storage.size).toBe(0);
});

test('a chart that is switched on lies on top, and can be moved up and down by one place', () => {
  const list = toggled('c')([entry('b'), entry('a')]);
  const ids = (charts: readonly ActiveMbtilesChart[]) => charts.map(({ id }) => id).join('');
  expect(ids(list)).toBe(`c${CELLS}ba`);
  expect(ids(toggled('b')(list))).toBe(`c${CELLS}a`);
  expect(toggled('c')([entry('c'), entry(CELLS)])).toEqual([]);
  expect(ids(moved('a', 'up')(list))).toBe(`c${CELLS}ab`);
  expect(ids(moved('c', 'down')(list))).toBe(`${CELLS}cba`);
  for (const impossibleMove of [moved('c', 'up'), moved('a', 'down'), moved('x', 'up')])
    expect(impossibleMove(list)).toBe(list);
});

// For each chart the z-indexes of its enlarged and of its sharp tiles. Those of the cells begin at the last number.
test.each([
  [
    'above the ENC cells hide them with sharp tiles, but never with enlarged, blurred ones',
    2,
    { a: [110, 110], coarse: [111, 115], fine: [112, 116] },
    113,
  ],
  [
    'have one z-index for all their tiles if no ENC cells are shown',
    0,
    { a: [110, 110], coarse: [111, 111], fine: [112, 112] },
    111,
  ],
])('charts %s', (_, cellLayers, expected, cellsZIndex) => {
  const zIndexes = chartZIndexes(['fine', 'coarse', CELLS, 'a'], cellLayers);
  expect(zIndexes.get(CELLS)?.sharp).toBe(cellsZIndex);
  for (const [id, [enlarged, sharp]] of Object.entries(expected))
    expect(zIndexes.get(id)).toEqual({ enlarged, sharp });
});

const chart = (id: string, importedAt: number, sizeBytes: number, bounds?: MbtilesChartRecord['bounds']) => ({
  id,
  name: `Chart ${id}`,
  format: 'png',
  minZoom: 0,
  maxZoom: 18,
  tileCount: 1,
  importedAt,
  sizeBytes,
  bounds,
});
const LIBRARY = [chart('a', 1, 30), chart('b', 2, 20, [-71.5, 41, -66.5, 45.5]), chart('c', 3, 10)];

test.each([
  [{}, 'bac'], // active charts in their order on the map, then the others, the newest first
  [{ order: 'date' }, 'cba'],
  [{ order: 'size' }, 'abc'],
  [{ filter: 'inactive' }, 'c'],
  [{ query: ' CHART A ' }, 'a'],
  [{ query: '45.5' }, 'b'],
] as const)('the search %j returns the charts %s', (search, ids) => {
  const active = [entry('b'), entry('a')];
  const defaultSearch = { query: '', filter: 'all', order: 'layer' } as const;
  expect(
    chartList(LIBRARY, active, { ...defaultSearch, ...search })
      .map(({ id }) => id)
      .join(''),
  ).toBe(ids);
});

test('a harbour chart across the date line is shown at its centre, at a zoom where it has tiles', () => {
  const harbour = { ...chart('a', 1, 1, [179, -20, -179, -18]), minZoom: 12 };
  expect(viewOf(harbour)).toEqual({ lat: -19, lng: 180, zoom: 12 });
});
