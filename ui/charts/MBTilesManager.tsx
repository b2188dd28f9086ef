import { Button, CloseButton, FileButton, Select, TextInput } from '@mantine/core';
import { Map as Chart, FileUp, FolderSearch, Search, Trash2 } from 'lucide-react';
import { useEffect, useRef, useState } from 'react';
import { useText } from '../core/i18n/texts';
import { formatBytes } from '../core/kit/formatBytes';
import kit from '../core/kit/kit.module.css';
import { Section } from '../core/kit/Panel';
import { Empty, Failed, Waiting } from '../core/kit/phases';
import { Tooltip } from '../core/kit/Tooltip';
import { desktopBridge } from '../core/net/desktopBridge';
import { CELLS, withCells } from './activeCharts';
import { CellsRow, ChartRow } from './ChartRow';
import { type ChartSearch, chartList } from './chartList';
import styles from './charts.module.css';
import { config } from './chartTexts';
import { useShownEncCharts } from './enc/useShownEncCharts';
import { ImportProgress, LibraryFailures, ScanResult } from './LibraryMessages';
import { useActiveMbtilesCharts } from './useActiveMbtilesCharts';
import { remountLinkedCharts, useChartLibrary } from './useChartLibrary';

/** The settings section with the chart library: imports charts, puts them on the map and sorts them. */
export function MBTilesManager() {
  const t = useText();
  useEffect(() => {
    remountLinkedCharts().catch((error) => console.warn('[charts] Linked charts were not mounted:', error));
  }, []);
  return (
    <Section title={t(config.sectionMBTiles)}>
      <div className={styles.manager}>
        <p className={kit.soft}>{t(config.mbtilesHelp)}</p>
        <Actions />
        <ScanResult />
        <ImportProgress />
        <LibraryFailures />
        <Library />
      </div>
    </Section>
  );
}

/** The buttons that import files and scan a folder. */
function Actions() {
  const t = useText();
  const reset = useRef<() => void>(null);
  const importing = useChartLibrary((s) => s.importing !== null);
  const scanning = useChartLibrary((s) => s.scan.phase === 'scanning');
  const { importFiles, scanFolder } = useChartLibrary.getState();
  const importChosen = (files: File[]) => {
    reset.current?.(); // so that the same file can be chosen again
    if (files.length > 0) void importFiles(files);
  };
  return (
    <div className={styles.bar}>
      <FileButton accept=".mbtiles" multiple resetRef={reset} onChange={importChosen}>
        {(props) => (
          <Button {...props} disabled={importing} leftSection={<FileUp size={16} aria-hidden />}>
            {t(importing ? config.mbtilesImporting : config.mbtilesImport)}
          </Button>
        )}
      </FileButton>
      {desktopBridge() && (
        <Tooltip content={t(config.mbtilesScanFolderTooltip)}>
          <Button
            disabled={scanning || importing}
            leftSection={<FolderSearch size={16} aria-hidden />}
            onClick={scanFolder}
          >
            {t(scanning ? config.mbtilesScanning : config.mbtilesScanFolder)}
          </Button>
        </Tooltip>
      )}
    </div>
  );
}

/** The list of charts, or its load state. */
function Library() {
  const t = useText();
  const charts = useActiveMbtilesCharts((s) => s.allCharts);
  const listing = useActiveMbtilesCharts((s) => s.listing);
  const importing = useChartLibrary((s) => s.importing !== null);
  const [search, setSearch] = useState<ChartSearch>({ query: '', filter: 'all', order: 'layer' });
  if (listing.phase === 'loading') return <Waiting>{t(config.mbtilesListing)}</Waiting>;
  if (listing.phase === 'failed') {
    const { refreshCharts } = useActiveMbtilesCharts.getState();
    return (
      <Failed title={t(config.mbtilesListingFailed)} onRetry={refreshCharts}>
        {t(listing.message)}
      </Failed>
    );
  }
  if (charts.length === 0) return importing ? null : <Empty icon={Chart}>{t(config.mbtilesEmpty)}</Empty>;
  return (
    <>
      <SearchBar search={search} onChange={setSearch} />
      <Summary />
      <ChartRows search={search} />
    </>
  );
}

interface SearchBarProps {
  search: ChartSearch;
  onChange: (search: ChartSearch) => void;
}

/** The search field, and the menus for filter and order. */
function SearchBar({ search, onChange }: SearchBarProps) {
  const t = useText();
  const { query, filter, order } = search;
  const change = (changes: Partial<ChartSearch>) => onChange({ ...search, ...changes });
  return (
    <div className={styles.bar}>
      <TextInput
        className={styles.search}
        aria-label={t(config.mbtilesSearchPlaceholder)}
        placeholder={t(config.mbtilesSearchPlaceholder)}
        leftSection={<Search size={16} aria-hidden />}
        rightSection={
          query && (
            <CloseButton aria-label={t(config.mbtilesClearSearch)} onClick={() => change({ query: '' })} />
          )
        }
        value={query}
        onChange={(event) => change({ query: event.currentTarget.value })}
      />
      <Tooltip content={t(config.mbtilesFilterTooltip)}>
        <div className={styles.choice}>
          <Select
            aria-label={t(config.mbtilesFilterTooltip)}
            allowDeselect={false}
            data={[
              { value: 'all', label: t(config.mbtilesFilterAll) },
              { value: 'active', label: t(config.mbtilesFilterActive) },
              { value: 'inactive', label: t(config.mbtilesFilterInactive) },
            ]}
            value={filter}
            onChange={(value) => value && change({ filter: value })}
          />
        </div>
      </Tooltip>
      <Tooltip content={t(config.mbtilesSortTooltip)}>
        <div className={styles.choice}>
          <Select
            aria-label={t(config.mbtilesSortTooltip)}
            allowDeselect={false}
            data={[
              { value: 'layer', label: t(config.mbtilesSortLayer) },
              { value: 'date', label: t(config.mbtilesSortDate) },
              { value: 'name', label: t(config.mbtilesSortName) },
              { value: 'size', label: t(config.mbtilesSortSize) },
            ]}
            value={order}
            onChange={(value) => value && change({ order: value })}
          />
        </div>
      </Tooltip>
    </div>
  );
}

/** The charts that match the search. In layer order, the list includes the row for the ENC cells. */
function ChartRows({ search }: { search: ChartSearch }) {
  const t = useText();
  const charts = useActiveMbtilesCharts((s) => s.allCharts);
  const activeEntries = useActiveMbtilesCharts((s) => s.activeEntries);
  const hasCells = useShownEncCharts().length > 0;
  const { query, filter, order } = search;
  const matches = chartList(charts, activeEntries, search);
  const hasCellsRow = hasCells && order === 'layer' && filter !== 'inactive' && !query.trim();
  const idsInOrder = withCells(activeEntries).map(({ id }) => id);
  const idsAboveCells = idsInOrder.slice(0, idsInOrder.indexOf(CELLS));
  const countAboveCells = matches.filter(({ id }) => idsAboveCells.includes(id)).length;
  return (
    <>
      {matches.length === 0 && <Empty icon={Search}>{t(config.mbtilesNoResults)}</Empty>}
      <ul className={styles.list}>
        {matches.slice(0, countAboveCells).map((chart) => (
          <ChartRow key={chart.id} chart={chart} />
        ))}
        {hasCellsRow && <CellsRow />}
        {matches.slice(countAboveCells).map((chart) => (
          <ChartRow key={chart.id} chart={chart} />
        ))}
      </ul>
    </>
  );
}

/** The number and size of the charts, and the button that deletes all of them. */
function Summary() {
  const t = useText();
  const charts = useActiveMbtilesCharts((s) => s.allCharts);
  const active = useActiveMbtilesCharts((s) => s.activeEntries.filter(({ id }) => id !== CELLS).length);
  const importing = useChartLibrary((s) => s.importing !== null);
  const size = formatBytes(charts.reduce((sum, { sizeBytes }) => sum + sizeBytes, 0));
  return (
    <div className={styles.bar}>
      <span className={`${styles.sum} ${kit.soft}`}>
        {charts.length} {t(config.mbtilesChartCount, { count: charts.length })} · {size}
        {' · '}
        {active > 0
          ? `${active} ${t(config.mbtilesActiveCount, { count: active })}`
          : t(config.mbtilesChoose)}
      </span>
      <Button
        size="xs"
        disabled={importing}
        leftSection={<Trash2 size={14} aria-hidden />}
        onClick={() => useChartLibrary.getState().deleteAllCharts()}
      >
        {t(config.mbtilesDeleteAll)}
      </Button>
    </div>
  );
}
