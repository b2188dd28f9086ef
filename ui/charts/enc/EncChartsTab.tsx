/*
 * Builds the settings section where the user converts ENC cells, manages the results and picks
 * free packs. The parts pass each other hardly any state: most read useEncConversion, keyed by
 * chart id, and their buttons call its actions, after which the rows render again from the store.
 * Whether a chart is drawn is kept apart, in useEncChartDisplay. The progress of a conversion
 * belongs either under the user's own files or in the row of its pack, depending on whether its id
 * is in ENC_PACKS. Without the desktop bridge, a notice replaces the file button and packs offer
 * no download button.
 */
import { Button, CloseButton, Code, Progress, TextInput } from '@mantine/core';
import { Crosshair, Eye, EyeOff, FileUp, Search, Trash2, X } from 'lucide-react';
import { type CSSProperties, type ReactNode, useEffect, useState } from 'react';
import type { ConvertedEncChart } from '../../../common/encCharts';
import type { ChartFaultCode } from '../../../common/fault';
import { DAY_MS } from '../../../common/utcTime';
import { formatDate, formatNumber } from '../../core/i18n/format';
import { useContentLanguage } from '../../core/i18n/language';
import { type Text, useText } from '../../core/i18n/texts';
import { IconButton } from '../../core/kit/IconButton';
import { Section } from '../../core/kit/Panel';
import { Empty, Failed } from '../../core/kit/phases';
import { Chip, Notice } from '../../core/kit/signals';
import { common } from '../../core/kit/texts';
import { useNow } from '../../core/kit/useNow';
import { desktopBridge } from '../../core/net/desktopBridge';
import { CHART_PROVIDERS, type ChartCatalogEntry } from '../catalogue/chartEntry';
import { PublisherLink, useIsFileGone } from '../catalogue/PublisherLink';
import { CHART_CATALOGUE, searchChartCatalogue } from '../catalogue/searchChartCatalogue';
import { catalog } from '../catalogue/texts';
import { objectFacts } from '../objects/objectTexts';
import { EncSettings } from './EncSettings';
import styles from './enc.module.css';
import { GdalNotice } from './GdalNotice';
import { gdal } from './gdalTexts';
import { enc, encTab } from './texts';
import { useEncChartDisplay } from './useEncChartDisplay';
import { bringIntoView, isRunning, useEncConversion } from './useEncConversion';

/**
 * Filtered once, when the module loads. Besides filling the list of packs, it decides which ids
 * count as the user's own and which get a catalogue name, so a change to this filter also moves
 * progress rows between the two places.
 */
const ENC_PACKS = CHART_CATALOGUE.filter(({ format, license }) => format === 'enc' && license !== 'paid');

/** The settings section that converts ENC cells: the sailor's own files, and free packs from the catalogue. */
export function EncChartsTab() {
  const t = useText();
  const host = desktopBridge()?.enc;
  return (
    <Section title={t(encTab.title)}>
      <div className={styles.tab}>
        <p>{t(encTab.help)}</p>
        {host ? <OwnCells /> : <DesktopNotice />}
        <ConvertedCharts />
        <Packs />
        <h4>{t(enc.settings)}</h4>
        <EncSettings />
      </div>
    </Section>
  );
}

function DesktopNotice() {
  const t = useText();
  return (
    <Notice signal="info" title={t(encTab.desktopTitle)}>
      <p>{t(encTab.desktopHelp)}</p>
      <Code block tabIndex={0}>
        node dist/host/encConverter.js chart.000 -o output/
      </Code>
      <p>{t(encTab.desktopNext)}</p>
    </Notice>
  );
}

/** Whether GDAL is installed. Checks again when the window gets the focus: the sailor can have installed it meanwhile. */
function useHasGdal(): boolean {
  // Starts as true, so that the notice about GDAL doesn't flash up before the host's first answer
  // arrives.
  const [hasGdal, setHasGdal] = useState(true);
  useEffect(() => {
    // A check that fails is ignored, and the last answer stays. Without a bridge the optional
    // chaining skips the whole chain, so neither hasGdal nor then is called.
    const check = () => {
      desktopBridge()
        ?.enc.hasGdal()
        .then(setHasGdal, () => {});
    };
    check();
    window.addEventListener('focus', check);
    return () => window.removeEventListener('focus', check);
  }, []);
  return hasGdal;
}

/** The button that converts the sailor's own files, with the progress and failures of these conversions. */
function OwnCells() {
  const t = useText();
  const hasGdal = useHasGdal();
  const { forgetFailure } = useEncConversion.getState();
  const running = useEncConversion((s) => s.activeDownloads);
  const failures = useEncConversion((s) => s.failures);
  const isOwn = (id: string) => !ENC_PACKS.some((pack) => pack.id === id);
  // Joins the ids of running and failed conversions. The Set keeps an id that is in both from
  // giving two rows with the same React key: A and B running with B and C failed gives A, B, C.
  // Packs of the catalogue are dropped here because EncPackRow shows their progress itself.
  const ids = [...new Set([...Object.keys(running), ...Object.keys(failures)])].filter(isOwn);
  // Must stay below the hooks, as React needs the same hooks in every render.
  if (!hasGdal) return <GdalNotice />;
  return (
    <>
      <div className={styles.line}>
        <div className={styles.words}>
          <b>{t(encTab.ownCells)}</b>
          <small>{t(encTab.ownCellsHelp)}</small>
        </div>
        <Button
          leftSection={<FileUp size={16} aria-hidden />}
          onClick={() => useEncConversion.getState().convertFiles()}
        >
          {t(encTab.chooseFiles)}
        </Button>
      </div>
      {ids.map((id) => (
        <div key={id} className={styles.pack}>
          <div className={styles.line}>
            <b className={styles.words}>{id}</b>
            {running[id] ? (
              <CancelButton id={id} />
            ) : (
              <IconButton icon={X} label={t(common.close)} onClick={() => forgetFailure(id)} />
            )}
          </div>
          <Running id={id} name={id} />
        </div>
      ))}
    </>
  );
}

/** Returns the name of a pack of the catalogue, or the id of any other chart. */
const nameOf = (id: string, isFrench: boolean) => {
  const catalogueEntry = ENC_PACKS.find((pack) => pack.id === id);
  return catalogueEntry ? catalogueEntry[isFrench ? 'nameFr' : 'nameEn'] : id;
};

function ConvertedCharts() {
  const t = useText();
  const charts = useEncConversion((s) => s.convertedCharts);
  if (charts.length === 0) return null;
  return (
    <>
      <h4>
        {t(encTab.converted)} ({charts.length})
      </h4>
      <ul>
        {charts.map((chart) => (
          <ConvertedChart key={chart.id} chart={chart} />
        ))}
      </ul>
    </>
  );
}

function ConvertedChart({
  chart: { id, name, sizeMb, cells, unread, lacksRules },
}: {
  chart: ConvertedEncChart;
}) {
  const t = useText();
  const isFrench = useContentLanguage() === 'fr';
  const isVisible = useEncChartDisplay((s) => s.encCharts.some((entry) => entry.id === id && entry.visible));
  // A name equal to the id tells the user nothing, so it is treated like a missing one and the
  // catalogue is asked instead. For a chart outside the catalogue that gives the id again.
  const label = name && name !== id ? name : nameOf(id, isFrench);
  // Reads the store at the click, not at render time. A chart that has no entry yet is added as
  // visible; the next click finds that entry and toggles it.
  const toggle = () => {
    const { encCharts, addChart, toggleChartVisibility } = useEncChartDisplay.getState();
    if (encCharts.some((entry) => entry.id === id)) toggleChartVisibility(id);
    else addChart({ id, visible: true });
  };
  return (
    <li className={styles.pack}>
      <div className={styles.line}>
        <div className={styles.words}>
          <b>{label}</b>
          <small>
            {formatNumber(sizeMb, 1)} {isFrench ? 'Mo' : 'MB'}
            <CellsAge cells={cells} />
          </small>
        </div>
        <IconButton
          icon={Crosshair}
          label={t(encTab.goTo, { name: label })}
          onClick={() => void bringIntoView(id)}
        />
        <IconButton
          icon={isVisible ? Eye : EyeOff}
          label={t(isVisible ? encTab.hide : encTab.show, { name: label })}
          onClick={toggle}
        />
        <IconButton
          icon={Trash2}
          label={`${t(encTab.delete)} ${label}`}
          onClick={() => void useEncConversion.getState().deleteChart(id, label)}
        />
      </div>
      <UnchangedCells cells={cells} />
      {lacksRules && <Notice signal="info">{t(encTab.lacksRules)}</Notice>}
      {unread.length > 0 && (
        <Notice signal="warn">{t(encTab.unread, { count: unread.length, cells: unread.join(', ') })}</Notice>
      )}
    </li>
  );
}

/** The number of cells, and the dates of the oldest and the newest. */
function CellsAge({ cells }: Pick<ConvertedEncChart, 'cells'>) {
  const t = useText();
  const language = useContentLanguage();
  // Cells without a date become empty arrays, which flatMap drops. The sort compares text, so the
  // two ends are the oldest and newest only while dates are written year first with fixed digits,
  // as in 2023-11-05 before 2024-02-10.
  const dates = cells.flatMap(({ date }) => date || []).sort();
  const oldest = dates.at(0);
  const newest = dates.at(-1);
  if (!oldest || !newest) return null;
  // A date alone, such as 2024-02-10, is parsed as midnight UTC. Formatting in UTC too keeps the
  // day; in a time zone five hours behind, it would read as 9 February.
  const formatDay = (date: string) =>
    formatDate(Date.parse(date), { dateStyle: 'medium', timeZone: 'UTC' }, language);
  const from = formatDay(oldest);
  const to = formatDay(newest);
  // Counts the undated cells too: with two of three cells dated, the text says three and gives the
  // range of the two. If both ends format alike, a single date is shown.
  const count = t(objectFacts.cells, { count: cells.length });
  return ` · ${count} ${from === to ? t(encTab.allOfOneDate, { from }) : t(encTab.dated, { from, to })}`;
}

const LONG_UNCHANGED_MS = 2 * 365.25 * DAY_MS;

/** A note on cells without an update for two years. */
function UnchangedCells({ cells }: Pick<ConvertedEncChart, 'cells'>) {
  const t = useText();
  const now = useNow(DAY_MS);
  // A missing or unreadable date parses to NaN, and a comparison with NaN is false, so such a cell
  // isn't counted. The limit is 730.5 days, and a cell exactly that old isn't counted either.
  const count = cells.filter(({ date }) => now - Date.parse(date) > LONG_UNCHANGED_MS).length;
  return count > 0 && <small>{t(encTab.unchanged, { count })}</small>;
}

/** The free packs of the catalogue, with a search field. */
function Packs() {
  const t = useText();
  const [query, setQuery] = useState('');
  const matches = searchChartCatalogue(query, ENC_PACKS);
  return (
    <>
      <TextInput
        aria-label={t(encTab.search)}
        placeholder={t(encTab.search)}
        leftSection={<Search size={16} aria-hidden />}
        rightSection={query && <CloseButton onClick={() => setQuery('')} />}
        value={query}
        onChange={(event) => setQuery(event.currentTarget.value)}
      />
      <h4>
        {t(encTab.available)} ({matches.length})
      </h4>
      {matches.length === 0 && <Empty icon={Search}>{t(encTab.none)}</Empty>}
      <ul className={styles.packs}>
        {matches.map((pack) => (
          <EncPackRow key={pack.id} pack={pack} />
        ))}
      </ul>
    </>
  );
}

function EncPackRow({ pack }: { pack: ChartCatalogEntry }) {
  // A missing region or size is filtered out before the separators are added, so the row never
  // shows a separator with nothing behind it.
  const { id, source, sizeMb } = pack;
  const t = useText();
  const isFrench = useContentLanguage() === 'fr';
  const isConverted = useEncConversion((s) => s.convertedCharts.some((chart) => chart.id === id));
  const provider = CHART_PROVIDERS[source];
  const name = isFrench ? pack.nameFr : pack.nameEn;
  return (
    <li className={styles.pack}>
      <div className={styles.line}>
        <div className={styles.words}>
          <b>
            {name}
            {isConverted && ' ✓'}
          </b>
          <small>
            <span className="scaled" style={{ '--scale': provider.color } as CSSProperties}>
              {t(provider.label)}
            </span>
            {[
              isFrench ? pack.regionFr : pack.regionEn,
              sizeMb && `${formatNumber(sizeMb)} ${isFrench ? 'Mo' : 'MB'}`,
            ]
              .filter(Boolean)
              .map((fact) => ` · ${fact}`)}
          </small>
        </div>
        <PackAction pack={pack} isConverted={isConverted} />
      </div>
      <small className={styles.oneLine}>{isFrench ? pack.descriptionFr : pack.description}</small>
      <Running id={id} name={name} />
    </li>
  );
}

/**
 * Picks one control by priority. A converted pack shows a chip, but while it is being converted
 * again the cancel button wins. The start button needs three things at once: a direct download,
 * the desktop bridge and a file that isn't known to be gone. In all other cases the user gets the
 * publisher's link.
 */
function PackAction({ pack, isConverted }: { pack: ChartCatalogEntry; isConverted: boolean }): ReactNode {
  const t = useText();
  const { id, url, name, downloadMode } = pack;
  // Hides the imported function of the same name within this component. It asks only whether the
  // id has an entry, whereas Running passes the entry itself to the imported one.
  const isRunning = useEncConversion((s) => id in s.activeDownloads);
  const isFileGone = useIsFileGone(id);
  if (isConverted && !isRunning) return <Chip signal="good">{t(encTab.isConverted)}</Chip>;
  if (isRunning) return <CancelButton id={id} />;
  if (downloadMode === 'direct' && desktopBridge() && !isFileGone) {
    return (
      <Button size="xs" onClick={() => void useEncConversion.getState().startDownload(id, url, name)}>
        {t(encTab.start)}
      </Button>
    );
  }
  return <PublisherLink chart={pack} />;
}

function CancelButton({ id }: { id: string }) {
  const t = useText();
  return (
    <Button size="xs" onClick={() => useEncConversion.getState().cancelDownload(id)}>
      {t(encTab.cancel)}
    </Button>
  );
}

/** Explanations of the host's faults, with the remedy. */
const FAULTS: Readonly<Record<ChartFaultCode, Text>> = {
  cellsDamaged: encTab.cellsDamaged,
  chartHeld: encTab.fileInUse,
  noCells: encTab.noCells,
  publisherFails: encTab.publisherFails,
  fileGone: catalog.gone,
  gdalMissing: gdal.missing,
  gdalWithoutData: gdal.withoutData,
};

/** The progress of a conversion, or why the last one failed. */
function Running({ id, name }: { id: string; name: string }) {
  const t = useText();
  const progress = useEncConversion((s) => s.activeDownloads[id]);
  const failure = useEncConversion((s) => s.failures[id]);
  // Progress goes first, so a failure left from an earlier attempt isn't shown beside a running
  // conversion.
  if (progress && isRunning(progress)) {
    // The counts default to 0, and the bar appears only with a total above 0, which also avoids a
    // division by zero. For example, 3 of 8 cells gives 37.5, rounded to 38.
    const { state, message, cellCurrent = 0, cellTotal = 0 } = progress;
    return (
      <div role="status">
        <small>
          {t(encTab[state])}
          {t(common.colon)} {t(message)}
        </small>
        {cellTotal > 0 && (
          <Progress size={6} value={Math.round((100 * cellCurrent) / cellTotal)} aria-label={name} />
        )}
      </div>
    );
  }
  if (failure === undefined) return null;
  // A failure with a code gets its explanation from FAULTS; one without a code shows its own
  // words. In both cases details fills the placeholder for the cells, and is empty if the failure
  // has none.
  const { words, code, details = '' } = failure;
  return (
    <Failed title={t(encTab.failed, { name })}>{t(code ? FAULTS[code] : words, { cells: details })}</Failed>
  );
}
