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

type Change = (list: readonly ActiveMbtilesChart[]) => readonly ActiveMbtilesChart[];

/** The first chart lies on top: one that has just been switched on must not hide under the others. */
export const toggled =
  (id: string): Change =>
  (list) =>
    list.some((chart) => chart.id === id) ? removed(id)(list) : [added(id), ...list];

export const removed =
  (id: string): Change =>
  (list) =>
    list.filter((chart) => chart.id !== id);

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
