import { beforeEach, expect, test } from 'vitest';
import { stubStorage } from '../core/store/storageForTests';
import {
  type ActiveMbtilesChart,
  CELLS,
  chartHeights,
  loadActiveMbtilesCharts,
  moved,
  saveActiveMbtilesCharts,
  toggled,
} from './activeCharts';
import type { MbtilesChartRecord } from './chartDatabase';
import { chartList, placeOf } from './chartList';

let kept: Map<string, string>;
beforeEach(() => {
  kept = stubStorage();
});

const entry = (id: string): ActiveMbtilesChart => ({ id, opacity: 1, visible: true });

test('the one chart of an earlier version is taken over, once', () => {
  kept.set('brivanta-mbtiles-active', 'bay');
  expect(loadActiveMbtilesCharts()).toEqual([entry('bay')]);
  expect([...kept.keys()]).toEqual(['brivanta-mbtiles-active-charts']);
  saveActiveMbtilesCharts([]);
  expect(kept.size).toBe(0);
});

test('a chart goes on top when it is switched on, and moves by one place', () => {
  const list = toggled('c')([entry('b'), entry('a')]);
  const ids = (charts: readonly ActiveMbtilesChart[]) => charts.map(({ id }) => id).join('');
  expect(ids(list)).toBe(`c${CELLS}ba`);
  expect(ids(toggled('b')(list))).toBe(`c${CELLS}a`);
  expect(toggled('c')([entry('c'), entry(CELLS)])).toEqual([]);
  expect(ids(moved('a', 'up')(list))).toBe(`c${CELLS}ab`);
  expect(ids(moved('c', 'down')(list))).toBe(`${CELLS}cba`);
  for (const stays of [moved('c', 'up'), moved('a', 'down'), moved('x', 'up')])
    expect(stays(list)).toBe(list);
});

test.each([
  [2, { a: [10, 10], coarse: [11, 15], fine: [12, 16] }, 13],
  [0, { a: [10, 10], coarse: [11, 11], fine: [12, 12] }, 11],
])('with %i layers of cells an enlarged picture lies below them', (cellLayers, heights, cells) => {
  const found = chartHeights(['fine', 'coarse', CELLS, 'a'], cellLayers);
  expect(found.get(CELLS)?.sharp).toBe(cells);
  for (const [id, [enlarged, sharp]] of Object.entries(heights))
    expect(found.get(id)).toEqual({ enlarged, sharp });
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
  [{}, 'bac'], // those on the map as they lie there, then the newest
  [{ order: 'date' }, 'cba'],
  [{ order: 'size' }, 'abc'],
  [{ filter: 'inactive' }, 'c'],
  [{ query: ' CHART A ' }, 'a'],
  [{ query: '45.5' }, 'b'],
] as const)('the library shows %j as %s', (search, ids) => {
  const active = [entry('b'), entry('a')];
  const all = { query: '', filter: 'all', order: 'layer' } as const;
  expect(
    chartList(LIBRARY, active, { ...all, ...search })
      .map(({ id }) => id)
      .join(''),
  ).toBe(ids);
});

test('a harbour chart across the date line is looked at in its middle and from near enough', () => {
  const harbour = { ...chart('a', 1, 1, [179, -20, -179, -18]), minZoom: 12 };
  expect(placeOf(harbour)).toEqual({ lat: -19, lng: 180, zoom: 12 });
});
