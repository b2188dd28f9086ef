import { Button, TextInput } from '@mantine/core';
import { Send } from 'lucide-react';
import { useState } from 'react';
import { radToDeg } from '../../../common/angles';
import { type Text, type TextLookup, useText } from '../../core/i18n/texts';
import { Tooltip } from '../../core/kit/Tooltip';
import { common } from '../../core/kit/texts';
import { routeToExport } from '../../planning/export/routeToExport';
import { type NamedPosition, pointNames } from '../../planning/gpx/pointNames';
import type { UserRoute } from '../../planning/routes/userRoute';
import { activeRoute, useUserRoutes } from '../../planning/routes/useUserRoutes';
import styles from '../instruments/instruments.module.css';
import { instruments } from '../instruments/instrumentTexts';
import { Instrument } from '../instruments/Reading';
import { isRefused, type SignalKPutResult } from '../signalk/signalKPut';
import { ifKnown } from '../signalk/units';
import { useAges, useReadings } from '../signalk/useReadings';
import { useSignalK } from '../signalk/useSignalK';
import { isSimulated, useSimulatedSignalK } from '../simulation/useSimulatedSignalK';
import { autopilot } from './autopilotTexts';
import { CommandStateIcon } from './CommandStateIcon';
import { Confirmation, type Question } from './Confirmation';
import { type AutopilotMode, NO_VARIATION } from './signalKAutopilot';
import { useSignalKAutopilot } from './useSignalKAutopilot';

const MODES: readonly AutopilotMode[] = ['standby', 'auto', 'wind'];

/** The card of the autopilot that is connected to the boat's Signal K server. During a demonstration it sends no commands. */
export function SignalKAutopilotControl() {
  const t = useText();
  const simulated = useSimulatedSignalK(isSimulated);
  const isReachable = useSignalK((s) => s.httpUrl !== null);
  const pilot = useSignalKAutopilot();
  const { pending, lastResult } = simulated ? { pending: false, lastResult: null } : pilot;
  const [question, setQuestion] = useState<Question | null>(null);
  const reportedMode = useReadings(({ steering }) => steering.autopilotState);
  const [simulatedMode, setSimulatedMode] = useState<AutopilotMode | null>(null);
  // Never a mode that was only ordered: the sailor would leave the helm to an autopilot that doesn't steer.
  const mode = (simulated && simulatedMode) || reportedMode;
  const reportAge = useAges()[STATE];
  const isSilent = useRepeatsReports() && reportAge !== undefined;
  const failure = failureOf({ pending, lastResult });
  if (!isReachable && !simulated) {
    return <Instrument title={t(autopilot.title)}>{t(autopilot.notConnected)}</Instrument>;
  }

  const setMode = (chosen: AutopilotMode) => {
    if (simulated) return setSimulatedMode(chosen);
    void (chosen === 'standby' ? pilot.disengageAutopilot() : pilot.engageAutopilot(chosen));
  };
  const askMode = (chosen: AutopilotMode) =>
    setQuestion({
      text:
        chosen === 'standby' ? t(autopilot.confirmDisengage) : t(autopilot.confirmEngage, { mode: chosen }),
      confirmed: () => setMode(chosen),
    });
  const byWind = mode === 'wind';
  return (
    <Instrument
      steers
      title={t(autopilot.title)}
      note={
        <>
          <CommandStateIcon
            state={failure && isRefused(failure) ? 'REFUSED' : (lastResult?.state ?? null)}
            pending={pending}
          />
          <Tooltip content={t(instruments.autopilotTooltip)} position="top">
            <span className={styles.mode}>
              <small>{t(autopilot.route)}</small>{' '}
              <strong className={isSilent ? styles.faded : undefined}>{mode?.toUpperCase() ?? '--'}</strong>
            </span>
          </Tooltip>
        </>
      }
    >
      {question ? (
        <Confirmation question={question} onClose={() => setQuestion(null)}>
          {question.text !== t(autopilot.confirmDisengage) && (
            <Button h={44} px={6} onClick={() => askMode('standby')}>
              {t(autopilot.standby)}
            </Button>
          )}
        </Confirmation>
      ) : (
        <div className={styles.controls}>
          <ModeButtons current={mode} pending={pending} onChoose={askMode} />
          <div className={styles.buttons}>
            <TargetField
              key={byWind ? 'wind' : 'heading'}
              byWind={byWind}
              disabled={pending}
              onSet={(degrees) => {
                if (!simulated) void (byWind ? pilot.setWindAngle(degrees) : pilot.setHeading(degrees));
              }}
            />
            <RouteButton
              disabled={pending}
              onAsk={setQuestion}
              onSend={(route, points) => {
                if (!simulated) void pilot.sendRoute(route, points);
              }}
            />
          </div>
          {simulated ? (
            <div className={styles.old}>{t(autopilot.simulated)}</div>
          ) : (
            <CommandState
              failure={failure}
              reportedMode={reportedMode}
              reportAge={reportAge}
              isSilent={isSilent}
            />
          )}
        </div>
      )}
    </Instrument>
  );
}

interface ModeButtonsProps {
  current: string | null;
  /** Whether a command waits for its result. */
  pending: boolean;
  onChoose: (mode: AutopilotMode) => void;
}

function ModeButtons({ current, pending, onChoose }: ModeButtonsProps) {
  const t = useText();
  return (
    <div className={styles.buttons}>
      {MODES.map((mode) => (
        <Button
          key={mode}
          h={44}
          px={6}
          className={styles.choice}
          aria-pressed={mode === current}
          // "Standby" can always be pressed, so that the sailor can take the helm.
          disabled={pending && mode !== 'standby'}
          onClick={() => onChoose(mode)}
        >
          {t(autopilot[mode])}
        </Button>
      ))}
    </div>
  );
}

interface RouteButtonProps {
  disabled: boolean;
  onAsk: (question: Question) => void;
  onSend: (route: UserRoute, points: readonly NamedPosition[]) => void;
}

/** Sends the active route to the chart plotter after a confirmation. Hidden without a route. */
function RouteButton({ disabled, onAsk, onSend }: RouteButtonProps) {
  const t = useText();
  const route = useUserRoutes(activeRoute);
  if (!route || route.waypoints.length === 0) return null;
  const { waypoints } = route;
  const label = `${t(autopilot.sendRoute)} (${waypoints.length} ${t(autopilot.waypoints)})`;
  const ask = async () => {
    const waypointsToSend = (await routeToExport(route))?.waypoints;
    if (!waypointsToSend) return;
    const names = pointNames(waypointsToSend);
    onAsk({
      text: t(autopilot.sendRouteConfirm, { count: waypointsToSend.length }),
      confirmed: () =>
        onSend(
          route,
          waypointsToSend.map((waypoint, i) => ({ ...waypoint, name: names[i] })),
        ),
    });
  };
  return (
    <Tooltip content={label} position="top">
      <Button
        h={44}
        px={6}
        aria-label={label}
        leftSection={<Send size={16} />}
        disabled={disabled}
        onClick={ask}
      >
        {waypoints.length}
      </Button>
    </Tooltip>
  );
}

interface CommandStateProps {
  failure: SignalKPutResult | null;
  reportedMode: string | null;
  reportAge: string | undefined;
  isSilent: boolean;
}

/** Shows why the last command has failed, otherwise the age of the autopilot's report. */
function CommandState({ failure, reportedMode, reportAge, isSilent }: CommandStateProps) {
  const t = useText();
  if (failure) return <Failure failure={failure} />;
  if (!reportedMode) return <div className={styles.old}>{t(autopilot.reportsNothing)}</div>;
  return (
    reportAge && (
      <div className={isSilent ? styles.old : styles.soft}>
        {t(isSilent ? autopilot.silent : autopilot.reportedAgo, { age: reportAge })}
      </div>
    )
  );
}

const STATE = 'steering.autopilot.state';
/** Reports of an unchanged mode after which an autopilot counts as one that repeats it. A few can come from the server's cache. */
const REPEATED = 5;

/** Whether the autopilot repeats its mode. Others report only changes, so an old report of theirs is no warning. */
function useRepeatsReports(): boolean {
  const report = useReadings(({ steering, seenAt }) => ({
    mode: steering.autopilotState,
    atMs: seenAt[STATE],
  }));
  const [last, setLast] = useState({ ...report, count: 0 });
  const isRepeated = last.mode === report.mode && last.atMs !== report.atMs;
  if (last.count < REPEATED && last.atMs !== report.atMs)
    setLast({ ...report, count: isRepeated ? last.count + 1 : 0 });
  return last.count >= REPEATED;
}

/** Reasons of a refusal, by the server's status code, which is 0 if it doesn't answer, or by the message of the usual plugin. */
const REASONS: Record<string, Text> = {
  0: autopilot.notConnected,
  401: autopilot.needsLogin,
  403: autopilot.needsLogin,
  405: autopilot.notOffered,
  'Autopilot not in auto mode': autopilot.needsAuto,
  'Autopilot not in wind vane mode': autopilot.needsWind,
  [NO_VARIATION]: autopilot.noVariation,
};

const failureOf = ({ pending, lastResult }: { pending: boolean; lastResult: SignalKPutResult | null }) =>
  !pending && lastResult?.state === 'FAILED' ? lastResult : null;

/** The failure of the last order, for while the connection is lost and the card is gone: the autopilot may steer on as before. */
export function FailedOrder() {
  const t = useText();
  const failure = useSignalKAutopilot(failureOf);
  if (!failure) return null;
  return (
    <Instrument title={t(autopilot.title)}>
      <Failure failure={failure} />
    </Instrument>
  );
}

function Failure({ failure }: { failure: SignalKPutResult }) {
  const t = useText();
  const isForRoute = useSignalKAutopilot((s) => s.isForRoute);
  return (
    <div className={styles.failure} role="alert">
      {failureText(failure, isForRoute, t)}
    </div>
  );
}

function failureText(failure: SignalKPutResult, isForRoute: boolean, t: TextLookup): string {
  if (!isRefused(failure)) return t(isForRoute ? autopilot.routeNotConfirmed : autopilot.mayHaveGoneOut);
  const { statusCode = '', message = '' } = failure;
  const reasons = isForRoute ? { ...REASONS, 404: autopilot.noRoutes, 405: autopilot.noRoutes } : REASONS;
  const reason = reasons[message] ?? reasons[statusCode];
  return `${t(autopilot.notCarriedOut)}${t(common.colon)} ${reason ? t(reason) : message}`;
}

interface TargetFieldProps {
  byWind: boolean;
  disabled: boolean;
  onSet: (degrees: number) => unknown;
}

/** Hides the tick of the last order, which else stands beside a new target that hasn't been sent. */
const hideTick = () =>
  useSignalKAutopilot.setState(({ lastResult }) =>
    lastResult?.state === 'COMPLETED' ? { lastResult: null } : {},
  );

/** Field for the course to steer, or for the angle to the apparent wind. */
function TargetField({ byWind, disabled, onSet }: TargetFieldProps) {
  const t = useText();
  const [text, setText] = useState('');
  const [min, max] = byWind ? [-180, 180] : [0, 360];
  const degrees = Number(text.replace(',', '.'));
  const isValid = text.trim() !== '' && degrees >= min && degrees <= max;
  const isWrong = text.trim() !== '' && !isValid;
  const range = byWind ? '±180°' : '0–360°';
  const label = t(byWind ? autopilot.windAngle : autopilot.heading);
  const isOld = 'navigation.headingTrue' in useAges();
  const heading = useReadings(({ navigation }) =>
    ifKnown(navigation.headingTrue, (radians) => Math.round(radToDeg(radians)) % 360),
  );
  const currentHeading = heading === null || isOld ? '---' : `${heading}°`;
  return (
    <form
      className={styles.target}
      onSubmit={(event) => {
        event.preventDefault();
        if (isValid && !disabled) onSet(degrees);
      }}
    >
      <span className={styles.soft}>{label}</span>
      <Tooltip content={isWrong ? range : byWind ? null : t(instruments.degreesTrue)} position="top">
        <TextInput
          w={58}
          styles={{ input: { height: 44, paddingInline: 8 } }}
          aria-label={label}
          inputMode="decimal"
          placeholder={byWind ? range : currentHeading}
          error={isWrong}
          value={text}
          onChange={(event) => {
            setText(event.currentTarget.value);
            hideTick();
          }}
        />
      </Tooltip>
      <Button type="submit" h={44} px={6} disabled={disabled || !isValid}>
        {t(autopilot.set)}
      </Button>
    </form>
  );
}
