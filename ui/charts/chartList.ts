import { formatDate } from '../core/i18n/format';
import type { ContentLanguage } from '../core/i18n/language';
import type { ActiveMbtilesChart } from './activeCharts';
import type { MbtilesChartRecord } from './chartDatabase';

export type ChartOrder = 'layer' | 'date' | 'name' | 'size';
export type ChartFilter = 'all' | 'active' | 'inactive';

interface Search {
  query: string;
  filter: ChartFilter;
  order: ChartOrder;
}

/** The charts that the library shows, in its order. */
export function chartList(
  charts: readonly MbtilesChartRecord[],
  active: readonly ActiveMbtilesChart[],
  { query, filter, order }: Search,
): MbtilesChartRecord[] {
  const place = new Map(active.map(({ id }, i) => [id, i]));
  const wanted = query.trim().toLowerCase();
  const shown = charts.filter(
    ({ id, name, bounds = [] }) =>
      (filter === 'all' || place.has(id) === (filter === 'active')) &&
      (name.toLowerCase().includes(wanted) || bounds.join(',').includes(wanted)),
  );
  const layer = ({ id }: MbtilesChartRecord) => place.get(id) ?? active.length;
  return shown.sort((a, b) => {
    if (order === 'name') return a.name.localeCompare(b.name);
    if (order === 'size') return b.sizeBytes - a.sizeBytes;
    return (order === 'layer' ? layer(a) - layer(b) : 0) || b.importedAt - a.importedAt;
  });
}

const USUAL_ZOOM = 9;

/** Where to look at a chart: its middle, as close as it is drawn for. Null when the chart doesn't say. */
export function placeOf({ bounds, minZoom, maxZoom }: MbtilesChartRecord) {
  if (!bounds) return null;
  const [west, south, east, north] = bounds;
  const zoom = Math.min(maxZoom, Math.max(minZoom, USUAL_ZOOM));
  return { lat: (south + north) / 2, lng: (west + eastOf(west, east)) / 2, zoom };
}

/** A chart across the date line ends west of where it begins. */
export const eastOf = (west: number, east: number) => (east < west ? east + 360 : east);

export function formatShortDate(timeMs: number, language: ContentLanguage): string {
  return formatDate(timeMs, { dateStyle: 'medium' }, language);
}
