import { Slider } from '@mantine/core';
import { ChevronDown, ChevronUp, Eye, EyeOff, Link, Trash2 } from 'lucide-react';
import { formatWithUnit } from '../core/i18n/format';
import { useContentLanguage } from '../core/i18n/language';
import { useText } from '../core/i18n/texts';
import { formatBytes } from '../core/kit/formatBytes';
import { IconButton } from '../core/kit/IconButton';
import kit from '../core/kit/kit.module.css';
import { Chip } from '../core/kit/signals';
import { Tooltip } from '../core/kit/Tooltip';
import { showPlace } from '../core/session/useFlyTo';
import { type ActiveMbtilesChart, CELLS } from './activeCharts';
import type { MbtilesChartRecord } from './chartDatabase';
import { formatShortDate, viewOf } from './chartList';
import styles from './charts.module.css';
import { config } from './chartTexts';
import { useActiveMbtilesCharts } from './useActiveMbtilesCharts';
import { useChartLibrary } from './useChartLibrary';

/**
 * A chart of the library: a press puts it on the map or takes it off. A "mounted" chart is read from its own file by the tile
 * server, all others are copies in the browser.
 */
export function ChartRow({ chart }: { chart: MbtilesChartRecord }) {
  const t = useText();
  const { id } = chart;
  const entry = useActiveMbtilesCharts((s) => s.activeEntries.find((active) => active.id === id));
  const { toggleChart, setChartVisible } = useActiveMbtilesCharts.getState();
  const toggle = () => {
    toggleChart(id);
    const view = viewOf(chart);
    if (!entry && view) showPlace(view.lat, view.lng, view.zoom);
  };
  return (
    <li className={styles.chart} data-active={entry && true}>
      <div className={styles.line}>
        <button type="button" className={styles.choose} aria-pressed={Boolean(entry)} onClick={toggle}>
          <ChartName chart={chart} />
          <ChartFacts chart={chart} />
        </button>
        <Availability chart={chart} />
        {entry && (
          <IconButton
            icon={entry.visible ? Eye : EyeOff}
            label={t(entry.visible ? config.mbtilesHide : config.mbtilesShow)}
            onClick={() => setChartVisible(id, !entry.visible)}
          />
        )}
        <IconButton
          icon={Trash2}
          label={t(config.mbtilesDelete)}
          onClick={() => useChartLibrary.getState().deleteChart(id)}
        />
      </div>
      {entry && <LayerControls entry={entry} importedAt={chart.importedAt} />}
    </li>
  );
}

function ChartName({ chart: { name, source, filePath } }: { chart: MbtilesChartRecord }) {
  const t = useText();
  return (
    <span className={styles.name}>
      <span>{name}</span>
      {source === 'mounted' && (
        <Tooltip content={filePath || t(config.mbtilesMounted)}>
          <Link size={14} role="img" aria-label={t(config.mbtilesMounted)} />
        </Tooltip>
      )}
    </span>
  );
}

function ChartFacts({ chart }: { chart: MbtilesChartRecord }) {
  const language = useContentLanguage();
  const { minZoom, maxZoom, tileCount, sizeBytes, source } = chart;
  const tiles = source === 'mounted' ? [] : [`${tileCount.toLocaleString(language)} tiles`];
  return (
    <span className={`${kit.soft} ${styles.small}`}>
      {[`z${minZoom}-${maxZoom}`, ...tiles, formatBytes(sizeBytes)].join(' · ')}
    </span>
  );
}

/** A chip that says that the chart can't be drawn now, with the reason as its tooltip, or that it has vector tiles. */
function Availability({
  chart: { id, source, format, isLost, isUnreadable },
}: {
  chart: MbtilesChartRecord;
}) {
  const t = useText();
  const isUnmounted = useActiveMbtilesCharts((s) => source === 'mounted' && s.mountedIds?.has(id) === false);
  if (isUnmounted || isLost || isUnreadable) {
    const hint = isLost
      ? config.mbtilesLostHint
      : isUnreadable
        ? config.mbtilesUnreadHint
        : config.mbtilesUnavailableHint;
    return (
      <Tooltip content={t(hint)}>
        <span>
          <Chip signal="warn">{t(config.mbtilesUnavailable)}</Chip>
        </span>
      </Tooltip>
    );
  }
  return format === 'pbf' && <Chip>{t(config.mbtilesVector)}</Chip>;
}

/** The row for all ENC cells together, with buttons that move them above or below the other charts. */
export function CellsRow() {
  const t = useText();
  return (
    <li className={styles.chart} data-active>
      <div className={styles.line}>
        <span className={styles.cells}>
          <span className={styles.name}>{t(config.cells)}</span>
          <span className={`${kit.soft} ${styles.small}`}>{t(config.cellsHint)}</span>
        </span>
        <MoveButtons id={CELLS} />
      </div>
    </li>
  );
}

function MoveButtons({ id }: { id: string }) {
  const t = useText();
  const { moveChart } = useActiveMbtilesCharts.getState();
  return (
    <>
      <IconButton icon={ChevronUp} label={t(config.mbtilesMoveUp)} onClick={() => moveChart(id, 'up')} />
      <IconButton
        icon={ChevronDown}
        label={t(config.mbtilesMoveDown)}
        onClick={() => moveChart(id, 'down')}
      />
    </>
  );
}

/** Controls for a chart that is on the map: its opacity, and its position in the layer order. */
function LayerControls({
  entry: { id, opacity },
  importedAt,
}: {
  entry: ActiveMbtilesChart;
  importedAt: number;
}) {
  const t = useText();
  const language = useContentLanguage();
  const { setChartOpacity } = useActiveMbtilesCharts.getState();
  const percent = Math.round(opacity * 100);
  return (
    <div className={styles.line}>
      <span className={styles.percent}>{formatWithUnit(percent, '%')}</span>
      <Slider
        className={styles.slider}
        thumbLabel={t(config.mbtilesOpacity)}
        label={null}
        min={0}
        max={100}
        step={1}
        value={percent}
        onChange={(value) => setChartOpacity(id, value / 100)}
      />
      <MoveButtons id={id} />
      <span className={`${kit.soft} ${styles.small}`}>{formatShortDate(importedAt, language)}</span>
    </div>
  );
}
