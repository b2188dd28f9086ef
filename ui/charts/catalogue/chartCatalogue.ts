import type { ChartCatalogEntry } from './chartEntry';
import { ELWIS_CHARTS } from './elwisCharts';
import { NOAA_ENC_CHARTS } from './noaaEncCharts';

export const CHART_CATALOGUE: readonly ChartCatalogEntry[] = [...NOAA_ENC_CHARTS, ...ELWIS_CHARTS];

/** The entries that have every word of the query somewhere in their texts, in the catalogue's order. */
export function searchChartCatalogue(query: string, charts = CHART_CATALOGUE): ChartCatalogEntry[] {
  const words = query.toLowerCase().split(/\s+/).filter(Boolean);
  return charts.filter((chart) => {
    const { name, nameEn, nameFr, regionEn, regionFr, description, descriptionFr, tags } = chart;
    const text = [name, nameEn, nameFr, regionEn, regionFr, description, descriptionFr, ...tags].join(' ');
    return words.every((word) => text.toLowerCase().includes(word));
  });
}
