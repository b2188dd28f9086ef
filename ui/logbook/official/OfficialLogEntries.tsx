/*
 * Shows a voyage's entries, each as a table body of its own, so that its rows stay together and
 * can be measured as one. The pencil records the entry as the open form, and the row that
 * recognizes itself there shows the form. Deletion goes straight to the store and is followed by a
 * reload, which brings the changed entries back in through `session`. The scroll position follows
 * the id of the last written entry.
 */
import { Pencil, Trash2 } from 'lucide-react';
import { memo, type Ref, useLayoutEffect, useRef } from 'react';
import { localZone } from '../../core/i18n/clock';
import { formatDate, formatNumber, formatWithUnit } from '../../core/i18n/format';
import { useContentLanguage } from '../../core/i18n/language';
import { useText } from '../../core/i18n/texts';
import { IconButton } from '../../core/kit/IconButton';
import kit from '../../core/kit/kit.module.css';
import { offerUndo } from '../../core/kit/undo';
import { entryCorrections } from './corrections';
import { OfficialLogEntryForm } from './OfficialLogEntryForm';
import {
  formatLatDms,
  formatLngDms,
  lastWritten,
  NONE,
  type OfficialLogEntry,
  type OfficialLogSession,
  officialLogCompass16,
} from './officialLog';
import styles from './officialLog.module.css';
import { correctOfficialLogEntry, removeOfficialLogEntry } from './officialLogStore';
import { OFFICIAL_LOG_EVENT_LABELS, OFFICIAL_LOG_SAIL_PLAN_LABELS, officialLog as texts } from './texts';
import { useOfficialLog } from './useOfficialLog';
import { closeForm, openForm, submitForm, useOpenForm } from './useOpenForm';

/**
 * The order has to match the cells in `OfficialLogLines`. The column for the buttons isn't listed,
 * as it has a label for screen readers but no visible heading.
 */
const HEADINGS = [
  texts.col_date,
  texts.col_position,
  texts.col_heading,
  texts.col_speed,
  texts.col_wind,
  texts.col_sea,
  texts.col_pressure,
];

/**
 * The entries of a voyage as a table with its own scroll bar, which shows the newest entry at first and after each addition. Memoized,
 * because a long one takes time to render.
 */
export const OfficialLogEntries = memo(({ session }: { session: OfficialLogSession }) => {
  const t = useText();
  const { id, entries } = session;
  // Undefined while the voyage has no entries. The row is found by this id, not by its place in
  // the table.
  const newestId = lastWritten(session)?.id;
  const box = useRef<HTMLDivElement>(null);
  const newest = useRef<HTMLTableSectionElement>(null);
  // Runs before the browser paints, so the table doesn't visibly jump. It depends on the id alone:
  // correcting an entry keeps its id and leaves the scroll position as it is.
  useLayoutEffect(() => {
    if (!newestId || !box.current || !newest.current) return;
    // Aligns the lower edge of the newest entry with that of the box. If they are at 900 and 500
    // pixels, the table scrolls down by 400; at 300 and 500 it scrolls up by 200, as far as it
    // can.
    box.current.scrollTop +=
      newest.current.getBoundingClientRect().bottom - box.current.getBoundingClientRect().bottom;
  }, [newestId]);
  return (
    <div ref={box} className={styles.scroll}>
      <table>
        <thead>
          <tr>
            {HEADINGS.map((heading) => (
              <th key={heading[0]}>{t(heading)}</th>
            ))}
            <th aria-label={t(texts.deleteEntry)} />
          </tr>
        </thead>
        {entries.map((entry) => (
          <OfficialLogLines
            key={entry.id}
            sessionId={id}
            entry={entry}
            ref={entry.id === newestId ? newest : null}
          />
        ))}
      </table>
    </div>
  );
});

/** Deletes an entry and offers undo. */
async function deleteEntry(sessionId: string, entryId: string) {
  // The list is loaded again even if nothing was removed. Undo is offered only if the store
  // returned a function for it, and that function is followed by another load to show the entry
  // again.
  const { load } = useOfficialLog.getState();
  const undoDeletion = await removeOfficialLogEntry(sessionId, entryId);
  await load();
  if (undoDeletion) offerUndo({ text: texts.entryDeleted }, () => undoDeletion().then(load));
}

interface OfficialLogLinesProps {
  sessionId: string;
  entry: OfficialLogEntry;
  /**
   * Set for the newest entry and null for the others. It goes on the table body, so the measured
   * height includes the remarks and an open form.
   */
  ref: Ref<HTMLTableSectionElement>;
}

/**
 * An entry: a line of figures, then its texts and corrections. While it is being corrected, the form is shown below it.
 */
const OfficialLogLines = memo(({ sessionId, entry, ref }: OfficialLogLinesProps) => {
  const t = useText();
  const language = useContentLanguage();
  // Compares the entry's id as well as the kind, so the form opens below one row only.
  const isBeingCorrected = useOpenForm(
    ({ form }) => form?.kind === 'entryCorrection' && form.entryId === entry.id,
  );
  const { timestamp, lat, lng, headingTrue, sogKts, windSpeedKts, windDir, beaufort, event, notes } = entry;
  const timeMs = Date.parse(timestamp);
  // A planned entry says so in place of its sail plan. A missing event or empty notes are filtered
  // out before joining, so no separator is left over.
  const remarks = [
    t(entry.isPlanned ? texts.planned : OFFICIAL_LOG_SAIL_PLAN_LABELS[entry.sailPlan]),
    event && `[${t(OFFICIAL_LOG_EVENT_LABELS[event])}]`,
    notes,
  ];
  // The table has eight columns. Date and buttons span the first two rows, which leaves six for
  // the remarks; the form comes in a third row and needs all eight. Figures are tested for null
  // and not for truth, so a speed of 0 is shown as a figure and only a missing one as a dash.
  // Without a wind speed, direction and force are left out too. The note on a reckoned position
  // needs a latitude, since a planned entry may have no position.
  return (
    <tbody ref={ref}>
      <tr>
        <td rowSpan={2}>
          {formatDate(timeMs, { day: '2-digit', month: '2-digit' })}
          <br />
          {formatDate(timeMs, { hour: '2-digit', minute: '2-digit' })}
          <br />
          <small>{localZone(timeMs)}</small>
        </td>
        <td>
          {formatLatDms(lat)}
          <br />
          {formatLngDms(lng)}
          {(entry.isPlanned || entry.isReckoned) && lat !== null && (
            <>
              <br />
              <small>{t(texts.reckoned)}</small>
            </>
          )}
        </td>
        <td>{headingTrue === null ? NONE : `${formatNumber(headingTrue)}°`}</td>
        <td>{sogKts === null ? NONE : formatNumber(sogKts, 1)}</td>
        <td className={styles.wind}>
          {windSpeedKts === null
            ? NONE
            : `${formatWithUnit(windSpeedKts, 'kts')} ${officialLogCompass16(windDir)} F${beaufort ?? NONE}`}
        </td>
        <td>{entry.seaState ?? NONE}</td>
        <td>{entry.pressureHpa === null ? NONE : formatNumber(entry.pressureHpa)}</td>
        <td rowSpan={2}>
          <IconButton
            icon={Pencil}
            label={t(texts.correctEntry)}
            onClick={() => openForm({ kind: 'entryCorrection', sessionId, entryId: entry.id })}
          />
          <IconButton
            icon={Trash2}
            label={t(texts.deleteEntry)}
            onClick={() => deleteEntry(sessionId, entry.id)}
          />
        </td>
      </tr>
      <tr>
        <td colSpan={6} className={styles.remarks}>
          {remarks.filter(Boolean).join(' · ')}
          {entryCorrections(entry, language).map((correction) => (
            <div key={correction} className={kit.note}>
              {correction}
            </div>
          ))}
        </td>
      </tr>
      {isBeingCorrected && (
        <tr>
          <td colSpan={8} className={styles.remarks}>
            <OfficialLogEntryForm
              corrected={entry}
              onSubmit={(changed) => submitForm(() => correctOfficialLogEntry(sessionId, changed))}
              onCancel={closeForm}
            />
          </td>
        </tr>
      )}
    </tbody>
  );
});
