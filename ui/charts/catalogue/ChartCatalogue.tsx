/*
 * Shows chart offers as cards in two lists: one narrowed to the active route, and one that the
 * sailor searches, filters and sorts. The lists hold no download state. Each card looks up
 * progress and failure by its chart's id in the download and conversion stores, so a chart that
 * appears in both lists shows the same state in both. A card starts work through `fetchChart`,
 * which hands ENC cells to the conversion store and other charts to the download store. Changes in
 * those stores then decide whether the card offers a button, progress, a retry or a link.
 */
import { Button, CloseButton, Select, TextInput } from '@mantine/core';
import { Search } from 'lucide-react';
import { type CSSProperties, useMemo, useState } from 'react';
import { boxAround } from '../../../common/sphere';
import { useContentLanguage } from '../../core/i18n/language';
import { useText } from '../../core/i18n/texts';
import { Busy } from '../../core/kit/Busy';
import { formatBytes } from '../../core/kit/formatBytes';
import kit from '../../core/kit/kit.module.css';
import { Section } from '../../core/kit/Panel';
import { Empty, Failed } from '../../core/kit/phases';
import { Chip } from '../../core/kit/signals';
import { desktopBridge } from '../../core/net/desktopBridge';
import { useAnswer } from '../../core/net/useAnswer';
import { activeRoute, useUserRoutes } from '../../planning/routes/useUserRoutes';
import styles from '../charts.module.css';
import { useEncConversion } from '../enc/useEncConversion';
import { isOnChart, placesAlong } from '../placesAlong';
import { useActiveMbtilesCharts } from '../useActiveMbtilesCharts';
import { CHART_PROVIDERS, type ChartCatalogEntry, type ChartProviderId } from './chartEntry';
import { NoaaPacks, packsQuery } from './noaaPacks';
import { PublisherLink, useDownloadFailure, useIsFileGone } from './PublisherLink';
import {
  type CatalogOrder,
  CHART_CATALOGUE,
  chartsInBbox,
  chartsOf,
  searchChartCatalogue,
  sortCatalogCharts,
} from './searchChartCatalogue';
import { catalog as texts } from './texts';
import { useChartDownloads } from './useChartDownloads';

/** The settings section with charts from their publishers: those for the active route, then the whole catalogue. */
export function ChartCatalogue() {
  const t = useText();
  return (
    <Section title={t(texts.title)}>
      <div className={styles.manager}>
        <p className={kit.soft}>{t(texts.externalHint)}</p>
        <Suggestions />
        <Catalogue />
      </div>
    </Section>
  );
}

/** Charts within this distance of the route are suggested too. */
const MARGIN_DEG = 1;
/**
 * Limits only the charts from the catalogue. NOAA's packs are not counted: three packs and eight
 * near charts give 3 + 5 = 8 cards.
 */
const MAX_SUGGESTED = 5;

/** Charts that cover the active route: packs from NOAA's current index, and some from the catalogue. */
function Suggestions() {
  const t = useText();
  const waypoints = useUserRoutes((s) => activeRoute(s)?.waypoints);
  // Null with fewer than two waypoints. Then no query is built for the index, and the whole list
  // of suggestions is left out.
  const box = useMemo(
    () => (waypoints && waypoints.length > 1 ? boxAround(waypoints, MARGIN_DEG) : null),
    [waypoints],
  );
  // Runs even when there is no box, because React needs the same hooks in the same order on each
  // render. The early return has to stay below the last hook.
  const places = useMemo(() => placesAlong(waypoints ?? []), [waypoints]);
  const packs = useAnswer('noaaPackIndex', box && packsQuery(box), NoaaPacks);
  if (!box) return null;
  // Until the index is ready, or if it has failed, the list shows catalogue charts alone. A
  // failure is reported below them and doesn't hide them.
  const currentPacks = packs?.phase === 'ready' ? packs.value : [];
  // The box around a diagonal route also covers water far from it, so a chart must also lie near
  // at least one place along the route. A chart without bounds never passes.
  const isNear = ({ bounds }: ChartCatalogEntry) =>
    bounds && places.some((place) => isOnChart(bounds, place, MARGIN_DEG));
  // Entries with an empty address are dropped here. The cut to the maximum comes after this
  // filter, so that charts far from the route don't use up places in the list.
  const fromCatalogue = chartsInBbox(box).filter((chart) => chart.url && isNear(chart));
  const charts = [...currentPacks, ...fromCatalogue.slice(0, MAX_SUGGESTED)];
  return (
    <>
      <h4>{t(texts.suggested)}</h4>
      {charts.length === 0 && <Empty>{t(texts.noneSuggested)}</Empty>}
      <ul className={styles.list}>
        {charts.map((chart) => (
          <CatalogChartCard key={chart.id} chart={chart} />
        ))}
      </ul>
      {packs?.phase === 'failed' && (
        <small className={kit.soft}>{t(texts.indexFailed, { reason: packs.reason })}</small>
      )}
    </>
  );
}

/** The whole catalogue, with search, filter and order. */
function Catalogue() {
  const t = useText();
  const [query, setQuery] = useState('');
  // Null stands for all publishers. The options of the select have strings as values, so it shows
  // null as an empty string, and `onChange` turns that back into null.
  const [source, setSource] = useState<ChartProviderId | null>(null);
  const [order, setOrder] = useState<CatalogOrder>('region');
  // The publisher narrows the catalogue first, then the search words, and sorting comes last.
  // Nothing is memoised, so this runs on every render, also after each typed character.
  const matches = sortCatalogCharts(searchChartCatalogue(query, chartsOf(source)), order);
  const providers = Object.entries(CHART_PROVIDERS).map(([value, { label }]) => ({ value, label: t(label) }));
  return (
    <>
      <div className={styles.bar}>
        <TextInput
          className={styles.search}
          aria-label={t(texts.searchPlaceholder)}
          placeholder={t(texts.searchPlaceholder)}
          leftSection={<Search size={16} aria-hidden />}
          rightSection={
            query && <CloseButton aria-label={t(texts.clearSearch)} onClick={() => setQuery('')} />
          }
          value={query}
          onChange={(event) => setQuery(event.currentTarget.value)}
        />
        <div className={styles.choice}>
          <Select
            aria-label={t(texts.source)}
            allowDeselect={false}
            data={[{ value: '', label: t(texts.allSources) }, ...providers]}
            value={source ?? ''}
            onChange={(value) => setSource((value || null) as ChartProviderId | null)}
          />
        </div>
        <div className={styles.choice}>
          <Select
            aria-label={t(texts.sort)}
            allowDeselect={false}
            data={[
              { value: 'region', label: t(texts.sortRegion) },
              { value: 'name', label: t(texts.sortName) },
              { value: 'size', label: t(texts.sortSize) },
              { value: 'source', label: t(texts.sortSource) },
            ]}
            value={order}
            onChange={(value) => value && setOrder(value as CatalogOrder)}
          />
        </div>
      </div>
      <span className={kit.soft}>
        {matches.length} / {CHART_CATALOGUE.length} {t(texts.count)}
      </span>
      <ul className={styles.list} style={{ maxHeight: 400, overflowY: 'auto' }}>
        {matches.map((chart) => (
          <CatalogChartCard key={chart.id} chart={chart} />
        ))}
      </ul>
    </>
  );
}

/** A chart of the catalogue, with the progress or failure of its download. */
function CatalogChartCard({ chart }: { chart: ChartCatalogEntry }) {
  const t = useText();
  // Any language other than French gets the English texts.
  const isFrench = useContentLanguage() === 'fr';
  const { id, source, sizeMb, license, format } = chart;
  const progress = useChartDownloads((s) => s.running[id]);
  const failure = useDownloadFailure(id);
  // A file that is gone gets no retry. Unless the chart is on board, `ChartAction` then gives a
  // link in place of the download button.
  const isFileGone = useIsFileGone(id);
  const name = isFrench ? chart.nameFr : chart.nameEn;
  const provider = CHART_PROVIDERS[source];
  // Facts that are missing or don't apply are falsy here, and are filtered out before the dots are
  // put in front. A size of 13 MB counts as 13 × 1024² = 13,631,488 bytes.
  const facts = [
    isFrench ? chart.regionFr : chart.regionEn,
    sizeMb && formatBytes(sizeMb * 1024 ** 2),
    license === 'paid' && t(texts.paid),
    format?.toUpperCase(),
  ];
  // A running download takes the action button away, so the card can't start a second one, only
  // cancel. With 5 of 20 MB received the bar is at 25 percent. If the total is unknown it stays at
  // 0, and only the received amount grows.
  return (
    <li className={styles.offer}>
      <div className={styles.bar} style={{ flexWrap: 'nowrap' }}>
        <div className={styles.sum}>
          <b>{name}</b>
          <div className={styles.small}>
            <span className="scaled" style={{ '--scale': provider.color } as CSSProperties}>
              {t(provider.label)}
            </span>
            {facts.filter(Boolean).map((fact) => ` · ${fact}`)}
          </div>
          <div className={`${styles.small} ${kit.soft}`}>
            {isFrench ? chart.descriptionFr : chart.description}
          </div>
        </div>
        {!progress && <ChartAction chart={chart} />}
      </div>
      {progress && (
        <div role="status">
          <small>
            {t(texts.downloading)} {formatBytes(progress.received)}
            {progress.total !== null && ` / ${formatBytes(progress.total)}`}
          </small>
          <Busy
            percent={progress.total ? (100 * progress.received) / progress.total : 0}
            label={name}
            onCancel={() => useChartDownloads.getState().cancel(id)}
          />
        </div>
      )}
      {failure && (
        <Failed
          title={t(texts.failed, { name })}
          onRetry={isFileGone ? undefined : () => void fetchChart(chart)}
        >
          {t(isFileGone ? texts.gone : failure.words)}
        </Failed>
      )}
    </li>
  );
}

/** Downloads a chart. One in the format ENC is also converted. */
const fetchChart = (chart: ChartCatalogEntry): Promise<void> =>
  chart.format === 'enc'
    ? useEncConversion.getState().startDownload(chart.id, chart.url, chart.name)
    : useChartDownloads.getState().download(chart);

/**
 * The button that downloads a chart, or a link to its publisher's page if the program can't download it. Says "On board" if the
 * sailor has the chart already.
 */
function ChartAction({ chart }: { chart: ChartCatalogEntry }) {
  const t = useText();
  const { id, downloadMode, format } = chart;
  // On board is a chart of the library whose file the host can read, or one that was converted from ENC cells.
  const isLinked = useActiveMbtilesCharts(
    (s) => s.mountedIds?.has(id) === true && s.allCharts.some((record) => record.id === id),
  );
  const isConverted = useEncConversion((s) => s.convertedCharts.some((record) => record.id === id));
  // The presence of the id as a key counts, whatever its value. The button then stays in place,
  // but shows a loader and takes no clicks.
  const isConverting = useEncConversion((s) => id in s.activeDownloads);
  const isFileGone = useIsFileGone(id);
  // Comes before the other cases, so a chart on board shows the chip even if it could be
  // downloaded again or its file is gone at the publisher.
  if (isLinked || isConverted) return <Chip signal="good">{t(texts.onBoard)}</Chip>;
  // A download needs the desktop program. An ELWIS chart, which is `direct` and `enc`, gets the
  // button to convert there, but a link where `desktopBridge()` returns nothing.
  if (downloadMode === 'direct' && desktopBridge() && !isFileGone) {
    return (
      <Button size="xs" loading={isConverting} onClick={() => void fetchChart(chart)}>
        {t(format === 'enc' ? texts.convert : texts.download)}
      </Button>
    );
  }
  // Left for external charts, for use without the desktop program, and for files that are gone.
  return <PublisherLink chart={chart} />;
}
