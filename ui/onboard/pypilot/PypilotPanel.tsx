/*
 * Frames the autopilot's card: it decides whether to show setup advice, a connection message or
 * the working tabs. The working card holds the selected tab and an open question, and hands the
 * reported data and the commands down to the tab. Tabs that need a confirmation here pass a
 * question up, which takes the place of the tab's content until it is closed. Failures of the last
 * command are shown both with and without a connection.
 */
import { Button } from '@mantine/core';
import { useState } from 'react';
import { type Text, useText } from '../../core/i18n/texts';
import { Tabs } from '../../core/kit/Tabs';
import { Tooltip } from '../../core/kit/Tooltip';
import { autopilot } from '../autopilot/autopilotTexts';
import { CommandStateIcon } from '../autopilot/CommandStateIcon';
import { Confirmation, type Question } from '../autopilot/Confirmation';
import styles from '../instruments/instruments.module.css';
import { Instrument } from '../instruments/Reading';
import type { StreamStatus } from '../signalk/connectSignalK';
import { PypilotCalibrationPanel } from './PypilotCalibrationPanel';
import { PypilotControl } from './PypilotControl';
import { PypilotGainsEditor } from './PypilotGainsEditor';
import { PypilotProfileSelector } from './PypilotProfileSelector';
import { PypilotServoPanel, ServoAlarms } from './PypilotServoPanel';
import own from './pypilot.module.css';
import { commandedHeading } from './pypilotModes';
import type { PypilotCommands, PypilotState, PypilotValues } from './pypilotState';
import { pypilot } from './pypilotTexts';
import type { CommandOutcome } from './usePypilot';

interface PypilotPanelProps {
  data: PypilotState | null;
  status: StreamStatus;
  configured: boolean;
  lastCommand: CommandOutcome | null;
  /** Commanded values that the autopilot has not reported yet. */
  unconfirmed?: PypilotValues;
  /** Whether this is a demonstration. */
  simulated?: boolean;
  commands: PypilotCommands;
}

/**
 * The order of the keys is the order of the tabs. "satisfies" checks the texts but keeps the exact
 * keys, from which the type of the tab ids is derived.
 */
const TABS = {
  control: pypilot.tabControl,
  gains: pypilot.tabGains,
  servo: pypilot.tabServo,
  calibration: pypilot.tabCalibration,
  profiles: pypilot.tabProfiles,
} satisfies Record<string, Text>;
type TabId = keyof typeof TABS;

/**
 * Outcomes that count as failures, with their messages. An outcome without an entry, such as
 * PENDING, yields undefined and so shows no message.
 */
const FAILURES: Partial<Record<CommandOutcome, Text>> = {
  FAILED: pypilot.notConfirmed,
  NO_HEADING: pypilot.noHeading,
  NO_CALIBRATION: pypilot.noCalibration,
};

/** The card of the pypilot, an open-source autopilot: all its tabs, or why it can't be reached. */
export function PypilotPanel({ data, status, configured, ...cardProps }: PypilotPanelProps) {
  const t = useText();
  if (!configured) {
    return (
      <Instrument title="pypilot">
        {t(pypilot.notConfigured)}
        <div className={styles.soft}>{t(pypilot.configHint)}</div>
      </Instrument>
    );
  }
  // Being connected is not enough: until the first data arrive, the code below runs and says that
  // it is still connecting.
  if (status === 'connected' && data) return <WorkingPypilot data={data} {...cardProps} />;
  const failure = cardProps.lastCommand && FAILURES[cardProps.lastCommand];
  // These two states are reported as a lost connection. Any other state reads as connecting.
  const isFailure = status === 'disconnected' || status === 'error';
  return (
    <Instrument title="pypilot">
      <div className={own.unreached}>
        {t(isFailure ? pypilot.disconnected : pypilot.connecting)}
        {/* Shown even without a connection, because the autopilot may still be steering. */}
        {failure && (
          <div className={styles.failure} role="alert">
            {t(failure)}
          </div>
        )}
      </div>
    </Instrument>
  );
}

type WorkingPypilotProps = Omit<PypilotPanelProps, 'data' | 'status' | 'configured'> & { data: PypilotState };

/**
 * The card while the pypilot is connected. It shows only what the autopilot reports, so the effect of a command appears once
 * the autopilot has applied it.
 */
function WorkingPypilot(props: WorkingPypilotProps) {
  const { data, lastCommand, unconfirmed = {}, simulated, commands } = props;
  const t = useText();
  const [tab, setTab] = useState<TabId>('control');
  // While a question is set, the tab's content is unmounted, so a half-typed number there is lost.
  // The selected tab is kept here and reappears after closing.
  const [question, setQuestion] = useState<Question | null>(null);
  // The button's ON or OFF follows the report alone, while its action also considers commands on
  // their way. If the report says off but an unconfirmed enable is pending, the press offers to
  // disable.
  const { enabled } = data;
  // An autopilot that may be about to steer must be stopped by the first press.
  const mayEnable = !enabled && !unconfirmed['ap.enabled'];
  const toggleLabel = t(mayEnable ? pypilot.enable : pypilot.disable);
  // Picks the command at the moment of the press, so a report arriving while the question is open
  // changes neither its text nor its effect. The functions are handed over detached from their
  // object and therefore must not rely on "this".
  const askToggle = () =>
    setQuestion({
      text: t(mayEnable ? pypilot.confirmEnable : pypilot.confirmDisable),
      confirmed: mayEnable ? commands.enable : commands.disable,
    });
  // All listed failures share one icon state, FAILED, and the message tells them apart. Other
  // outcomes are passed to the icon as they are.
  const failure = lastCommand && FAILURES[lastCommand];
  return (
    <Instrument
      title="pypilot"
      note={
        <>
          <Tooltip content={toggleLabel} position="top">
            <Button
              h={44}
              className={`${styles.choice} ${own.stays}`}
              aria-label={toggleLabel}
              aria-pressed={enabled}
              onClick={askToggle}
            >
              {enabled ? 'ON' : 'OFF'}
            </Button>
          </Tooltip>
          <CommandStateIcon state={failure ? 'FAILED' : lastCommand} pending={lastCommand === 'PENDING'} />
          <Tabs
            level="boxes"
            label="pypilot"
            tabs={Object.entries(TABS).map(([id, label]) => ({ id: id as TabId, label: t(label) }))}
            selected={tab}
            onSelect={setTab}
          />
        </>
      }
    >
      {question ? (
        <Confirmation question={question} onClose={() => setQuestion(null)} />
      ) : (
        <div className={own.pypilot}>
          <TabContent
            tab={tab}
            data={data}
            command={commandedHeading(data, unconfirmed)}
            commands={commands}
            onAsk={setQuestion}
          />
        </div>
      )}
      {/* Shown on all other tabs too: with a broken servo the autopilot doesn't steer, although it is "ON". */}
      {tab !== 'servo' && (
        <div className={own.alarmLine}>
          <ServoAlarms flags={data.servoFlags} />
        </div>
      )}
      {!question && simulated && <div className={styles.old}>{t(autopilot.simulated)}</div>}
      {!question && failure && (
        <div className={styles.failure} role="alert">
          {t(failure)}
        </div>
      )}
    </Instrument>
  );
}

interface TabContentProps {
  tab: TabId;
  data: PypilotState;
  /**
   * The heading last commanded, worked out by the card from the reports and the unconfirmed
   * values. Null disables the controls that build on it.
   */
  command: number | null;
  commands: PypilotCommands;
  onAsk: (question: Question) => void;
}

/**
 * Mounts the selected tab alone. Local state of a tab, such as the gains draft or the servo's
 * current samples, therefore starts afresh when the user returns to it. The cases cover all tab
 * ids, so a new tab needs a case here too.
 */
function TabContent({ tab, data, command, commands, onAsk }: TabContentProps) {
  switch (tab) {
    case 'control':
      return <PypilotControl data={data} command={command} commands={commands} onAsk={onAsk} />;
    case 'gains':
      return <PypilotGainsEditor pilot={data.pilot} gains={data.gains} onSetGain={commands.setGain} />;
    case 'servo':
      return (
        <PypilotServoPanel
          servoCurrent={data.servoCurrent}
          servoVoltage={data.servoVoltage}
          controllerTemp={data.servoControllerTemp}
          motorTemp={data.servoMotorTemp}
          flags={data.servoFlags}
          engaged={data.servoEngaged}
          watts={data.watts}
          runtime={data.runtime}
        />
      );
    case 'calibration':
      return (
        <PypilotCalibrationPanel
          compassCalibrated={data.compassCalibrated}
          calibrationAge={data.compassCalibrationAge}
          pitch={data.pitch}
          roll={data.roll}
          heel={data.heel}
          onStartCalibration={commands.startCalibration}
        />
      );
    case 'profiles':
      return (
        <PypilotProfileSelector activePilot={data.pilot} gains={data.gains} onSetPilot={commands.setPilot} />
      );
  }
}
