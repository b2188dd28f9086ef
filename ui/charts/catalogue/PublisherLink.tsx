import { Button } from '@mantine/core';
import { FILE_GONE } from '../../../common/chartPacks';
import { useText } from '../../core/i18n/texts';
import kit from '../../core/kit/kit.module.css';
import { service } from '../../core/net/services';
import { useEncConversion } from '../enc/useEncConversion';
import { CHART_PROVIDERS, type ChartCatalogEntry } from './chartEntry';
import { catalog as texts } from './texts';
import { useChartDownloads } from './useChartDownloads';

/** Why the last download of a pack, or the conversion of cells, has failed. */
export function useFailure(id: string): string | undefined {
  const ofPack = useChartDownloads((s) => s.failures[id]);
  const ofCells = useEncConversion((s) => s.failures[id]);
  return ofPack ?? ofCells;
}

/** Whether it found no such file: publishers rename them, and take them away. */
export const useHasGone = (id: string) => useFailure(id) === FILE_GONE;

/** Leads a browser to the chart, or to what its publisher has instead. */
export function PublisherLink({ chart }: { chart: ChartCatalogEntry }) {
  const t = useText();
  const hasGone = useHasGone(chart.id);
  const url = (!hasGone && chart.url) || service(CHART_PROVIDERS[chart.source].page).url;
  if (!url) return <small className={kit.soft}>{t(texts.noPage)}</small>;
  return (
    <Button size="xs" component="a" href={url} target="_blank" rel="noreferrer">
      {t(texts.open)}
    </Button>
  );
}
