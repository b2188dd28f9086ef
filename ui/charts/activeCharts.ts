import * as v from 'valibot';
import { storedList, storedText, whatIsOpen } from '../core/store/storedValue';
import type { MbtilesChartRecord } from './chartDatabase';

/** A chart that the sailor has put on the map. */
export interface ActiveMbtilesChart {
  id: string;
  /** From 0 to 1. */
  opacity: number;
  visible: boolean;
}

const storedCharts = storedList<ActiveMbtilesChart>(
  whatIsOpen('brivanta-mbtiles-active-charts'),
  v.object({
    id: v.string(),
    opacity: v.pipe(v.number(), v.minValue(0), v.maxValue(1)),
    visible: v.boolean(),
  }),
);

/** The one chart of earlier versions. */
const storedChart = storedText('brivanta-mbtiles-active', v.string(), '');

const added = (id: string): ActiveMbtilesChart => ({ id, opacity: 1, visible: true });

export function loadActiveMbtilesCharts(): ActiveMbtilesChart[] {
  const charts = storedCharts.read();
  const earlier = storedChart.read();
  if (!earlier) return charts;
  const list = charts.length > 0 ? charts : [added(earlier)];
  if (storedCharts.write(list)) storedChart.remove();
  return list;
}

export function saveActiveMbtilesCharts(list: readonly ActiveMbtilesChart[]): void {
  if (list.length > 0) storedCharts.write([...list]);
  else storedCharts.remove();
}

/** The place of all chart cells among the sailor's other charts: of cells that overlap, the finest shows anyway. */
export const CELLS = 'chart-cells';

/** Until the sailor has moved them, the cells lie on top. */
export const withCells = (list: readonly ActiveMbtilesChart[]): readonly ActiveMbtilesChart[] =>
  list.some(({ id }) => id === CELLS) ? list : [added(CELLS), ...list];

type Change = (list: readonly ActiveMbtilesChart[]) => readonly ActiveMbtilesChart[];

/** The first chart lies on top: one that has just been switched on must not hide under the others. */
export const toggled =
  (id: string): Change =>
  (list) =>
    list.some((chart) => chart.id === id) ? removed(id)(list) : [added(id), ...withCells(list)];

export const removed =
  (id: string): Change =>
  (list) => {
    const others = list.filter((chart) => chart.id !== id);
    return others.some((chart) => chart.id !== CELLS) ? others : [];
  };

export const changed =
  (id: string, change: Partial<ActiveMbtilesChart>): Change =>
  (list) =>
    list.map((chart) => (chart.id === id ? { ...chart, ...change } : chart));

export const moved =
  (id: string, direction: 'up' | 'down'): Change =>
  (list) => {
    const from = list.findIndex((chart) => chart.id === id);
    const to = direction === 'up' ? from - 1 : from + 1;
    const [chart, neighbour] = [list[from], list[to]];
    return chart && neighbour ? list.with(from, neighbour).with(to, chart) : list;
  };

export interface ShownChart extends ActiveMbtilesChart {
  meta: MbtilesChartRecord;
}

/** With their records, the topmost first. Those that the library has lost are left out. */
export function activeCharts(
  entries: readonly ActiveMbtilesChart[],
  library: readonly MbtilesChartRecord[],
): ShownChart[] {
  return entries.flatMap((entry) => {
    const meta = library.find(({ id }) => id === entry.id);
    return meta ? [{ ...entry, meta }] : [];
  });
}

/** Those that the map is to show. */
export const drawnCharts: typeof activeCharts = (entries, library) =>
  activeCharts(entries, library).filter(({ visible }) => visible);

/** The lowest of the sailor's charts lies above the base map and the seamarks. */
const LOWEST = 10;

export interface Heights {
  sharp: number;
  /** Where its pictures are enlarged: a blurred one hides no cells, whatever the order. */
  enlarged: number;
}

/** How high each chart lies among the map's tiles. `ids` has the topmost first, and the cells with so many layers. */
export function chartHeights(ids: readonly string[], cellLayers: number): ReadonlyMap<string, Heights> {
  const upwards = ids.toReversed();
  const place = upwards.indexOf(CELLS);
  const heights = new Map<string, Heights>();
  let height = LOWEST;
  for (const id of upwards.slice(0, place)) heights.set(id, { sharp: height, enlarged: height++ });
  const above = upwards.slice(place + 1);
  const enlarged = height;
  const cells = cellLayers > 0 ? enlarged + above.length : enlarged;
  heights.set(CELLS, { sharp: cells, enlarged: cells });
  above.forEach((id, i) => {
    const sharp = cells + cellLayers + i;
    heights.set(id, { sharp, enlarged: cellLayers > 0 ? enlarged + i : sharp });
  });
  return heights;
}
