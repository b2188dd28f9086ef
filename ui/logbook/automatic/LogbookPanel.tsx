import { Button, Select } from '@mantine/core';
import { Circle, Download, NotebookPen, ScanEye, Square, Trash2 } from 'lucide-react';
import { useEffect, useState } from 'react';
import { localTime } from '../../core/i18n/clock';
import { formatLatLng, formatNumber } from '../../core/i18n/format';
import { useText } from '../../core/i18n/texts';
import { IconButton } from '../../core/kit/IconButton';
import { Empty, Failed, Waiting } from '../../core/kit/phases';
import { confirmed } from '../../core/kit/questions';
import { RowsInSight } from '../../core/kit/RowsInSight';
import { Notice, StateMark } from '../../core/kit/signals';
import { offerUndo } from '../../core/kit/undo';
import { showPlace } from '../../core/session/useFlyTo';
import { LearnedPolarPanel } from '../../routing/polar/learning/LearnedPolarPanel';
import { useGribStack } from '../../weather/grib/files/useGribStack';
import { CopilotPanel } from '../copilot/CopilotPanel';
import { CrossingHistory } from '../crossings/CrossingHistory';
import { CrossingSummaryModal } from '../crossings/CrossingSummaryModal';
import type { KeptCrossing } from '../crossings/keepCrossing';
import { logbook as texts } from '../texts';
import { clearLogbook, type LogEntry, readLogbook, restoreLogbook } from './logbook';
import styles from './logbook.module.css';
import { exportLogbookCsv, exportLogbookGpx } from './logbookFiles';
import { darkVesselBearing } from './logDarkVessel';
import { startAutoLog, stopAutoLog, useAutoLog } from './useAutoLog';
import { useLogbook } from './useLogbook';
import { WindValidationCard } from './WindValidationCard';

const INTERVALS = [
  { value: '5', label: '5 min' },
  { value: '15', label: '15 min' },
  { value: '30', label: '30 min' },
  { value: '60', label: '1h' },
];
const ROW_PX = 56;

/** The boat's own log: what it records, and all that it has. */
export function LogbookPanel() {
  const t = useText();
  const { entries, hasFailed, load } = useLogbook();
  const file = useGribStack((s) => s.gribFile);
  const isRecording = useAutoLog((s) => s.recording !== null);
  useEffect(() => void load(), [load]);
  return (
    <div className={styles.panel}>
      <Recorder />
      {isRecording && <CopilotPanel />}
      {entries && entries.length > 0 && <Tools />}
      {entries && file && <WindValidationCard entries={entries} file={file} />}
      {hasFailed ? (
        <Failed title={t(texts.failed)} onRetry={load} />
      ) : !entries ? (
        <Waiting>{t(texts.reading)}</Waiting>
      ) : entries.length === 0 ? (
        <Empty icon={NotebookPen}>{t(texts.empty)}</Empty>
      ) : (
        // In a box of its own: what stands below a year of entries would never be seen.
        <section className={styles.entries} aria-label={t(texts.title)}>
          <RowsInSight items={entries} heightPx={ROW_PX}>
            {(entry) => <Entry key={entry.id} entry={entry} />}
          </RowsInSight>
        </section>
      )}
      <CrossingHistory />
      <LearnedPolarPanel />
    </div>
  );
}

function Recorder() {
  const t = useText();
  const { recording, lacksPosition } = useAutoLog();
  const interval = INTERVALS.find(({ value }) => Number(value) === recording?.intervalMinutes);
  const [minutes, setMinutes] = useState('15');
  const [ended, setEnded] = useState<KeptCrossing | null>(null);
  return (
    <>
      <h2 className={styles.title}>
        {t(texts.title)}
        {recording && <StateMark condition="connected">{t(texts.recording)}</StateMark>}
      </h2>
      <div className={styles.controls}>
        {recording ? (
          <>
            <Button
              leftSection={<Square size={16} aria-hidden />}
              onClick={() => stopAutoLog().then(setEnded)}
            >
              {t(texts.stop)}
            </Button>
            {interval && (
              <span className={styles.every}>
                {t(texts.interval)} {interval.label}
              </span>
            )}
          </>
        ) : (
          <>
            <Select
              label={t(texts.interval)}
              data={INTERVALS}
              value={minutes}
              allowDeselect={false}
              onChange={(value) => setMinutes(value ?? minutes)}
              w={110}
            />
            <Button
              variant="filled"
              leftSection={<Circle size={16} aria-hidden />}
              onClick={() => startAutoLog(Number(minutes))}
            >
              {t(texts.start)}
            </Button>
          </>
        )}
      </div>
      {lacksPosition && <Notice signal="warn">{t(texts.lacksPosition)}</Notice>}
      {ended && <CrossingSummaryModal {...ended} onClose={() => setEnded(null)} />}
    </>
  );
}

function Tools() {
  const t = useText();
  const [exported, setExported] = useState<'csv' | 'gpx' | null>(null);
  async function save(kind: 'csv' | 'gpx') {
    setExported(kind);
    const entries = await readLogbook().finally(() => setExported(null));
    (kind === 'csv' ? exportLogbookCsv : exportLogbookGpx)(entries);
  }
  async function clear() {
    const isWanted = await confirmed({
      title: t(texts.clear),
      body: t(texts.clearQuestion),
      action: t(texts.clear),
      refusal: t(texts.keep),
      destroys: true,
    });
    if (!isWanted) return;
    // With a year of entries each of these takes half a minute.
    const { suspend, load } = useLogbook.getState();
    suspend();
    const removed = await clearLogbook().catch(() => null);
    if (!removed) return load();
    offerUndo({ text: texts.cleared }, () => {
      suspend();
      return restoreLogbook(removed);
    });
  }
  return (
    <div className={styles.controls}>
      <Button
        leftSection={<Download size={16} aria-hidden />}
        loading={exported === 'csv'}
        onClick={() => save('csv')}
      >
        CSV
      </Button>
      <Button
        leftSection={<Download size={16} aria-hidden />}
        loading={exported === 'gpx'}
        onClick={() => save('gpx')}
      >
        GPX
      </Button>
      <span className={styles.spacer} />
      <IconButton icon={Trash2} size={36} label={t(texts.clear)} onClick={clear} />
    </div>
  );
}

/** Two lines; a press shows the place on the chart. */
function Entry({ entry }: { entry: LogEntry }) {
  const t = useText();
  const { timestamp, lat, lng, speedKts, heading, windSpeed, windFrom, pressure, pressureFrom } = entry;
  const origin = (from: typeof windFrom) => (from ? ` (${t(texts[from])})` : '');
  const time = localTime(Date.parse(timestamp), {
    day: 'numeric',
    month: 'short',
    year: 'numeric',
    hour: '2-digit',
    minute: '2-digit',
  });
  const movement = [
    speedKts !== null && `${formatNumber(speedKts, 1)} kts`,
    heading !== null && `${heading.toFixed(0)}°`,
  ];
  const weather = [
    windSpeed !== null && `${windSpeed.toFixed(0)} kts${origin(windFrom)}`,
    pressure !== null && `${pressure.toFixed(0)} hPa${origin(pressureFrom)}`,
  ];
  const bearing = darkVesselBearing(entry);
  const isSeen = bearing !== null;
  return (
    <button
      type="button"
      className={styles.entry}
      data-seen={isSeen || undefined}
      onClick={() => showPlace(lat, lng)}
    >
      <span>{time}</span>
      {isSeen ? (
        <span>
          <ScanEye size={14} aria-hidden /> {t(texts.shipDetection)}
        </span>
      ) : (
        <span>{movement.filter(Boolean).join(' · ')}</span>
      )}
      <span>{formatLatLng(lat, lng, 4)}</span>
      <span>
        {isSeen ? t(texts.darkVessel, { bearing: bearing.toFixed(0) }) : weather.filter(Boolean).join(' · ')}
      </span>
    </button>
  );
}
