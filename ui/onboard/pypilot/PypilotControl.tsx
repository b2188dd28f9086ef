import { Button, TextInput } from '@mantine/core';
import { ChevronLeft, ChevronRight } from 'lucide-react';
import { useState } from 'react';
import { formatNumber } from '../../core/i18n/format';
import { type Text, useText } from '../../core/i18n/texts';
import { common } from '../../core/kit/texts';
import type { Question } from '../autopilot/Confirmation';
import styles from '../instruments/instruments.module.css';
import { steppedHeading } from './format';
import own from './pypilot.module.css';
import type { PypilotCommands, PypilotState } from './pypilotState';
import { pypilot } from './pypilotTexts';

const PYPILOT_MODES: readonly (readonly [id: string, label: Text])[] = [
  ['compass', pypilot.modeCompass],
  ['gps', pypilot.modeGps],
  ['wind', pypilot.modeWind],
  ['true wind', pypilot.modeTrueWind],
];

interface PypilotControlProps {
  data: PypilotState;
  /** What "+10" adds to: the last commanded course, even before the autopilot has reported it. */
  stepsFrom: number | null;
  commands: PypilotCommands;
  onAsk: (question: Question) => void;
}

export function PypilotControl({ data, stepsFrom, commands, onAsk }: PypilotControlProps) {
  const t = useText();
  const { enabled, mode, heading, headingCommand, tackState, tackAngle, gpsSpeed } = data;
  const askTack = (direction: 'port' | 'starboard') =>
    onAsk({
      text: t(pypilot.confirmTack, { direction: t(pypilot[direction]) }),
      confirmed: () => commands.tack(direction),
    });
  const step = (by: number) => (
    <Button
      h={44}
      px={0}
      disabled={!enabled || stepsFrom === null}
      onClick={() => stepsFrom !== null && commands.setHeading(steppedHeading(stepsFrom, by))}
    >
      {by > 0 ? `+${by}` : `−${-by}`}
    </Button>
  );
  const degrees = (value: number | null) => (value === null ? '---' : `${Math.round(value)}°`);
  return (
    <div className={own.control}>
      <div className={`${own.helm} ${own.stays}`}>
        {step(-10)}
        {step(-1)}
        {step(1)}
        {step(10)}
        <fieldset aria-label={t(pypilot.tacking)}>
          <Button h={44} px={0} disabled={!enabled} onClick={() => askTack('port')}>
            <ChevronLeft size={16} aria-hidden />
            {t(pypilot.port)}
          </Button>
          <Button h={44} px={0} disabled={!enabled} onClick={() => askTack('starboard')}>
            {t(pypilot.starboard)}
            <ChevronRight size={16} aria-hidden />
          </Button>
        </fieldset>
      </div>
      <div className={own.settings}>
        <div className={styles.buttons}>
          {PYPILOT_MODES.map(([id, label]) => (
            <Button
              key={id}
              h={44}
              px={10}
              className={styles.choice}
              aria-pressed={id === mode}
              disabled={!enabled}
              onClick={() => commands.setMode(id)}
            >
              {t(label)}
            </Button>
          ))}
        </div>
        <div className={styles.buttons}>
          <SentNumber
            label={t(pypilot.headingCommand)}
            placeholder={degrees(heading)}
            min={0}
            max={360}
            disabled={!enabled}
            onSend={commands.setHeading}
          />
          <span className={styles.soft}>
            {t(pypilot.tackAngle)}
            {t(common.colon)}
          </span>
          <SentNumber
            label={t(pypilot.tackAngle)}
            placeholder={`${tackAngle}°`}
            min={50}
            max={180}
            sendsWhenLeft
            onSend={commands.setTackAngle}
          />
        </div>
      </div>
      <div className={own.reported}>
        <div>
          {t(pypilot.currentMode)}
          {t(common.colon)} <strong>{mode.toUpperCase()}</strong>
        </div>
        <div>
          HDG <strong>{degrees(heading)}</strong>
          {headingCommand !== null && (
            <>
              {' '}
              CMD <strong>{degrees(headingCommand)}</strong>
            </>
          )}
        </div>
        {gpsSpeed !== null && <div>SOG: {formatNumber(gpsSpeed, 1)} kts</div>}
        {tackState !== 'none' && (
          <strong className={styles.chosen}>
            {t(pypilot.tackInProgress)}
            {t(common.colon)} {tackState}
          </strong>
        )}
      </div>
    </div>
  );
}

interface SentNumberProps {
  label: string;
  placeholder: string;
  min: number;
  max: number;
  disabled?: boolean;
  /** Leaving the field sends it, as Enter does. */
  sendsWhenLeft?: boolean;
  onSend: (value: number) => void;
}

/** Sends a valid number and empties the field; an invalid text stays, so that it can be corrected. */
function SentNumber({ label, placeholder, min, max, disabled, sendsWhenLeft, onSend }: SentNumberProps) {
  const [text, setText] = useState('');
  const value = Number(text.replace(',', '.'));
  const isValid = text.trim() !== '' && value >= min && value <= max;
  const send = () => {
    if (!isValid) return;
    onSend(value);
    setText('');
  };
  return (
    <TextInput
      w={64}
      styles={{ input: { height: 44 } }}
      aria-label={label}
      inputMode="decimal"
      placeholder={placeholder}
      disabled={disabled}
      error={text.trim() !== '' && !isValid}
      value={text}
      onChange={(event) => setText(event.currentTarget.value)}
      onKeyDown={({ key }) => key === 'Enter' && send()}
      onBlur={sendsWhenLeft ? send : undefined}
    />
  );
}
