/*
 * Edits a draft copy of a voyage's ports, dates and boat and passes the result to `onSubmit`; the
 * session itself is not changed. The inputs write into the draft through one `change` helper, and
 * the trimmed ports decide what is sent. Storing the facts and closing the form are left to the
 * caller.
 */
import { TextInput } from '@mantine/core';
import { useText } from '../../core/i18n/texts';
import { DateField } from '../../core/kit/DateField';
import kit from '../../core/kit/kit.module.css';
import { vesselOf } from '../../onboard/ship/vesselInfo';
import { Actions, Form } from './DavivuForms';
import type { DavivuFacts, OfficialLogSession } from './officialLog';
import styles from './officialLog.module.css';
import { officialLog as texts } from './texts';
import { useDraft } from './useDraft';
import { VesselFields } from './VesselInfoForm';

interface CorrectDavivuFormProps {
  session: OfficialLogSession;
  onSubmit: (facts: DavivuFacts) => void;
  onCancel: () => void;
}

/**
 * The form that corrects the ports, dates and boat of a voyage in the official logbook. Clearing the arrival port opens
 * the voyage again. The code calls a voyage a "davivu".
 */
export function CorrectDavivuForm({ session, onSubmit, onCancel }: CorrectDavivuFormProps) {
  const t = useText();
  const { departurePort, departureDate, arrivalPort, arrivalDate } = session;
  const [facts, setFacts] = useDraft<DavivuFacts>('davivu', () => ({
    vesselInfo: vesselOf(session),
    departurePort,
    departureDate,
    arrivalPort,
    arrivalDate,
  }));
  // `setFacts` replaces the whole draft, so the values that a field doesn't name have to be spread
  // in from `facts`, or they would be lost.
  const change = (changes: Partial<DavivuFacts>) => setFacts({ ...facts, ...changes });
  const portField = (key: 'departurePort' | 'arrivalPort') => (
    <TextInput
      label={t(texts[key])}
      value={facts[key]}
      onChange={(event) => change({ [key]: event.currentTarget.value })}
    />
  );
  const dateField = (key: 'departureDate' | 'arrivalDate') => (
    <DateField label={t(texts[key])} value={facts[key]} onChange={(day) => change({ [key]: day })} />
  );
  const departure = facts.departurePort.trim();
  const arrival = facts.arrivalPort.trim();
  // A departure port of blanks only counts as empty and nothing is sent. An empty arrival port
  // takes its date with it: if "Brest" is cleared beside "2026-06-12", both go out as empty
  // strings.
  const submit = () =>
    departure &&
    onSubmit({
      ...facts,
      departurePort: departure,
      arrivalPort: arrival,
      arrivalDate: arrival && facts.arrivalDate,
    });
  // The arrival fields depend on the port in the session, not on the one in the draft. Otherwise
  // they would vanish as soon as the user cleared the port.
  return (
    <Form title={t(texts.correctDavivu)} onSubmit={submit}>
      <div className={kit.note}>{t(texts.correctionStays)}</div>
      <div className={styles.fields}>
        {portField('departurePort')}
        {dateField('departureDate')}
        {arrivalPort && portField('arrivalPort')}
        {arrivalPort && dateField('arrivalDate')}
      </div>
      <VesselFields vessel={facts.vesselInfo} onChange={(vessel) => change({ vesselInfo: vessel })} />
      <Actions action={t(texts.correct)} disabled={!departure} onCancel={onCancel} />
    </Form>
  );
}
