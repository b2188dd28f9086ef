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

/** The lowest z-index of the sailor's charts, above the base map and the seamarks. */
const LOWEST_Z_INDEX = 110;

/** The z-indexes of a chart's tiles. */
export interface ZIndexes {
  sharp: number;
  /** For enlarged tiles. These lie below the cells even if the chart lies above them, so that no blurred image hides a cell. */
  enlarged: number;
}

/**
 * Returns the z-indexes of all charts. The lowest belong to the charts that the sailor has put below the ENC cells. Of a chart
 * above the cells, only the sharp tiles lie above them, the enlarged ones just below. `ids` begins with the topmost chart. The
 * cells take up `cellLayers` z-indexes.
 */
export function chartZIndexes(ids: readonly string[], cellLayers: number): ReadonlyMap<string, ZIndexes> {
  const fromLowest = ids.toReversed();
  const cellsIndex = fromLowest.indexOf(CELLS);
  const belowCells = fromLowest.slice(0, cellsIndex);
  const aboveCells = fromLowest.slice(cellsIndex + 1);
  const zIndexes = new Map<string, ZIndexes>();
  belowCells.forEach((id, i) => {
    zIndexes.set(id, { sharp: LOWEST_Z_INDEX + i, enlarged: LOWEST_Z_INDEX + i });
  });
  const firstEnlarged = LOWEST_Z_INDEX + belowCells.length;
  const cells = cellLayers > 0 ? firstEnlarged + aboveCells.length : firstEnlarged;
  zIndexes.set(CELLS, { sharp: cells, enlarged: cells });
  aboveCells.forEach((id, i) => {
    const sharp = cells + cellLayers + i;
    zIndexes.set(id, { sharp, enlarged: cellLayers > 0 ? firstEnlarged + i : sharp });
  });
  return zIndexes;
}
