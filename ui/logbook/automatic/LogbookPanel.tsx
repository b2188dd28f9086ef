/*
 * Shows the automatic logbook and lets the sailor record, export, clear and browse it. The entries
 * come from `useLogbook` and the state of the recording from `useAutoLog`, so the components share
 * these stores and pass little to each other. Exports read the logbook again instead of using the
 * list on screen. Clearing suspends the list first, then deletes, and keeps the deleted entries
 * for an undo.
 */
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
import { useBoat } from '../../core/session/useBoat';
import { showPlace } from '../../core/session/useFlyTo';
import { LearnedPolarPanel } from '../../routing/polar/learning/LearnedPolarPanel';
import { useGribStack } from '../../weather/grib/files/useGribStack';
import { CopilotPanel } from '../copilot/CopilotPanel';
import { CrossingHistory } from '../crossings/CrossingHistory';
import { CrossingSummaryModal } from '../crossings/CrossingSummaryModal';
import type { SavedCrossing } from '../crossings/saveCrossing';
import { logbook as texts } from '../texts';
import { clearLogbook, type LogEntry, readLogbook, restoreLogbook } from './logbook';
import styles from './logbook.module.css';
import { exportLogbookCsv, exportLogbookGpx } from './logbookFiles';
import { darkVesselBearing } from './logDarkVessel';
import { sourceSuffix } from './sourceSuffix';
import { startAutoLog, stopAutoLog, useAutoLog } from './useAutoLog';
import { useLogbook } from './useLogbook';
import { WindValidationCard } from './WindValidationCard';

/**
 * The values are strings because `Select` works with strings; `Recorder` turns them into minutes
 * with `Number`.
 */
const INTERVALS = [
  { value: '5', label: '5 min' },
  { value: '15', label: '15 min' },
  { value: '30', label: '30 min' },
  { value: '60', label: '1h' },
];
/**
 * `RowsInSight` gets this one height for all rows, so a change to the layout of `Entry` may need a
 * change here.
 */
const ROW_PX = 56;

/** The tab "Auto": the automatic logbook with its recorder, entries and past crossings. */
export function LogbookPanel() {
  const t = useText();
  const { entries, hasFailed, load } = useLogbook();
  const file = useGribStack((s) => s.gribFile);
  const isRecording = useAutoLog((s) => s.recording !== null);
  // `void` keeps the promise from being returned, since React takes what an effect returns for its
  // cleanup function.
  useEffect(() => void load(), [load]);
  // The order of the cases matters: a failure is tested before missing entries, otherwise a failed
  // first load would look like endless waiting. Null entries mean that they aren't read yet, an
  // empty list that there are none. The crossings and the learned polar stand outside these cases
  // and stay visible in each of them.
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
        // Has its own scroll bar: otherwise a year of entries would push the sections below out of reach.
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

/** Starts and stops recording. After a stop it shows the summary of the crossing. */
function Recorder() {
  const t = useText();
  const { recording, lacking } = useAutoLog();
  const isSimulated = useBoat((s) => s.isSimulated);
  // Undefined while nothing is recorded, and also if the recording runs at an interval that isn't
  // in the list; the label is then left out.
  const interval = INTERVALS.find(({ value }) => Number(value) === recording?.intervalMinutes);
  const [minutes, setMinutes] = useState('15');
  // Filled with what `stopAutoLog` resolves to. Null keeps the summary closed, and closing it sets
  // null again.
  const [savedCrossing, setSavedCrossing] = useState<SavedCrossing | null>(null);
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
              onClick={() => stopAutoLog().then(setSavedCrossing)}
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
      {lacking === 'fix' && <Notice signal="warn">{t(texts.lacksFix)}</Notice>}
      {lacking === 'position' && (
        <Notice signal="warn">{t(isSimulated ? texts.onlySimulated : texts.lacksPosition)}</Notice>
      )}
      {savedCrossing && <CrossingSummaryModal {...savedCrossing} onClose={() => setSavedCrossing(null)} />}
    </>
  );
}

/** Buttons that export or clear the logbook. */
function Tools() {
  const t = useText();
  const [exporting, setExporting] = useState<'csv' | 'gpx' | null>(null);
  // Reads the whole logbook, which takes seconds for a year of entries, so the clicked button
  // shows that it is loading.
  async function save(kind: 'csv' | 'gpx') {
    setExporting(kind);
    // `finally` ends the loading state even if reading fails; the error then leaves the function
    // before a file is exported.
    const entries = await readLogbook().finally(() => setExporting(null));
    (kind === 'csv' ? exportLogbookCsv : exportLogbookGpx)(entries);
  }
  // Nothing is touched before the sailor has confirmed. The order afterwards is suspend, delete,
  // then either reload or offer the undo.
  async function clear() {
    const isWanted = await confirmed({
      title: t(texts.clear),
      body: t(texts.clearQuestion),
      action: t(texts.clear),
      refusal: t(texts.keep),
      destroys: true,
    });
    if (!isWanted) return;
    // The list is hidden until this is done, because deleting or restoring a year of entries takes half a minute.
    const { suspend, load } = useLogbook.getState();
    suspend();
    // An exception and a refused deletion both become null, so one branch handles the two.
    const removed = await clearLogbook().catch(() => null);
    // Nothing else would bring the suspended list back here, because `clearLogbook` notifies its
    // listeners only after a success.
    if (!removed) return load();
    // The deleted entries live only in this closure until the undo is used. `restoreLogbook`
    // notifies the listeners whether or not it succeeds, so no `load` follows it.
    offerUndo({ text: texts.cleared }, () => {
      suspend();
      return restoreLogbook(removed);
    });
  }
  return (
    <div className={styles.controls}>
      <Button
        leftSection={<Download size={16} aria-hidden />}
        loading={exporting === 'csv'}
        onClick={() => save('csv')}
      >
        CSV
      </Button>
      <Button
        leftSection={<Download size={16} aria-hidden />}
        loading={exporting === 'gpx'}
        onClick={() => save('gpx')}
      >
        GPX
      </Button>
      <span className={styles.spacer} />
      <IconButton icon={Trash2} size={36} label={t(texts.clear)} onClick={clear} />
    </div>
  );
}

/** A log entry as a row of two lines. A click shows its position on the chart. */
function Entry({ entry }: { entry: LogEntry }) {
  const t = useText();
  const {
    timestamp,
    lat,
    lng,
    speedKts,
    heading,
    windSpeed,
    windFrom,
    pressure,
    pressureFrom,
    positionErrorNm,
  } = entry;
  const time = localTime(Date.parse(timestamp), {
    day: 'numeric',
    month: 'short',
    year: 'numeric',
    hour: '2-digit',
    minute: '2-digit',
  });
  // Unknown values become `false` and are filtered out before joining. The tests are against null,
  // not for truth, so a boat at rest still shows its speed of 0. The position error is rounded up,
  // so 1.2 miles read as 2 and the uncertainty isn't understated.
  const movement = [
    speedKts !== null && `${formatNumber(speedKts, 1)} kts`,
    heading !== null && `${heading.toFixed(0)}°`,
    positionErrorNm !== undefined && t(texts.reckoned, { error: formatNumber(Math.ceil(positionErrorNm)) }),
  ];
  // The suffix depends on `windFrom` and `pressureFrom`, which are set when a value isn't the true
  // wind or the pressure measured on board.
  const weather = [
    windSpeed !== null && `${windSpeed.toFixed(0)} kts${sourceSuffix(windFrom, t)}`,
    pressure !== null && `${pressure.toFixed(0)} hPa${sourceSuffix(pressureFrom, t)}`,
  ];
  const bearing = darkVesselBearing(entry); // null unless the entry reports a ship without AIS
  // `bearing` and this flag must both stay `const`, as TypeScript only then knows from the flag
  // that `bearing` isn't null below.
  const isDarkVessel = bearing !== null;
  // React would write `false` into a data attribute as text, and a style that tests for its
  // presence would match; `undefined` leaves it out. For a ship without AIS the click shows where
  // the boat was, because `logDarkVessel` stores the boat's position.
  return (
    <button
      type="button"
      className={styles.entry}
      data-dark-vessel={isDarkVessel || undefined}
      onClick={() => showPlace(lat, lng)}
    >
      <span>{time}</span>
      {isDarkVessel ? (
        <span>
          <ScanEye size={14} aria-hidden /> {t(texts.shipDetection)}
        </span>
      ) : (
        <span>{movement.filter(Boolean).join(' · ')}</span>
      )}
      <span>{formatLatLng(lat, lng, 4)}</span>
      <span>
        {isDarkVessel
          ? t(texts.darkVessel, { bearing: bearing.toFixed(0) })
          : weather.filter(Boolean).join(' · ')}
      </span>
    </button>
  );
}
