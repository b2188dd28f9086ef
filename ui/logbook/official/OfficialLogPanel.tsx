import { Button } from '@mantine/core';
import { BookText, ChevronDown, ChevronRight, Flag, Pencil, Plus, Printer, Ship, Trash2 } from 'lucide-react';
import { useEffect, useState } from 'react';
import { useContentLanguage } from '../../core/i18n/language';
import { useText } from '../../core/i18n/texts';
import { IconButton } from '../../core/kit/IconButton';
import kit from '../../core/kit/kit.module.css';
import { RowButton } from '../../core/kit/lists';
import { Empty, Failed, Waiting } from '../../core/kit/phases';
import { confirmed } from '../../core/kit/questions';
import { offerUndo } from '../../core/kit/undo';
import { loadOfficialLogVessel, saveOfficialLogVessel, type VesselInfo } from '../../onboard/ship/vesselInfo';
import { CorrectDavivuForm } from './CorrectDavivuForm';
import { davivuCorrections } from './corrections';
import { CloseDavivuForm, NewDavivuForm } from './DavivuForms';
import { OfficialLogEntries } from './OfficialLogEntries';
import { OfficialLogEntryForm } from './OfficialLogEntryForm';
import { lastWritten, type OfficialLogSession } from './officialLog';
import styles from './officialLog.module.css';
import {
  appendOfficialLogEntry,
  correctOfficialLogSession,
  createOfficialLogSession,
  deleteOfficialLogSession,
  restoreOfficialLogSession,
  updateOfficialLogSession,
} from './officialLogStore';
import { officialLog as texts } from './texts';
import { useOfficialLog } from './useOfficialLog';
import { drafts, submitForm, useOpenForm } from './useOpenForm';
import { printOfficialLog } from './usePrintedLog';
import { VesselInfoForm } from './VesselInfoForm';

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
  return (
    <div className={styles.panel}>
      <div className={kit.titleLine}>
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
          onSubmit={(port, date) => submitForm(() => createOfficialLogSession(vessel, port, date))}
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
                  drafts.clear(); // unfolded again, its form begins anew
                  setExpanded(isExpanded ? null : session.id);
                }}
                onClosing={() => setForm({ kind: 'closing', sessionId: session.id })}
                onCorrecting={() => setForm({ kind: 'correction', sessionId: session.id })}
              />
              {isHere('correction') && (
                <CorrectDavivuForm
                  session={session}
                  onSubmit={(facts) => submitForm(() => correctOfficialLogSession(session.id, facts))}
                  onCancel={close}
                />
              )}
              {isHere('closing') && (
                <CloseDavivuForm
                  onSubmit={(arrivalPort, arrivalDate) =>
                    submitForm(() => updateOfficialLogSession(session.id, { arrivalPort, arrivalDate }))
                  }
                  onCancel={close}
                />
              )}
              {isExpanded && isHere('entry') && (
                <OfficialLogEntryForm
                  previousEntry={lastWritten(session)}
                  onSubmit={(entry) => submitForm(() => appendOfficialLogEntry(session.id, entry))}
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
              {isExpanded && session.entries.length > 0 && <OfficialLogEntries session={session} />}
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
    offerUndo({ text: texts.davivuDeleted, values: { port: departurePort } }, () =>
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
