import { TextInput } from '@mantine/core';
import { useText } from '../../core/i18n/texts';
import { DateField } from '../../core/kit/DateField';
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

/** Ports, dates, and the boat as this davivu knows it. Without its arrival port it is open again. */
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
  const change = (changes: Partial<DavivuFacts>) => setFacts({ ...facts, ...changes });
  const port = (key: 'departurePort' | 'arrivalPort') => (
    <TextInput
      label={t(texts[key])}
      value={facts[key]}
      onChange={(event) => change({ [key]: event.currentTarget.value })}
    />
  );
  const date = (key: 'departureDate' | 'arrivalDate') => (
    <DateField label={t(texts[key])} value={facts[key]} onChange={(day) => change({ [key]: day })} />
  );
  const from = facts.departurePort.trim();
  const to = facts.arrivalPort.trim();
  const submit = () =>
    from &&
    onSubmit({ ...facts, departurePort: from, arrivalPort: to, arrivalDate: to && facts.arrivalDate });
  return (
    <Form title={t(texts.correctDavivu)} onSubmit={submit}>
      <p className={styles.soft}>{t(texts.correctionStays)}</p>
      <div className={styles.fields}>
        {port('departurePort')}
        {date('departureDate')}
        {arrivalPort && port('arrivalPort')}
        {arrivalPort && date('arrivalDate')}
      </div>
      <VesselFields vessel={facts.vesselInfo} onChange={(vessel) => change({ vesselInfo: vessel })} />
      <Actions action={t(texts.correct)} disabled={!from} onCancel={onCancel} />
    </Form>
  );
}
