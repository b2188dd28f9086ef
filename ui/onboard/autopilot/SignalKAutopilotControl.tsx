import { Button, TextInput } from '@mantine/core';
import { Send } from 'lucide-react';
import { useState } from 'react';
import { radToDeg } from '../../../common/angles';
import { useText } from '../../core/i18n/texts';
import { Tooltip } from '../../core/kit/Tooltip';
import { common } from '../../core/kit/texts';
import { waypointsToTake } from '../../planning/export/waypointsToTake';
import { activeRoute, useUserRoutes } from '../../planning/routes/useUserRoutes';
import styles from '../instruments/instruments.module.css';
import { instruments } from '../instruments/instrumentTexts';
import { Instrument } from '../instruments/Reading';
import type { SignalKPutResult } from '../signalk/signalKPut';
import { ifKnown } from '../signalk/units';
import { useAges, useReadings } from '../signalk/useReadings';
import { useSignalK } from '../signalk/useSignalK';
import { isSimulated, useSimulatedSignalK } from '../simulation/useSimulatedSignalK';
import { autopilot } from './autopilotTexts';
import { CommandStateIcon } from './CommandStateIcon';
import { Confirmation, type Question } from './Confirmation';
import type { AutopilotMode } from './signalKAutopilot';
import { type RouteToSend, useSignalKAutopilot } from './useSignalKAutopilot';

/** The result of a command; undefined when none was sent. */
type Outcome = Promise<SignalKPutResult> | undefined;

const MODES: readonly AutopilotMode[] = ['standby', 'auto', 'wind'];
const NO_WAYPOINTS: RouteToSend = [];

/** The autopilot behind the boat's Signal K server. During a demonstration no command leaves this card. */
export function SignalKAutopilotControl() {
  const t = useText();
  const simulated = useSimulatedSignalK(isSimulated);
  const isReachable = useSignalK((s) => s.httpUrl !== null);
  const waypoints = useUserRoutes((s) => activeRoute(s)?.waypoints ?? NO_WAYPOINTS);
  const pilot = useSignalKAutopilot();
  const { pending, lastResult } = simulated ? { pending: false, lastResult: null } : pilot;
  const [question, setQuestion] = useState<Question | null>(null);
  const reported = useReadings(({ steering }) => steering.autopilotState);
  const reportAge = useAges()['steering.autopilot.state'];
  const { shown, choose } = useMode(reported);
  if (!isReachable && !simulated) {
    return <Instrument title={t(autopilot.title)}>{t(autopilot.notConnected)}</Instrument>;
  }

  const send = (command: () => Outcome) => (simulated ? undefined : command());
  const setMode = (mode: AutopilotMode) =>
    choose(
      mode,
      send(() => (mode === 'standby' ? pilot.disengageAutopilot() : pilot.engageAutopilot(mode))),
    );
  const askMode = (mode: AutopilotMode) =>
    setQuestion({
      text: mode === 'standby' ? t(autopilot.confirmDisengage) : t(autopilot.confirmEngage, { mode }),
      confirmed: () => void setMode(mode),
    });
  const askRoute = async () => {
    const taken = await waypointsToTake(waypoints);
    if (!taken) return;
    setQuestion({
      text: t(autopilot.sendRouteConfirm, { count: taken.length }),
      confirmed: () => void send(() => pilot.sendRoute(taken)),
    });
  };
  const isFailure = !pending && lastResult?.state === 'FAILED';

  return (
    <Instrument
      steers
      title={t(autopilot.title)}
      note={
        <>
          <CommandStateIcon state={lastResult?.state ?? null} pending={pending} />
          <Tooltip content={t(instruments.autopilotTooltip)} position="top">
            <span className={styles.mode}>
              <small>{t(autopilot.route)}</small> <strong>{shown?.toUpperCase() ?? '--'}</strong>
            </span>
          </Tooltip>
        </>
      }
    >
      {question ? (
        <Confirmation question={question} onClose={() => setQuestion(null)} />
      ) : (
        <div className={styles.controls}>
          <div className={styles.buttons}>
            {MODES.map((mode) => (
              <Button
                key={mode}
                h={44}
                px={6}
                className={styles.choice}
                aria-pressed={mode === shown}
                // "Standby" can always be pressed, so that the sailor can take the helm.
                disabled={pending && mode !== 'standby'}
                onClick={() => askMode(mode)}
              >
                {t(autopilot[mode])}
              </Button>
            ))}
          </div>
          <div className={styles.buttons}>
            <TargetField
              key={shown === 'wind' ? 'wind' : 'heading'}
              byWind={shown === 'wind'}
              disabled={pending}
              onSet={(degrees) =>
                send(() => (shown === 'wind' ? pilot.setWindAngle(degrees) : pilot.setHeading(degrees)))
              }
            />
            {waypoints.length > 0 && (
              <Tooltip
                content={`${t(autopilot.sendRoute)} (${waypoints.length} ${t(autopilot.waypoints)})`}
                position="top"
              >
                <Button
                  h={44}
                  px={6}
                  aria-label={`${t(autopilot.sendRoute)} (${waypoints.length} ${t(autopilot.waypoints)})`}
                  leftSection={<Send size={16} />}
                  disabled={pending}
                  onClick={askRoute}
                >
                  {waypoints.length}
                </Button>
              </Tooltip>
            )}
          </div>
          {isFailure && (
            <div className={styles.failure} role="alert">
              {/* Without an answer the command may still have been carried out. */}
              {lastResult.statusCode === undefined
                ? t(autopilot.noAnswer)
                : `${t(autopilot.notCarriedOut)}${t(common.colon)} ${
                    lastResult.statusCode === 401
                      ? t(autopilot.wantsLogin)
                      : (lastResult.message ?? lastResult.statusCode)
                  }`}
            </div>
          )}
          {simulated && <div className={styles.old}>{t(autopilot.simulated)}</div>}
          {!simulated && !isFailure && (!reported || reported !== shown) && (
            <div className={styles.old}>
              {reported
                ? t(autopilot.reported, { mode: reported.toUpperCase() })
                : t(autopilot.reportsNothing)}
            </div>
          )}
          {/* Many autopilots report only what changes, so an old report is no warning. */}
          {!simulated && !isFailure && reported && reported === shown && reportAge && (
            <div className={styles.soft}>{t(autopilot.reportedAgo, { age: reportAge })}</div>
          )}
        </div>
      )}
    </Instrument>
  );
}

/** Shows the chosen mode until the boat reports a change or the command fails, and otherwise the reported one, if any. */
function useMode(autopilotState: string | null) {
  const [chosen, setChosen] = useState<AutopilotMode | null>(null);
  const [seen, setSeen] = useState(autopilotState);
  if (seen !== autopilotState) {
    setSeen(autopilotState);
    setChosen(null);
  }
  return {
    shown: chosen ?? autopilotState,
    async choose(mode: AutopilotMode, outcome: Outcome) {
      setChosen(mode);
      if ((await outcome)?.state === 'FAILED') setChosen((now) => (now === mode ? null : now));
    },
  };
}

interface TargetFieldProps {
  byWind: boolean;
  disabled: boolean;
  onSet: (degrees: number) => unknown;
}

/** The course to steer, or the angle to keep to the apparent wind. */
function TargetField({ byWind, disabled, onSet }: TargetFieldProps) {
  const t = useText();
  const [text, setText] = useState('');
  const [min, max] = byWind ? [-180, 180] : [0, 360];
  const degrees = Number(text.replace(',', '.'));
  const isValid = text.trim() !== '' && degrees >= min && degrees <= max;
  const label = t(byWind ? autopilot.windAngle : autopilot.heading);
  const isOld = 'navigation.headingTrue' in useAges();
  const heading = useReadings(({ navigation }) =>
    ifKnown(navigation.headingTrue, (radians) => Math.round(radToDeg(radians)) % 360),
  );
  const present = heading === null || isOld ? '---' : `${heading}°`;
  return (
    <form
      className={styles.target}
      onSubmit={(event) => {
        event.preventDefault();
        if (isValid && !disabled) onSet(degrees);
      }}
    >
      <span className={styles.soft}>{label}</span>
      <TextInput
        w={58}
        styles={{ input: { height: 44, paddingInline: 8 } }}
        aria-label={label}
        inputMode="decimal"
        placeholder={byWind ? '±180°' : present}
        error={text.trim() !== '' && !isValid}
        value={text}
        onChange={(event) => setText(event.currentTarget.value)}
      />
      <Button type="submit" h={44} px={6} disabled={disabled || text.trim() === ''}>
        {t(autopilot.set)}
      </Button>
    </form>
  );
}
