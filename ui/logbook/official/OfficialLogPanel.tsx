import { Button } from '@mantine/core';
import { BookText, ChevronDown, ChevronRight, Flag, Pencil, Plus, Printer, Ship, Trash2 } from 'lucide-react';
import { type ReactNode, useEffect, useRef, useState } from 'react';
import { localZone } from '../../core/i18n/clock';
import { formatDate, formatNumber } from '../../core/i18n/format';
import { useContentLanguage } from '../../core/i18n/language';
import { useText } from '../../core/i18n/texts';
import { IconButton } from '../../core/kit/IconButton';
import { RowButton } from '../../core/kit/lists';
import { Empty, Failed, Waiting } from '../../core/kit/phases';
import { confirmed } from '../../core/kit/questions';
import { offerUndo } from '../../core/kit/undo';
import { CorrectDavivuForm } from './CorrectDavivuForm';
import { davivuCorrections, entryCorrections } from './corrections';
import { CloseDavivuForm, NewDavivuForm } from './DavivuForms';
import { OfficialLogEntryForm } from './OfficialLogEntryForm';
import {
  formatLatDms,
  formatLngDms,
  NONE,
  type OfficialLogEntry,
  type OfficialLogSession,
  officialLogCompass16,
} from './officialLog';
import styles from './officialLog.module.css';
import {
  appendOfficialLogEntry,
  correctOfficialLogEntry,
  correctOfficialLogSession,
  createOfficialLogSession,
  deleteOfficialLogSession,
  removeOfficialLogEntry,
  restoreOfficialLogSession,
  updateOfficialLogSession,
} from './officialLogStore';
import { OFFICIAL_LOG_EVENT_LABELS, OFFICIAL_LOG_SAIL_PLAN_LABELS, officialLog as texts } from './texts';
import { useOfficialLog } from './useOfficialLog';
import { dropDraft, useOpenForm } from './useOpenForm';
import { printOfficialLog } from './usePrintedLog';
import { VesselInfoForm } from './VesselInfoForm';
import { loadOfficialLogVessel, saveOfficialLogVessel, type VesselInfo } from './vesselInfo';

/** The logbook that the watch writes by hand, as an authority wants to see it. */
export function OfficialLogPanel() {
  const t = useText();
  const { sessions, hasFailed, load } = useOfficialLog();
  const [vessel, setVessel] = useState(loadOfficialLogVessel);
  const form = useOpenForm((s) => s.form);
  const { open: setForm } = useOpenForm.getState();
  const [expanded, setExpanded] = useState<string | null | undefined>(
    form && 'sessionId' in form ? form.sessionId : undefined,
  );
  useEffect(() => void load(), [load]);
  const shown = expanded === undefined ? sessions?.[0]?.id : expanded;
  const close = () => setForm(null);
  const isWriting = useRef(false);
  /** A form stays open with what was typed when the write was refused. A double click writes once. */
  async function finish(write: () => Promise<unknown>) {
    if (isWriting.current) return;
    isWriting.current = true;
    try {
      const isWritten = await write();
      await load();
      if (isWritten) close();
    } finally {
      isWriting.current = false;
    }
  }
  return (
    <div className={styles.panel}>
      <div className={styles.head}>
        <h2>{t(texts.title)}</h2>
        <IconButton
          icon={Ship}
          size={36}
          label={t(texts.vesselInfo)}
          aria-pressed={form?.kind === 'vessel'}
          onClick={() => setForm(form?.kind === 'vessel' ? null : { kind: 'vessel' })}
        />
        <Button leftSection={<Plus size={16} aria-hidden />} onClick={() => setForm({ kind: 'davivu' })}>
          {t(texts.newDavivu)}
        </Button>
      </div>
      {form?.kind === 'vessel' ? (
        <VesselInfoForm
          vessel={vessel}
          onSave={(changed) => {
            if (!saveOfficialLogVessel(changed)) return;
            setVessel(changed);
            close();
          }}
          onCancel={close}
        />
      ) : (
        <VesselLine vessel={vessel} />
      )}
      {form?.kind === 'davivu' && (
        <NewDavivuForm
          onSubmit={(port, date) => finish(() => createOfficialLogSession(vessel, port, date))}
          onCancel={close}
        />
      )}
      {hasFailed ? (
        <Failed title={t(texts.failed)} onRetry={load} />
      ) : !sessions ? (
        <Waiting>{t(texts.reading)}</Waiting>
      ) : sessions.length === 0 ? (
        <Empty icon={BookText}>{t(texts.empty)}</Empty>
      ) : (
        sessions.map((session) => {
          const isHere = (kind: 'entry' | 'closing' | 'correction') =>
            form?.kind === kind && form.sessionId === session.id;
          const isExpanded = session.id === shown;
          return (
            <section key={session.id} className={styles.davivu} aria-label={nameOf(session)}>
              <DavivuHead
                session={session}
                isExpanded={isExpanded}
                onToggle={() => {
                  dropDraft();
                  setExpanded(isExpanded ? null : session.id);
                }}
                onClosing={() => setForm({ kind: 'closing', sessionId: session.id })}
                onCorrecting={() => setForm({ kind: 'correction', sessionId: session.id })}
              />
              {isHere('correction') && (
                <CorrectDavivuForm
                  session={session}
                  onSubmit={(facts) => finish(() => correctOfficialLogSession(session.id, facts))}
                  onCancel={close}
                />
              )}
              {isHere('closing') && (
                <CloseDavivuForm
                  onSubmit={(arrivalPort, arrivalDate) =>
                    finish(() => updateOfficialLogSession(session.id, { arrivalPort, arrivalDate }))
                  }
                  onCancel={close}
                />
              )}
              {isExpanded && isHere('entry') && (
                <OfficialLogEntryForm
                  previousEntry={session.entries.at(-1)}
                  onSubmit={(entry) => finish(() => appendOfficialLogEntry(session.id, entry))}
                  onCancel={close}
                />
              )}
              {isExpanded && !isHere('entry') && (
                <Button
                  leftSection={<Plus size={16} aria-hidden />}
                  onClick={() => setForm({ kind: 'entry', sessionId: session.id })}
                >
                  {t(texts.addEntry)}
                </Button>
              )}
              {isExpanded && session.entries.length > 0 && (
                <Entries
                  session={session}
                  correctedId={form?.kind === 'entryCorrection' ? form.entryId : null}
                  onCorrecting={(entryId) =>
                    setForm({ kind: 'entryCorrection', sessionId: session.id, entryId })
                  }
                  onCorrected={(entry) => finish(() => correctOfficialLogEntry(session.id, entry))}
                  onCancel={close}
                />
              )}
            </section>
          );
        })
      )}
    </div>
  );
}

const nameOf = ({ departurePort, arrivalPort }: OfficialLogSession) =>
  arrivalPort ? `${departurePort} → ${arrivalPort}` : departurePort;

function VesselLine({ vessel: { name, registration, skipper, crew } }: { vessel: VesselInfo }) {
  const t = useText();
  if (!name) return null;
  const known = [name, registration, skipper].filter(Boolean).join(' — ');
  return (
    <p className={styles.soft}>
      {known} {crew.length > 0 && t(texts.crewCount, { count: crew.length })}
    </p>
  );
}

interface DavivuHeadProps {
  session: OfficialLogSession;
  isExpanded: boolean;
  onToggle: () => void;
  onClosing: () => void;
  onCorrecting: () => void;
}

function DavivuHead({ session, isExpanded, onToggle, onClosing, onCorrecting }: DavivuHeadProps) {
  const t = useText();
  const language = useContentLanguage();
  const { load } = useOfficialLog.getState();
  const { departureDate, departurePort, arrivalDate, arrivalPort, entries } = session;
  async function remove() {
    const isWanted = await confirmed({
      title: t(texts.deleteDavivu),
      body: t(texts.deleteQuestion, { port: departurePort }),
      action: t(texts.deleteDavivu),
      refusal: t(texts.keep),
      destroys: true,
    });
    if (!isWanted || !(await deleteOfficialLogSession(session))) return;
    await load();
    offerUndo(t(texts.davivuDeleted, { port: departurePort }), () =>
      restoreOfficialLogSession(session).then(load),
    );
  }
  const Chevron = isExpanded ? ChevronDown : ChevronRight;
  const dates = [departureDate, arrivalDate].filter(Boolean).join(' — ');
  return (
    <div className={styles.davivuHead}>
      <RowButton aria-expanded={isExpanded} onClick={onToggle}>
        <Chevron size={16} aria-hidden />
        <span>
          <b>{nameOf(session)}</b>
          <span className={styles.soft}>
            {dates} · {t(texts.entriesCount, { count: entries.length })}
          </span>
          {davivuCorrections(session, language).map((correction) => (
            <span key={correction} className={styles.soft}>
              {correction}
            </span>
          ))}
        </span>
      </RowButton>
      <IconButton icon={Printer} label={t(texts.printPdf)} onClick={() => printOfficialLog(session)} />
      {!arrivalPort && <IconButton icon={Flag} label={t(texts.closeDavivu)} onClick={onClosing} />}
      <IconButton icon={Pencil} label={t(texts.correctDavivu)} onClick={onCorrecting} />
      <IconButton icon={Trash2} label={t(texts.deleteDavivu)} onClick={remove} />
    </div>
  );
}

interface EntriesProps {
  session: OfficialLogSession;
  /** The entry whose form is open. */
  correctedId: string | null;
  onCorrecting: (entryId: string) => void;
  onCorrected: (entry: OfficialLogEntry) => void;
  onCancel: () => void;
}

function Entries({ session: { id, entries }, correctedId, ...on }: EntriesProps) {
  const t = useText();
  const { load } = useOfficialLog.getState();
  async function remove(entryId: string) {
    const putBack = await removeOfficialLogEntry(id, entryId);
    await load();
    if (putBack) offerUndo(t(texts.entryDeleted), () => putBack().then(load));
  }
  const headings = [
    texts.col_date,
    texts.col_position,
    texts.col_heading,
    texts.col_speed,
    texts.col_wind,
    texts.col_sea,
    texts.col_pressure,
  ];
  return (
    <div className={styles.scroll}>
      <table>
        <thead>
          <tr>
            {headings.map((heading) => (
              <th key={heading[0]}>{t(heading)}</th>
            ))}
            <th aria-label={t(texts.deleteEntry)} />
          </tr>
        </thead>
        {entries.map((entry) => (
          <OfficialLogLines
            key={entry.id}
            entry={entry}
            onCorrect={() => on.onCorrecting(entry.id)}
            onDelete={() => remove(entry.id)}
          >
            {entry.id === correctedId && (
              <OfficialLogEntryForm corrected={entry} onSubmit={on.onCorrected} onCancel={on.onCancel} />
            )}
          </OfficialLogLines>
        ))}
      </table>
    </div>
  );
}

interface OfficialLogLinesProps {
  entry: OfficialLogEntry;
  onCorrect: () => void;
  onDelete: () => void;
  /** Its form, when that is open. */
  children: ReactNode;
}

/** The figures, below them what was written in words, at full length, and what corrections replaced. */
function OfficialLogLines({ entry, onCorrect, onDelete, children }: OfficialLogLinesProps) {
  const t = useText();
  const language = useContentLanguage();
  const { timestamp, lat, lng, headingTrue, sogKts, windSpeedKts, windDir, beaufort, event, notes } = entry;
  const at = Date.parse(timestamp);
  const words = [
    t(OFFICIAL_LOG_SAIL_PLAN_LABELS[entry.sailPlan]),
    event && `[${t(OFFICIAL_LOG_EVENT_LABELS[event])}]`,
    notes,
  ];
  return (
    <tbody>
      <tr>
        <td rowSpan={2}>
          {formatDate(at, { day: '2-digit', month: '2-digit' })}
          <br />
          {formatDate(at, { hour: '2-digit', minute: '2-digit' })}
          <br />
          <small>{localZone(at)}</small>
        </td>
        <td>
          {formatLatDms(lat)}
          <br />
          {formatLngDms(lng)}
        </td>
        <td>{headingTrue === null ? NONE : `${formatNumber(headingTrue)}°`}</td>
        <td>{sogKts === null ? NONE : formatNumber(sogKts, 1)}</td>
        <td className={styles.wind}>
          {windSpeedKts === null
            ? NONE
            : `${formatNumber(windSpeedKts)}kts ${officialLogCompass16(windDir)} F${beaufort ?? NONE}`}
        </td>
        <td>{entry.seaState ?? NONE}</td>
        <td>{entry.pressureHpa === null ? NONE : formatNumber(entry.pressureHpa)}</td>
        <td rowSpan={2}>
          <IconButton icon={Pencil} label={t(texts.correctEntry)} onClick={onCorrect} />
          <IconButton icon={Trash2} label={t(texts.deleteEntry)} onClick={onDelete} />
        </td>
      </tr>
      <tr>
        <td colSpan={6} className={styles.words}>
          {words.filter(Boolean).join(' · ')}
          {entryCorrections(entry, language).map((correction) => (
            <p key={correction} className={styles.soft}>
              {correction}
            </p>
          ))}
        </td>
      </tr>
      {children && (
        <tr>
          <td colSpan={8} className={styles.words}>
            {children}
          </td>
        </tr>
      )}
    </tbody>
  );
}
