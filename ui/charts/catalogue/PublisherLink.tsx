import { Button } from '@mantine/core';
import type { FaultReport } from '../../../common/fault';
import { useText } from '../../core/i18n/texts';
import kit from '../../core/kit/kit.module.css';
import { service } from '../../core/net/services';
import { useEncConversion } from '../enc/useEncConversion';
import { CHART_PROVIDERS, type ChartCatalogEntry } from './chartEntry';
import { catalog as texts } from './texts';
import { useChartDownloads } from './useChartDownloads';

/** Returns why the last download or conversion of a chart has failed, if it has. */
export function useDownloadFailure(id: string): FaultReport | undefined {
  const downloadFailure = useChartDownloads((s) => s.failures[id]);
  const conversionFailure = useEncConversion((s) => s.failures[id]);
  return downloadFailure ?? conversionFailure;
}

/** Whether the last download failed because the publisher no longer has the file. */
export const useIsFileGone = (id: string) => useDownloadFailure(id)?.code === 'fileGone';

/** A link to the chart or, if its address is unknown or gone, to its publisher's page. */
export function PublisherLink({ chart }: { chart: ChartCatalogEntry }) {
  const t = useText();
  const isFileGone = useIsFileGone(chart.id);
  const url = (!isFileGone && chart.url) || service(CHART_PROVIDERS[chart.source].page).url;
  if (!url) return <small className={kit.soft}>{t(texts.noPage)}</small>;
  return (
    <Button size="xs" component="a" href={url} target="_blank" rel="noreferrer">
      {t(texts.open)}
    </Button>
  );
}
