import * as v from 'valibot';
import { storedList, whatPasses } from '../core/store/storedValue';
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
 * The charts of the library, kept as routes are: a full disk may cost the browser its object database, with the copied
 * tiles. They are files of this computer, and so go into no backup.
 */
const stored = storedList(whatPasses('brivanta-charts'), Chart);

export const chartsInLibrary = stored.read;

/** In place of lost ones of the same name. */
export function addToLibrary(
  charts: readonly MbtilesChartRecord[],
  lost: readonly MbtilesChartRecord[] = [],
) {
  if (charts.length === 0) return;
  const isReplaced = ({ id, name }: MbtilesChartRecord) =>
    charts.some((chart) => chart.id === id || (chart.name === name && lost.some((other) => other.id === id)));
  stored.write([...stored.read().filter((chart) => !isReplaced(chart)), ...charts]);
}

export function removeFromLibrary(chartId: string) {
  const charts = stored.read();
  const others = charts.filter(({ id }) => id !== chartId);
  if (others.length < charts.length) stored.write(others);
}
