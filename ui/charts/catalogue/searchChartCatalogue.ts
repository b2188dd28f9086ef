/*
 * Joins the publishers' lists into one catalogue and offers the ways to narrow and order it: by
 * words, by area, by publisher and by sort order. The functions return entries of the catalogue
 * without changing them, and searching and filtering keep its order.
 */
import { type Box, shiftsIntoView } from '../../../common/sphere';
import type { ChartCatalogEntry, ChartProviderId } from './chartEntry';
import { COMMUNITY_CHARTS } from './communityCharts';
import { ELWIS_CHARTS } from './elwisCharts';
import { NOAA_ENC_CHARTS } from './noaaEncCharts';
import { CHART_LOCKER_CHARTS, NOAA_MBTILES_CHARTS, OFFICES_CHARTS } from './publishedCharts';

export const CHART_CATALOGUE: readonly ChartCatalogEntry[] = [
  ...NOAA_MBTILES_CHARTS,
  ...CHART_LOCKER_CHARTS,
  ...OFFICES_CHARTS,
  ...NOAA_ENC_CHARTS,
  ...ELWIS_CHARTS,
  ...COMMUNITY_CHARTS,
];

/** Returns the charts whose texts contain every word of the query. */
export function searchChartCatalogue(query: string, charts = CHART_CATALOGUE): ChartCatalogEntry[] {
  // An empty or blank query leaves no words, and `every` is true for an empty list, so all charts
  // are returned.
  const words = query.toLowerCase().split(/\s+/).filter(Boolean);
  return charts.filter((chart) => {
    const { name, nameEn, nameFr, regionEn, regionFr, description, descriptionFr, tags } = chart;
    const text = [name, nameEn, nameFr, regionEn, regionFr, description, descriptionFr, ...tags].join(' ');
    return words.every((word) => text.toLowerCase().includes(word));
  });
}

/** Returns the charts whose bounds overlap or touch a box, which can cross 180°. */
export const chartsInBbox = (
  { west, south, east, north }: Box,
  charts = CHART_CATALOGUE,
): ChartCatalogEntry[] =>
  charts.filter(({ bounds }) => {
    if (!bounds) return false;
    const [w, s, e, n] = bounds;
    // Latitudes are compared directly, and equality counts as touching. Longitudes can't be,
    // because a box from 174 to 184 also covers a chart at -177.5.
    return n >= south && s <= north && shiftsIntoView({ west, east }, w, e).length > 0;
  });

export type CatalogOrder = 'region' | 'name' | 'size' | 'source';

const comparers: Record<CatalogOrder, (a: ChartCatalogEntry, b: ChartCatalogEntry) => number> = {
  region: (a, b) => a.regionEn.localeCompare(b.regionEn) || a.name.localeCompare(b.name),
  name: (a, b) => a.name.localeCompare(b.name),
  size: (a, b) => (a.sizeMb ?? 0) - (b.sizeMb ?? 0),
  source: (a, b) => a.source.localeCompare(b.source) || a.name.localeCompare(b.name),
};

/**
 * Sorts a copy, since `sort` works in place and would otherwise reorder the shared catalogue.
 */
export const sortCatalogCharts = (charts: readonly ChartCatalogEntry[], order: CatalogOrder) =>
  [...charts].sort(comparers[order]);

/** Returns the charts of a publisher, or all. */
export const chartsOf = (source: ChartProviderId | null) =>
  source ? CHART_CATALOGUE.filter((chart) => chart.source === source) : CHART_CATALOGUE;
