import { Button, TextInput } from '@mantine/core';
import dayjs from 'dayjs';
import type { FormEvent, ReactNode } from 'react';
import { type Text, useText } from '../../core/i18n/texts';
import { DateField } from '../../core/kit/DateField';
import styles from './officialLog.module.css';
import { officialLog as texts } from './texts';
import { useDraft } from './useDraft';

interface DavivuFormProps {
  onSubmit: (port: string, date: string) => void;
  onCancel: () => void;
}

/** Begins a voyage of the official logbook, which the code calls a "davivu": departure port and date. */
export const NewDavivuForm = (props: DavivuFormProps) => (
  <PortAndDate
    {...props}
    title={texts.newDavivu}
    port={texts.departurePort}
    example="La Rochelle"
    date={texts.departureDate}
    action={texts.create}
  />
);

/** Ends a voyage: arrival port and date. */
export const CloseDavivuForm = (props: DavivuFormProps) => (
  <PortAndDate
    {...props}
    title={texts.closeDavivu}
    port={texts.arrivalPort}
    date={texts.arrivalDate}
    action={texts.closeDavivu}
  />
);

interface PortAndDateProps extends DavivuFormProps {
  title: Text;
  port: Text;
  example?: string;
  date: Text;
  action: Text;
}

function PortAndDate({
  title,
  port: portLabel,
  example,
  date: dateLabel,
  action,
  onSubmit,
  onCancel,
}: PortAndDateProps) {
  const t = useText();
  const [port, setPort] = useDraft('port', () => '');
  const [date, setDate] = useDraft('date', () => dayjs().format('YYYY-MM-DD')); // today in local time
  return (
    <Form title={t(title)} onSubmit={() => port.trim() && onSubmit(port.trim(), date)}>
      <div className={styles.fields}>
        <TextInput
          data-autofocus
          label={t(portLabel)}
          placeholder={example}
          value={port}
          onChange={(event) => setPort(event.currentTarget.value)}
        />
        <DateField label={t(dateLabel)} value={date} onChange={setDate} />
      </div>
      <Actions action={t(action)} disabled={!port.trim()} onCancel={onCancel} />
    </Form>
  );
}

/** The frame of all forms in the official logbook. */
export function Form({
  title,
  onSubmit,
  children,
}: {
  title: string;
  onSubmit: () => void;
  children: ReactNode;
}) {
  const submit = (event: FormEvent<HTMLFormElement>) => {
    event.preventDefault();
    // Scrolls to the first invalid field, which may be out of view.
    event.currentTarget.querySelector<HTMLElement>('[aria-invalid="true"]')?.focus();
    onSubmit();
  };
  return (
    <form className={styles.form} aria-label={title} noValidate onSubmit={submit}>
      <h3>{title}</h3>
      {children}
    </form>
  );
}

/** The buttons below a form: cancel, and the one that submits. */
export function Actions({
  action,
  disabled,
  onCancel,
}: {
  action: string;
  disabled?: boolean;
  onCancel: () => void;
}) {
  const t = useText();
  return (
    <div className={styles.actions}>
      <Button onClick={onCancel}>{t(texts.cancel)}</Button>
      <Button type="submit" variant="filled" disabled={disabled}>
        {action}
      </Button>
    </div>
  );
}
