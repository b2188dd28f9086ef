/*
 * Lets the user steer by steps, tacks, modes and typed numbers, and shows beneath that what the
 * autopilot reports. Steps and typed headings are worked out from the last commanded heading and
 * the mode, then go straight to the command object. Tacks are first handed to the owner as a
 * question, which carries the command to run once it is confirmed. The mode decides the labels,
 * the ranges and whether angles are read as a side of the wind, so the parts take it from the same
 * reported state.
 */
import { Button, TextInput } from '@mantine/core';
import { ChevronLeft, ChevronRight } from 'lucide-react';
import { useState } from 'react';
import { formatNumber } from '../../core/i18n/format';
import { type Text, useText } from '../../core/i18n/texts';
import { Tooltip } from '../../core/kit/Tooltip';
import { common } from '../../core/kit/texts';
import type { Question } from '../autopilot/Confirmation';
import styles from '../instruments/instruments.module.css';
import own from './pypilot.module.css';
import { steersByWind, turnedCommand, typedCommand } from './pypilotModes';
import type { PypilotCommands, PypilotState } from './pypilotState';
import { pypilot } from './pypilotTexts';

interface PypilotMode {
  label: Text;
  /** What the autopilot steers by in this mode, and gives as its heading. */
  steersBy: string;
  /** Label of the field for it. */
  target: string;
  targetTooltip: Text;
}

/**
 * The keys are the mode names the autopilot reports and the ones sent back to choose a mode, so
 * they must match exactly, including the space in "true wind". Their order here is the order of
 * the buttons. A reported mode may be absent, so lookups need the fallback below.
 */
const PYPILOT_MODES: Readonly<Record<string, PypilotMode>> = {
  compass: {
    label: pypilot.modeCompass,
    steersBy: 'HDG',
    target: 'HDG mag.',
    targetTooltip: pypilot.magneticHeading,
  },
  gps: { label: pypilot.modeGps, steersBy: 'COG', target: 'COG', targetTooltip: pypilot.trueCourse },
  wind: { label: pypilot.modeWind, steersBy: 'AWA', target: 'AWA', targetTooltip: pypilot.apparentAngle },
  'true wind': {
    label: pypilot.modeTrueWind,
    steersBy: 'TWA',
    target: 'TWA',
    targetTooltip: pypilot.trueAngle,
  },
};
/** For other modes, which can only be chosen on the autopilot itself. */
const OTHER_MODE = { steersBy: 'HDG', target: 'HDG', targetTooltip: pypilot.headingCommand };

interface PypilotControlProps {
  data: PypilotState;
  /** The last commanded heading, even before the autopilot has reported it. Null while it is unknown. */
  command: number | null;
  commands: PypilotCommands;
  /**
   * Takes a question to be confirmed. The owner shows it and runs its command, so this component
   * keeps no state for it.
   */
  onAsk: (question: Question) => void;
}

/**
 * The first tab of the card for pypilot, an open-source autopilot: the buttons that steer, the mode, and what the autopilot
 * reports.
 */
export function PypilotControl(props: PypilotControlProps) {
  const { data, commands } = props;
  return (
    <div className={own.control}>
      <SteeringButtons {...props} />
      <div className={own.settings}>
        <ModeButtons enabled={data.enabled} mode={data.mode} onChoose={commands.setMode} />
        <TargetFields {...props} />
      </div>
      <ReportedState data={data} />
    </div>
  );
}

const degreesText = (degrees: number | null) => (degrees === null ? '---' : `${Math.round(degrees)}°`);

/** Buttons that turn the boat in steps, or tack after a confirmation. */
function SteeringButtons({ data: { enabled, mode }, command, commands, onAsk }: PypilotControlProps) {
  const t = useText();
  // Builds the question for a tack and keeps the direction in its callback, so nothing is sent
  // until the user confirms. A null direction gets the wording without a side and is passed on as
  // null.
  const askTack = (direction: 'port' | 'starboard' | null) =>
    onAsk({
      text: direction
        ? t(pypilot.confirmTack, { direction: t(pypilot[direction]) })
        : t(pypilot.confirmOtherTack),
      confirmed: () => commands.tack(direction),
    });
  // A step is added to the last commanded heading and not to the measured one, so quick presses
  // add up although the boat has hardly turned yet. Without a known command there is nothing to
  // add to, and the button is disabled. The label uses a real minus sign, so -10 is negated first
  // and reads "−10".
  const stepButton = (step: number) => (
    <Button
      h={44}
      px={0}
      disabled={!enabled || command === null}
      onClick={() => command !== null && commands.setHeading(turnedCommand(command, step, mode))}
    >
      {step > 0 ? `+${step}` : `−${-step}`}
    </Button>
  );
  // By the wind there is a single tack button, because the tack goes to the other side of the wind
  // and needs no direction. In the other modes the user has to choose port or starboard.
  return (
    <div className={`${own.helm} ${own.stays}`}>
      {stepButton(-10)}
      {stepButton(-1)}
      {stepButton(1)}
      {stepButton(10)}
      {steersByWind(mode) ? (
        <Button h={44} px={0} className={own.tack} disabled={!enabled} onClick={() => askTack(null)}>
          {t(pypilot.tacking)}
        </Button>
      ) : (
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
      )}
    </div>
  );
}

interface ModeButtonsProps {
  enabled: boolean;
  mode: string;
  onChoose: (mode: string) => void;
}

/**
 * The pressed button follows the reported mode and not the last press. In a mode missing from the
 * table no button is pressed.
 */
function ModeButtons({ enabled, mode, onChoose }: ModeButtonsProps) {
  const t = useText();
  return (
    <div className={styles.buttons}>
      {Object.entries(PYPILOT_MODES).map(([id, { label }]) => (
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

/** Fields for the heading or angle to the wind to steer, and the angle to tack through. */
function TargetFields({ data, command, commands }: PypilotControlProps) {
  const t = useText();
  const { enabled, mode, heading, tackAngle } = data;
  const { target, targetTooltip } = PYPILOT_MODES[mode] ?? OTHER_MODE;
  // Angles to the wind are signed by side, but the field takes 0 to 180 without a sign. A reported
  // -35 therefore appears as the placeholder "35°", and the current command goes along with the
  // typed number when it is converted. Other modes accept 0 to 360.
  const byWind = steersByWind(mode);
  return (
    <div className={styles.buttons}>
      <SentNumber
        key={mode} // what was typed for another mode means something else
        label={target}
        tooltip={targetTooltip}
        placeholder={degreesText(byWind && heading !== null ? Math.abs(heading) : heading)}
        min={0}
        max={byWind ? 180 : 360}
        disabled={!enabled || command === null}
        onSend={(typed) => command !== null && commands.setHeading(typedCommand(typed, command, mode))}
      />
      <SentNumber
        label={`${t(pypilot.tackAngle)}${t(common.colon)}`}
        placeholder={degreesText(tackAngle)}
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
  // By the wind, the sign is turned into words: -42 becomes 42 degrees from port, and 0 counts as
  // starboard. In other modes, or when the value is null, the plain text is used.
  const directionText = (degrees: number | null) => {
    if (degrees === null || !steersByWind(mode)) return degreesText(degrees);
    return t(degrees < 0 ? pypilot.fromPort : pypilot.fromStarboard, {
      degrees: Math.round(Math.abs(degrees)),
    });
  };
  return (
    <div className={own.reported}>
      <div>
        {t(pypilot.currentMode)}
        {t(common.colon)} <strong>{mode.toUpperCase()}</strong>
      </div>
      <div>
        <span>
          {(PYPILOT_MODES[mode] ?? OTHER_MODE).steersBy} <strong>{directionText(heading)}</strong>
        </span>{' '}
        {headingCommand !== null && (
          <span>
            CMD <strong>{directionText(headingCommand)}</strong>
          </span>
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
  tooltip?: Text;
  placeholder: string;
  min: number;
  max: number;
  disabled?: boolean;
  /** Sends the number also when the field loses the focus, not only at Enter. */
  sendsOnBlur?: boolean;
  onSend: (value: number) => void;
}

/** A field that sends its number and is then cleared. An invalid text stays, so that it can be corrected. */
function SentNumber({
  label,
  tooltip,
  placeholder,
  min,
  max,
  disabled,
  sendsOnBlur,
  onSend,
}: SentNumberProps) {
  const t = useText();
  const [text, setText] = useState('');
  // Accepts a decimal comma, so "12,5" becomes 12.5. Text that isn't a number gives NaN, which
  // fails both range comparisons in the next line. Empty text would give 0 and pass where min is
  // 0, hence the separate test for it.
  const value = Number(text.replace(',', '.'));
  const isValid = text.trim() !== '' && value >= min && value <= max;
  // Clearing the text also prevents a second sending: after Enter the field is empty, so losing
  // the focus later finds nothing valid to send.
  const send = () => {
    if (!isValid) return;
    onSend(value);
    setText('');
  };
  return (
    <>
      <span className={styles.soft}>{label}</span>
      <Tooltip content={tooltip && t(tooltip)} position="top">
        <TextInput
          w={58}
          styles={{ input: { height: 44, paddingInline: 8 } }}
          aria-label={tooltip ? t(tooltip) : label}
          inputMode="decimal"
          placeholder={placeholder}
          disabled={disabled}
          error={text.trim() !== '' && !isValid}
          value={text}
          onChange={(event) => setText(event.currentTarget.value)}
          onKeyDown={({ key }) => key === 'Enter' && send()}
          onBlur={sendsOnBlur ? send : undefined}
        />
      </Tooltip>
    </>
  );
}
