import { beforeEach, expect, test } from 'vitest';
import { stubStorage } from '../core/store/storageForTests';
import {
  type ActiveMbtilesChart,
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
  expect(ids(list)).toBe('cba');
  expect(ids(toggled('b')(list))).toBe('ca');
  expect(ids(moved('a', 'up')(list))).toBe('cab');
  expect(ids(moved('c', 'down')(list))).toBe('bca');
  for (const stays of [moved('c', 'up'), moved('a', 'down'), moved('x', 'up')])
    expect(stays(list)).toBe(list);
});

const chart = (id: string, importedAt: number, sizeBytes: number, bounds?: MbtilesChartRecord['bounds']) => ({
  ...{ id, name: `Chart ${id}`, format: 'png', minZoom: 0, maxZoom: 18, tileCount: 1 },
  ...{ importedAt, sizeBytes, bounds },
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
