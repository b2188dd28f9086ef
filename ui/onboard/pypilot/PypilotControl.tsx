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
  /** The heading that "+10" adds to: the last command, even before the autopilot has reported it. */
  stepsFrom: number | null;
  commands: PypilotCommands;
  onAsk: (question: Question) => void;
}

/**
 * The first tab of the card for pypilot, an open-source autopilot: the buttons that steer, the mode, and what the autopilot
 * reports.
 */
export function PypilotControl({ data, stepsFrom, commands, onAsk }: PypilotControlProps) {
  const { enabled, mode, heading, tackAngle } = data;
  return (
    <div className={own.control}>
      <SteeringButtons enabled={enabled} stepsFrom={stepsFrom} commands={commands} onAsk={onAsk} />
      <div className={own.settings}>
        <ModeButtons enabled={enabled} mode={mode} onChoose={commands.setMode} />
        <TargetFields enabled={enabled} heading={heading} tackAngle={tackAngle} commands={commands} />
      </div>
      <ReportedState data={data} />
    </div>
  );
}

const degreesText = (degrees: number | null) => (degrees === null ? '---' : `${Math.round(degrees)}°`);

/** Buttons that change the heading in steps, or tack after a confirmation. */
function SteeringButtons({
  enabled,
  stepsFrom,
  commands,
  onAsk,
}: Omit<PypilotControlProps, 'data'> & { enabled: boolean }) {
  const t = useText();
  const askTack = (direction: 'port' | 'starboard') =>
    onAsk({
      text: t(pypilot.confirmTack, { direction: t(pypilot[direction]) }),
      confirmed: () => commands.tack(direction),
    });
  const stepButton = (step: number) => (
    <Button
      h={44}
      px={0}
      disabled={!enabled || stepsFrom === null}
      onClick={() => stepsFrom !== null && commands.setHeading(steppedHeading(stepsFrom, step))}
    >
      {step > 0 ? `+${step}` : `−${-step}`}
    </Button>
  );
  return (
    <div className={`${own.helm} ${own.stays}`}>
      {stepButton(-10)}
      {stepButton(-1)}
      {stepButton(1)}
      {stepButton(10)}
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
  );
}

interface ModeButtonsProps {
  enabled: boolean;
  mode: string;
  onChoose: (mode: string) => void;
}

function ModeButtons({ enabled, mode, onChoose }: ModeButtonsProps) {
  const t = useText();
  return (
    <div className={styles.buttons}>
      {PYPILOT_MODES.map(([id, label]) => (
        <Button
          key={id}
          h={44}
          px={10}
          className={styles.choice}
          aria-pressed={id === mode}
          disabled={!enabled}
          onClick={() => onChoose(id)}
        >
          {t(label)}
        </Button>
      ))}
    </div>
  );
}

type TargetFieldsProps = Pick<PypilotState, 'enabled' | 'heading' | 'tackAngle'> & {
  commands: PypilotCommands;
};

/** Fields for the heading to steer and the angle to tack through. */
function TargetFields({ enabled, heading, tackAngle, commands }: TargetFieldsProps) {
  const t = useText();
  return (
    <div className={styles.buttons}>
      <SentNumber
        label={t(pypilot.headingCommand)}
        placeholder={degreesText(heading)}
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
        sendsOnBlur
        onSend={commands.setTackAngle}
      />
    </div>
  );
}

function ReportedState({ data }: { data: PypilotState }) {
  const t = useText();
  const { mode, heading, headingCommand, gpsSpeed, tackState } = data;
  return (
    <div className={own.reported}>
      <div>
        {t(pypilot.currentMode)}
        {t(common.colon)} <strong>{mode.toUpperCase()}</strong>
      </div>
      <div>
        HDG <strong>{degreesText(heading)}</strong>
        {headingCommand !== null && (
          <>
            {' '}
            CMD <strong>{degreesText(headingCommand)}</strong>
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
  );
}

interface SentNumberProps {
  label: string;
  placeholder: string;
  min: number;
  max: number;
  disabled?: boolean;
  /** Sends the number also when the field loses the focus, not only at Enter. */
  sendsOnBlur?: boolean;
  onSend: (value: number) => void;
}

/** A field that sends its number and is then cleared. An invalid text stays, so that it can be corrected. */
function SentNumber({ label, placeholder, min, max, disabled, sendsOnBlur, onSend }: SentNumberProps) {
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
      onBlur={sendsOnBlur ? send : undefined}
    />
  );
}
