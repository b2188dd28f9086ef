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

test.each([
  [2, { a: 11, [CELLS]: 12, coarse: 14, fine: 15 }],
  [0, { a: 11, [CELLS]: 12, coarse: 12, fine: 13 }],
])('charts above the ENC cells leave room for their %i layers', (cellLayers, expected) => {
  expect(Object.fromEntries(chartZIndexes(['fine', 'coarse', CELLS, 'a'], cellLayers))).toEqual(expected);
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
