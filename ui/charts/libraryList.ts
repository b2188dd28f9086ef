import * as v from 'valibot';
import { storedList, transientKey } from '../core/store/storedValue';
import type { MbtilesChartRecord } from './chartDatabase';

const Chart: v.GenericSchema<unknown, MbtilesChartRecord> = v.object({
  id: v.string(),
  name: v.string(),
  format: v.string(),
  minZoom: v.number(),
  maxZoom: v.number(),
  bounds: v.optional(v.tuple([v.number(), v.number(), v.number(), v.number()])),
  tileCount: v.number(),
  importedAt: v.number(),
  sizeBytes: v.number(),
  source: v.optional(v.literal('mounted')),
  filePath: v.optional(v.string()),
});

/**
 * The list of the library's charts. It is in localStorage and not in IndexedDB, because a browser can lose the latter on a full
 * disk. Left out of backups, because the charts' files are only on this computer.
 */
const stored = storedList(transientKey('brivanta-charts'), Chart);

export const chartsInLibrary = stored.read;

/**
 * Adds charts to the list. They replace charts with the same id, and charts in `lost`, whose tiles are missing, with
 * the same name.
 */
export function addToLibrary(
  charts: readonly MbtilesChartRecord[],
  lost: readonly MbtilesChartRecord[] = [],
) {
  if (charts.length === 0) return;
  const lostIds = new Set(lost.map(({ id }) => id));
  const isReplaced = ({ id, name }: MbtilesChartRecord) =>
    charts.some((chart) => chart.id === id || (chart.name === name && lostIds.has(id)));
  stored.write([...stored.read().filter((chart) => !isReplaced(chart)), ...charts]);
}

export function removeFromLibrary(chartId: string) {
  const charts = stored.read();
  const remaining = charts.filter(({ id }) => id !== chartId);
  if (remaining.length < charts.length) stored.write(remaining);
}
