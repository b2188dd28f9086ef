import * as v from 'valibot';
import { storedList, storedText, transientKey, workspaceKey } from '../core/store/storedValue';
import type { MbtilesChartRecord } from './chartDatabase';

/** A chart that the sailor has put on the map. */
export interface ActiveMbtilesChart {
  id: string;
  /** From 0 to 1. */
  opacity: number;
  /** False while the sailor hides the chart. It keeps its place in the list. */
  visible: boolean;
}

const storedCharts = storedList<ActiveMbtilesChart>(
  transientKey(workspaceKey('brivanta-mbtiles-active-charts')),
  v.object({
    id: v.string(),
    opacity: v.pipe(v.number(), v.minValue(0), v.maxValue(1)),
    visible: v.boolean(),
  }),
);

/** Earlier versions had only one active chart, and stored its id here. */
const oldStoredChart = storedText('brivanta-mbtiles-active', v.string(), '');

const newEntry = (id: string): ActiveMbtilesChart => ({ id, opacity: 1, visible: true });

/** Reads the saved list. Migrates the chart of an earlier version. */
export function loadActiveMbtilesCharts(): ActiveMbtilesChart[] {
  const charts = storedCharts.read();
  const oldId = oldStoredChart.read();
  if (!oldId) return charts;
  const list = charts.length > 0 ? charts : [newEntry(oldId)];
  if (storedCharts.write(list)) oldStoredChart.remove();
  return list;
}

export function saveActiveMbtilesCharts(list: readonly ActiveMbtilesChart[]): void {
  if (list.length > 0) storedCharts.write([...list]);
  else storedCharts.remove();
}

/** Id of the list entry that stands for all ENC cells. One entry is enough: where cells overlap, only the finest is drawn. */
export const CELLS = 'chart-cells';

/** Returns the list with an entry for the ENC cells: on top, unless it has one already. */
export const withCells = (list: readonly ActiveMbtilesChart[]): readonly ActiveMbtilesChart[] =>
  list.some(({ id }) => id === CELLS) ? list : [newEntry(CELLS), ...list];

/** A change to the list of active charts. The first entry lies on top. */
type Change = (list: readonly ActiveMbtilesChart[]) => readonly ActiveMbtilesChart[];

/** Removes a chart from the list, or adds it on top. */
export const toggled =
  (id: string): Change =>
  (list) =>
    list.some((chart) => chart.id === id) ? removed(id)(list) : [newEntry(id), ...withCells(list)];

/** Removes a chart. If only the entry for the ENC cells remains, removes that too: it only orders them among other charts. */
export const removed =
  (id: string): Change =>
  (list) => {
    const remaining = list.filter((chart) => chart.id !== id);
    return remaining.some((chart) => chart.id !== CELLS) ? remaining : [];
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
    const chart = list[from];
    const neighbour = list[to];
    return chart && neighbour ? list.with(from, neighbour).with(to, chart) : list;
  };

/** An active chart with its record in the library. */
export interface ShownChart extends ActiveMbtilesChart {
  meta: MbtilesChartRecord;
}

/** Returns the active charts with their records, the topmost first. Charts that the library no longer has are left out. */
export function activeCharts(
  entries: readonly ActiveMbtilesChart[],
  library: readonly MbtilesChartRecord[],
): ShownChart[] {
  return entries.flatMap((entry) => {
    const meta = library.find(({ id }) => id === entry.id);
    return meta ? [{ ...entry, meta }] : [];
  });
}

/** Like `activeCharts`, but without hidden charts. */
export const drawnCharts: typeof activeCharts = (entries, library) =>
  activeCharts(entries, library).filter(({ visible }) => visible);

/** The z-index of enlarged raster charts: above the base map and the seamarks, but below all sharp tiles and the ENC cells. */
export const ENLARGED_Z_INDEX = 10;

/** Returns the z-indexes of all charts. `ids` begins with the topmost one. The ENC cells take up `cellLayers` z-indexes. */
export function chartZIndexes(ids: readonly string[], cellLayers: number): ReadonlyMap<string, number> {
  let zIndex = ENLARGED_Z_INDEX + 1;
  const zIndexes = new Map<string, number>();
  for (const id of ids.toReversed()) {
    zIndexes.set(id, zIndex);
    zIndex += id === CELLS ? cellLayers : 1;
  }
  return zIndexes;
}
