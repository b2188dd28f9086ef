/*
 * Shows one voyage and links its buttons to the logbook's store. Most buttons that change the
 * voyage just record which form is open; the section reads that back, shows the matching form and
 * sends its result through `submitForm` to a store function. Deletion needs no form: it asks,
 * deletes, reloads and then offers undo. Whether the voyage is expanded is decided by the parent.
 */
import { Button } from '@mantine/core';
import { ChevronDown, ChevronRight, Flag, Pencil, Plus, Printer, Trash2 } from 'lucide-react';
import { useContentLanguage } from '../../core/i18n/language';
import { useText } from '../../core/i18n/texts';
import { IconButton } from '../../core/kit/IconButton';
import kit from '../../core/kit/kit.module.css';
import { RowButton } from '../../core/kit/lists';
import { confirmed } from '../../core/kit/questions';
import { offerUndo } from '../../core/kit/undo';
import { CorrectDavivuForm } from './CorrectDavivuForm';
import { davivuCorrections } from './corrections';
import { CloseDavivuForm } from './DavivuForms';
import { OfficialLogEntries } from './OfficialLogEntries';
import { OfficialLogEntryForm } from './OfficialLogEntryForm';
import { lastWritten, type OfficialLogSession } from './officialLog';
import styles from './officialLog.module.css';
import {
  appendOfficialLogEntry,
  correctOfficialLogSession,
  deleteOfficialLogSession,
  restoreOfficialLogSession,
  updateOfficialLogSession,
} from './officialLogStore';
import { officialLog as texts } from './texts';
import { useOfficialLog } from './useOfficialLog';
import { closeForm, openForm, submitForm, useOpenForm } from './useOpenForm';
import { printOfficialLog } from './usePrintedLog';

/**
 * An empty arrival port means that the voyage is still open. It is then called "La Rochelle", and
 * after its end "La Rochelle → Brest".
 */
const nameOf = ({ departurePort, arrivalPort }: OfficialLogSession) =>
  arrivalPort ? `${departurePort} → ${arrivalPort}` : departurePort;

/**
 * The section hands these on unchanged to its head, so both share one set of props.
 */
interface DavivuSectionProps {
  session: OfficialLogSession;
  isExpanded: boolean;
  onToggle: () => void;
}

/**
 * A voyage in the official logbook (which the code calls a "davivu"): its head and, if expanded, its entries. Its forms open
 * here too.
 */
export function DavivuSection({ session, isExpanded, onToggle }: DavivuSectionProps) {
  const t = useText();
  const { id } = session;
  // Reduces the open form to its kind if it belongs to this voyage, otherwise to null. The `in`
  // check comes first because not every form has a `sessionId`.
  const formKind = useOpenForm(({ form }) =>
    form && 'sessionId' in form && form.sessionId === id ? form.kind : null,
  );
  // Correction and closing forms show even while the voyage is collapsed; the form for a new entry
  // needs it expanded and takes the place of the button that opens it. The kind 'entryCorrection'
  // also carries a `sessionId` and so reaches `formKind`, but matches no form here: the row of
  // that entry shows it.
  return (
    <section className={styles.voyage} aria-label={nameOf(session)}>
      <DavivuHead session={session} isExpanded={isExpanded} onToggle={onToggle} />
      {formKind === 'correction' && (
        <CorrectDavivuForm
          session={session}
          onSubmit={(facts) => submitForm(() => correctOfficialLogSession(id, facts))}
          onCancel={closeForm}
        />
      )}
      {formKind === 'closing' && (
        <CloseDavivuForm
          onSubmit={(arrivalPort, arrivalDate) =>
            submitForm(() => updateOfficialLogSession(id, { arrivalPort, arrivalDate }))
          }
          onCancel={closeForm}
        />
      )}
      {isExpanded && formKind === 'entry' && (
        <OfficialLogEntryForm
          previousEntry={lastWritten(session)}
          onSubmit={(entry) => submitForm(() => appendOfficialLogEntry(id, entry))}
          onCancel={closeForm}
        />
      )}
      {isExpanded && formKind !== 'entry' && (
        <Button
          leftSection={<Plus size={16} aria-hidden />}
          onClick={() => openForm({ kind: 'entry', sessionId: id })}
        >
          {t(texts.addEntry)}
        </Button>
      )}
      {isExpanded && session.entries.length > 0 && <OfficialLogEntries session={session} />}
    </section>
  );
}

/** Ports, dates and corrections of a voyage, with buttons to print, close, correct and delete it. */
function DavivuHead({ session, isExpanded, onToggle }: DavivuSectionProps) {
  const t = useText();
  const language = useContentLanguage();
  // `getState` fetches the function without subscribing the head to the store. The data to show
  // comes from `session`.
  const { load } = useOfficialLog.getState();
  const { id, departureDate, departurePort, arrivalDate, arrivalPort, entries } = session;
  // The order matters: nothing is deleted before the answer, and undo is offered only once the
  // list has been loaded without the voyage. The callback for undo keeps this `session` object,
  // entries included, so it can restore the voyage after it has left the store.
  async function remove() {
    const isConfirmed = await confirmed({
      title: t(texts.deleteDavivu),
      body: t(texts.deleteQuestion, { port: departurePort }),
      action: t(texts.deleteDavivu),
      refusal: t(texts.keep),
      destroys: true,
    });
    // A refusal ends here without calling the store. If the store reports no deletion, there is no
    // reload and no offer to undo.
    if (!isConfirmed || !(await deleteOfficialLogSession(session))) return;
    await load();
    offerUndo({ text: texts.davivuDeleted, values: { port: departurePort } }, () =>
      restoreOfficialLogSession(session).then(load),
    );
  }
  const Chevron = isExpanded ? ChevronDown : ChevronRight;
  // An open voyage has an empty arrival date, which the filter drops, so that no dash trails
  // behind the departure date.
  const dates = [departureDate, arrivalDate].filter(Boolean).join(' — ');
  // The flag that ends a voyage is there only while the arrival port is empty. Once it is set,
  // ports and dates are changed through the correction form.
  return (
    <div className={styles.voyageHead}>
      <RowButton aria-expanded={isExpanded} onClick={onToggle}>
        <Chevron size={16} aria-hidden />
        <span>
          <b>{nameOf(session)}</b>
          <span className={kit.note}>
            {dates} · {t(texts.entriesCount, { count: entries.length })}
          </span>
          {davivuCorrections(session, language).map((correction) => (
            <span key={correction} className={kit.note}>
              {correction}
            </span>
          ))}
        </span>
      </RowButton>
      <IconButton icon={Printer} label={t(texts.printPdf)} onClick={() => printOfficialLog(session)} />
      {!arrivalPort && (
        <IconButton
          icon={Flag}
          label={t(texts.closeDavivu)}
          onClick={() => openForm({ kind: 'closing', sessionId: id })}
        />
      )}
      <IconButton
        icon={Pencil}
        label={t(texts.correctDavivu)}
        onClick={() => openForm({ kind: 'correction', sessionId: id })}
      />
      <IconButton icon={Trash2} label={t(texts.deleteDavivu)} onClick={remove} />
    </div>
  );
}
