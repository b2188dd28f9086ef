import { formatDate } from '../core/i18n/format';
import type { ContentLanguage } from '../core/i18n/language';
import type { ActiveMbtilesChart } from './activeCharts';
import type { MbtilesChartRecord } from './chartDatabase';

/** The search text, filter and order that the sailor has chosen above the library's list. */
export interface ChartSearch {
  query: string;
  /** Active charts are those on the map. */
  filter: 'all' | 'active' | 'inactive';
  /** "layer" is the order on the map, the topmost first. */
  order: 'layer' | 'date' | 'name' | 'size';
}

/** Returns the charts that match a search, in the order that it asks for. */
export function chartList(
  charts: readonly MbtilesChartRecord[],
  active: readonly ActiveMbtilesChart[],
  { query, filter, order }: ChartSearch,
): MbtilesChartRecord[] {
  const layerIndex = new Map(active.map(({ id }, i) => [id, i]));
  const searchText = query.trim().toLowerCase();
  const matches = charts.filter(
    ({ id, name, bounds = [] }) =>
      (filter === 'all' || layerIndex.has(id) === (filter === 'active')) &&
      (name.toLowerCase().includes(searchText) || bounds.join(',').includes(searchText)),
  );
  const layer = ({ id }: MbtilesChartRecord) => layerIndex.get(id) ?? active.length;
  return matches.sort((a, b) => {
    if (order === 'name') return a.name.localeCompare(b.name);
    if (order === 'size') return b.sizeBytes - a.sizeBytes;
    return (order === 'layer' ? layer(a) - layer(b) : 0) || b.importedAt - a.importedAt;
  });
}

const PREFERRED_ZOOM = 9;

/** Returns the position and zoom that show a chart: its centre, at a zoom for which it has tiles. Null without bounds. */
export function viewOf({ bounds, minZoom, maxZoom }: MbtilesChartRecord) {
  if (!bounds) return null;
  const [west, south, east, north] = bounds;
  const zoom = Math.min(maxZoom, Math.max(minZoom, PREFERRED_ZOOM));
  return { lat: (south + north) / 2, lng: (west + eastOf(west, east)) / 2, zoom };
}

/** Returns a chart's eastern edge as a longitude east of its western one: beyond 180° if it crosses the date line. */
export const eastOf = (west: number, east: number) => (east < west ? east + 360 : east);

export function formatShortDate(timeMs: number, language: ContentLanguage): string {
  return formatDate(timeMs, { dateStyle: 'medium' }, language);
}
