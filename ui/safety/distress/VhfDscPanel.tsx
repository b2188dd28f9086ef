/*
 * Draws the form for a distress call: ship and port settings, the nature of distress, the button
 * to hold and a preview of the sentences. The chosen nature lives in the panel and goes to both
 * button and preview, so they agree. The rest is shared through `useVhfDsc`: fields write to it
 * with `updateConfig`, the port buttons call its functions, and messages and preview read what
 * came of that. Where the browser has no Web Serial, a notice replaces everything below the title.
 */
import { Button, Select, TextInput, type TextInputProps } from '@mantine/core';
import { RadioTower, Usb } from 'lucide-react';
import { useState } from 'react';
import { formatPosition } from '../../core/i18n/format';
import { type Text, useText } from '../../core/i18n/texts';
import { PanelHelp } from '../../core/kit/PanelHelp';
import { Notice, StateMark } from '../../core/kit/signals';
import { common } from '../../core/kit/texts';
import { CHOICES } from '../../core/kit/theme';
import { useNow } from '../../core/kit/useNow';
import { ageWhenOld } from '../../onboard/signalk/readingAge';
import { formatAccuracy } from '../formats';
import safetyStyles from '../safety.module.css';
import { safetyHelp } from '../safetyTexts';
import { vhfDsc } from '../texts';
import { CallOutcome, RefusedCall } from './CallOutcome';
import styles from './distress.module.css';
import { type DscNature, distressSentences, isValidMmsi } from './distressSentences';
import { distressPanel } from './distressTexts';
import { HoldBar } from './HoldBar';
import { isSerialAvailable } from './serialPorts';
import { useHoldToCall } from './useHoldToCall';
import { useNoCallReason, usePositionForCall } from './useNoCallReason';
import {
  BAUD_RATES,
  callingShip,
  chooseAnotherPort,
  closePort,
  NAME_LENGTH,
  openPort,
  testPort,
  updateConfig,
  useVhfDsc,
} from './useVhfDsc';

/**
 * The list shows the natures in the order of these keys, because `Object.entries` keeps it. The
 * `Record` type makes a nature without a label a type error.
 */
const NATURES: Record<DscNature, Text> = {
  undesignated: distressPanel.natureUndesignated,
  fire: distressPanel.natureFire,
  flooding: distressPanel.natureFlooding,
  collision: distressPanel.natureCollision,
  grounding: distressPanel.natureGrounding,
  listing: distressPanel.natureListing,
  sinking: distressPanel.natureSinking,
  disabled: distressPanel.natureDisabled,
  abandoning: distressPanel.natureAbandoning,
  piracy: distressPanel.naturePiracy,
  manOverboard: distressPanel.natureMob,
};

/**
 * A rate of `BAUD_RATES` that has no entry here is listed as its bare number.
 */
const BAUD_NAMES: Record<number, string> = { 4800: '4800 (NMEA 0183)', 9600: '9600', 38400: '38400 (HS)' };

/** The tab "Distress": settings of the ship and its radio, the nature of distress, and the button that makes the call. */
export function VhfDscPanel() {
  const t = useText();
  // True means that a port is open, which doesn't prove that a radio is listening on it.
  const connected = useVhfDsc((s) => s.connected);
  // Starts with a valid nature, so a call never has to wait for a choice. The select can pass
  // null, which is ignored to keep the last nature.
  const [nature, setNature] = useState<DscNature>('undesignated');
  return (
    <div className={safetyStyles.panel}>
      <PanelHelp text={safetyHelp.distressHelp} />
      <div className={safetyStyles.head}>
        <RadioTower size={20} aria-hidden />
        {t(distressPanel.title)}
        <StateMark condition={connected ? 'connected' : 'off'}>
          {t(connected ? distressPanel.statusOnline : distressPanel.statusOffline)}
        </StateMark>
      </div>
      {isSerialAvailable() ? (
        <>
          <ShipFields />
          <PortButtons />
          <Select
            label={t(distressPanel.nature)}
            allowDeselect={false}
            comboboxProps={{ zIndex: CHOICES }}
            data={Object.entries(NATURES).map(([value, label]) => ({ value, label: t(label) }))}
            value={nature}
            onChange={(value) => value && setNature(value as DscNature)}
          />
          <SosButton nature={nature} />
          <Preview nature={nature} />
        </>
      ) : (
        <Notice signal="warn" title={t(vhfDsc.notSupported)}>
          {t(distressPanel.notSupportedBody)} {t(vhfDsc.ownButton)}
        </Notice>
      )}
    </div>
  );
}

/** Fields for the ship's MMSI and name, and the speed of the radio's port. */
function ShipFields() {
  const t = useText();
  const config = useVhfDsc((s) => s.config);
  // The fields show what a call would contain, which may differ from what is stored in `config`:
  // with nothing typed here, the MMSI can come from the settings and the name from the log.
  const { mmsi, vesselName } = callingShip(config);
  return (
    <div className={styles.fields}>
      <ShipField
        label={distressPanel.mmsi}
        inputMode="numeric"
        placeholder="123456789"
        error={mmsi !== '' && !isValidMmsi(mmsi) && t(vhfDsc.invalidMmsi)}
        text={mmsi}
        onType={(typed) => {
          // Drops everything but digits before cutting to nine, so that a pasted "227 123 450"
          // becomes 227123450 and its spaces don't use up the length.
          const digits = typed.replace(/\D/g, '').slice(0, 9);
          // Incomplete numbers are saved too. Until there are nine digits the field shows an
          // error, and `PortButtons` keeps the connect button disabled.
          updateConfig({ mmsi: digits });
          return digits;
        }}
      />
      <ShipField
        label={distressPanel.vesselName}
        placeholder="GREY LEDGE"
        maxLength={NAME_LENGTH}
        text={vesselName}
        onType={(typed) => {
          // Saved as typed, accents included. The spelling for radios is made only when
          // `distressSentences` builds the sentences.
          updateConfig({ vesselName: typed });
          return typed;
        }}
      />
      <Select
        label={t(distressPanel.baudRate)}
        allowDeselect={false}
        comboboxProps={{ zIndex: CHOICES }}
        data={BAUD_RATES.map((rate) => ({ value: String(rate), label: BAUD_NAMES[rate] ?? String(rate) }))}
        value={String(config.baudRate)}
        onChange={(value) => updateConfig({ baudRate: Number(value) })}
      />
    </div>
  );
}

/**
 * Only properties that go unchanged to `TextInput` are picked. `ShipField` sets `value`,
 * `onChange` and `onBlur` itself, after spreading these.
 */
interface ShipFieldProps extends Pick<TextInputProps, 'inputMode' | 'placeholder' | 'error' | 'maxLength'> {
  label: Text;
  /** What a call contains. */
  text: string;
  /** Saves what was typed, and returns what the field shows of it. */
  onType(typed: string): string;
}

/** A field that stays empty while the sailor has emptied it. Afterwards it shows what a call takes from elsewhere. */
function ShipField({ label, text, onType, ...input }: ShipFieldProps) {
  const t = useText();
  // Null when nobody is typing, and then `text` is shown. An emptied field holds '' instead, which
  // `??` keeps; with `||` the value from elsewhere would reappear while the sailor is still
  // deleting.
  const [typed, setTyped] = useState<string | null>(null);
  return (
    <TextInput
      {...input}
      label={t(label)}
      value={typed ?? text}
      onChange={({ currentTarget }) => setTyped(onType(currentTarget.value))}
      onBlur={() => setTyped(null)}
    />
  );
}

/** Buttons that connect, test, disconnect or change the radio's port. */
function PortButtons() {
  const t = useText();
  const { connected, status, config } = useVhfDsc();
  if (connected)
    return (
      <div className={styles.actions}>
        <Button onClick={testPort}>{t(distressPanel.test)}</Button>
        <Button onClick={closePort}>{t(distressPanel.disconnect)}</Button>
      </div>
    );
  const isConnecting = status === 'connecting';
  // Connecting requires a valid MMSI, whether typed here or taken from elsewhere. Another port can
  // be chosen only once `config` has one. The functions are passed directly as handlers, so they
  // receive the click event as their first argument: keep that in mind before giving them a
  // parameter.
  return (
    <div className={styles.actions}>
      <Button
        leftSection={<Usb size={16} aria-hidden />}
        loading={isConnecting}
        disabled={!isValidMmsi(callingShip(config).mmsi)}
        onClick={openPort}
      >
        {t(isConnecting ? distressPanel.connecting : distressPanel.connect)}
      </Button>
      {config.port && <Button onClick={chooseAnotherPort}>{t(distressPanel.choosePort)}</Button>}
    </div>
  );
}

/**
 * In a status that isn't listed, the button shows its normal label or the progress of the hold.
 */
const BUSY: Partial<Record<string, Text>> = {
  connecting: distressPanel.connecting,
  sending: distressPanel.sending,
};

/** The button to hold for a distress call. Messages appear below it, so that it doesn't move under the finger. */
function SosButton({ nature }: { nature: DscNature }) {
  const t = useText();
  const { status, hold, isReleasedEarly, isRefused } = useVhfDsc();
  const holdHandlers = useHoldToCall(nature);
  // A reason sets `aria-disabled`, not `disabled`: a disabled button would get no presses, and
  // `isRefused` could not answer an attempt with `RefusedCall`.
  const noCallReason = useNoCallReason();
  const busy = BUSY[status];
  // `hold` is a fraction, or null when nothing is held: 0.42 shows as 42. Comparing with null
  // matters, since 0 is the start of a hold.
  const progress =
    hold === null ? t(vhfDsc.sosButton) : t(distressPanel.holdProgress, { pct: Math.round(100 * hold) });
  // `data-off` becomes undefined instead of false, because React would write false as the text
  // "false", and a selector for the attribute would still match.
  return (
    <>
      <button
        type="button"
        className={`${styles.sos} ${styles.inPanel}`}
        aria-disabled={noCallReason !== null}
        data-off={noCallReason !== null || undefined}
        data-status={status}
        {...holdHandlers}
      >
        <HoldBar />
        <span>{busy ? t(busy) : progress}</span>
      </button>
      {isReleasedEarly ? (
        <Notice signal="warn" title={t(distressPanel.brokenOff)} />
      ) : (
        <p className={safetyStyles.soft}>{t(distressPanel.holdHint)}</p>
      )}
      <Message />
      {noCallReason &&
        (isRefused ? (
          <RefusedCall reason={noCallReason} />
        ) : (
          <Notice signal="warn" title={t(noCallReason)}>
            {t(vhfDsc.ownButton)}
          </Notice>
        ))}
      <ReportedPosition />
    </>
  );
}

/** What became of the last call, or of the port that was opened or tested in harbour. */
function Message() {
  const t = useText();
  const { status, message, isCall } = useVhfDsc();
  // Comes first, so that the outcome of a call is left to `CallOutcome` even when `message` is
  // null.
  if (isCall) return <CallOutcome />;
  if (!message) return null;
  const text = t(message.text, message.values);
  return status === 'error' ? (
    <Notice signal="danger">
      {text} {t(vhfDsc.ownButton)}
    </Notice>
  ) : (
    <Notice signal="info">{text}</Notice>
  );
}

/** The position that a call would report, and its age if it is old. */
function ReportedPosition() {
  const t = useText();
  const now = useNow(5000);
  // The same hook supplies `Preview`, so the position shown here is the one in the previewed
  // sentences.
  const position = usePositionForCall();
  if (!position) return null;
  const { lat, lng, accuracyM, at } = position;
  // Counts from when the position was measured, which is also the time that the call reports.
  // Without an age there is no warning.
  const age = ageWhenOld(at, now);
  return (
    <>
      <div>
        {t(distressPanel.position)}
        {t(common.colon)} {formatPosition(lat, lng)}
        {formatAccuracy(accuracyM)}
      </div>
      {age && <Notice signal="warn">{t(distressPanel.oldPosition, { age })}</Notice>}
    </>
  );
}

/** The NMEA sentences that the last call sent to the radio; before a call, those that it would send. */
function Preview({ nature }: { nature: DscNature }) {
  const t = useText();
  const { config, written } = useVhfDsc();
  const position = usePositionForCall();
  const ship = callingShip(config);
  // Sentences already written can be shown without a position, but not without a valid MMSI.
  if (!isValidMmsi(ship.mmsi) || (written.length === 0 && !position)) return null;
  // Stays empty without a position, which is harmless as `written` then has entries. Those take
  // precedence even if another nature is chosen later, and include repeats: a call broken off
  // after four sentences shows four. Each sentence ends with its own line break, hence `join('')`.
  const preview = position ? distressSentences(ship, nature, position) : [];
  return (
    <details>
      <summary>{t(distressPanel.previewNmea)}</summary>
      <pre className={styles.preview}>{(written.length > 0 ? written : preview).join('')}</pre>
    </details>
  );
}
