/*
 * Shows the servo's readings with a short history of its current, and lists its active faults. The
 * fault list is a component of its own, so that it can also be shown outside this tab. The
 * readings come in as props, and the history is collected here while the panel is mounted, so it
 * starts empty each time.
 */
import { TriangleAlert } from 'lucide-react';
import { useState } from 'react';
import { formatRuntime } from '../../core/i18n/durations';
import { formatWithUnit } from '../../core/i18n/format';
import { type Text, useText } from '../../core/i18n/texts';
import { Sparkline } from '../../core/kit/chart/Sparkline';
import { Chip } from '../../core/kit/signals';
import { common } from '../../core/kit/texts';
import styles from '../instruments/instruments.module.css';
import own from './pypilot.module.css';
import type { PypilotServoFlags } from './pypilotState';
import { pypilot } from './pypilotTexts';

interface PypilotServoPanelProps {
  servoCurrent: number | null;
  servoVoltage: number | null;
  controllerTemp: number | null;
  motorTemp: number | null;
  flags: PypilotServoFlags;
  engaged: boolean | null;
  watts: number | null;
  runtime: number | null;
}

/**
 * Pairs each flag with its message. The order here is the order in which simultaneous faults are
 * listed.
 */
const ALARMS: readonly (readonly [flag: keyof PypilotServoFlags, text: Text])[] = [
  ['overCurrent', pypilot.alarmOverCurrent],
  ['overTemperature', pypilot.alarmOverTemp],
  ['noMotor', pypilot.alarmNoMotor],
  ['faultPin', pypilot.alarmFault],
];

/** Faults of the servo, because of which the autopilot may not be able to move the rudder. */
export function ServoAlarms({ flags }: { flags: PypilotServoFlags }) {
  const t = useText();
  const alarms = ALARMS.filter(([flag]) => flags[flag]);
  // Without an active fault nothing is rendered, not even the empty alert region.
  if (alarms.length === 0) return null;
  return (
    <div className={own.servoAlarms} role="alert">
      {alarms.map(([flag, text]) => (
        <div key={flag}>
          <TriangleAlert size={14} aria-hidden /> {t(text)}
        </div>
      ))}
    </div>
  );
}

const MAX_SAMPLES = 60;

/** The tab with the state of the servo: current, voltage, temperatures and faults. */
export function PypilotServoPanel(props: PypilotServoPanelProps) {
  const { servoCurrent, servoVoltage, controllerTemp, motorTemp, flags, engaged, watts, runtime } = props;
  const t = useText();
  const [samples, setSamples] = useState<readonly number[]>([]);
  // Sets state during rendering, which React allows for a component's own state if a condition
  // ends it: after the repeated render the last sample equals the current. Equal readings in a row
  // are stored once, so 1.2, 1.2, 1.4 leaves 1.2 and 1.4, and the curve shows changes and not even
  // steps of time. Beyond 60 samples the oldest is dropped.
  if (servoCurrent !== null && servoCurrent !== samples.at(-1)) {
    setSamples([...samples, servoCurrent].slice(-MAX_SAMPLES));
  }
  // Null gives dashes, whereas 0 is shown as a real reading. The alarm flag changes nothing but
  // the style.
  const figure = (label: Text, value: number | null, decimals: number, unit: string, isAlarming = false) => (
    <div>
      <div className={styles.soft}>{t(label)}</div>
      <strong className={isAlarming ? styles.failure : undefined}>
        {value === null ? '---' : formatWithUnit(value, unit, decimals)}
      </strong>
    </div>
  );
  // The limits are strict: 11 V, 70 °C at the controller and 60 °C at the motor are not yet
  // marked. An unknown voltage needs its own null test, because counting it as 0 would mark it as
  // too low. For the temperatures 0 is harmless, as they are marked when too high.
  return (
    <div className={styles.side}>
      <div>
        <strong>{t(pypilot.servo)}</strong>
        <div>
          {engaged === null ? (
            '---'
          ) : (
            <Chip signal={engaged ? 'good' : undefined}>
              {t(engaged ? pypilot.servoEngaged : pypilot.servoDisengaged)}
            </Chip>
          )}
        </div>
        {runtime !== null && (
          <span className={styles.soft}>
            {t(pypilot.runtime)}
            {t(common.colon)} {formatRuntime(runtime)}
          </span>
        )}
      </div>
      <ServoAlarms flags={flags} />
      <div className={own.current}>
        {figure(pypilot.motorCurrent, servoCurrent, 1, ' A')}
        <Sparkline values={samples} domain={[0, 5]} height={24} colour="var(--accent)" />
      </div>
      {figure(pypilot.voltage, servoVoltage, 1, ' V', servoVoltage !== null && servoVoltage < 11)}
      {figure(pypilot.power, watts, 1, ' W')}
      {figure(pypilot.ctrlTemp, controllerTemp, 0, '°C', (controllerTemp ?? 0) > 70)}
      {figure(pypilot.motorTemp, motorTemp, 0, '°C', (motorTemp ?? 0) > 60)}
    </div>
  );
}
