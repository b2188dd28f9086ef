/*
 * Builds the instrument bar: a head with the connection state and buttons, and a body with the
 * instrument cards and the pypilot. InstrumentPanel picks the parts from three facts: whether the
 * boat's data is live, whether any reading has been seen, and whether a pypilot is configured or
 * simulated. Once readings have been seen, a lost connection replaces the cards with a notice but
 * leaves the body in place. Folding is held in useFoldedBar, which the fold button, the sidebar
 * and alarms all influence. Ages are measured against a clock that ticks separately from the
 * readings, so silence shows even when nothing arrives.
 */
import { ActionIcon, Button } from '@mantine/core';
import { Bug, ChevronDown, ChevronUp, X } from 'lucide-react';
import { type KeyboardEvent, memo, useEffect, useState } from 'react';
import { soundingAlarm, useAlarms } from '../../core/alarm/alarms';
import { localTime } from '../../core/i18n/clock';
import { formatAge } from '../../core/i18n/durations';
import { useText } from '../../core/i18n/texts';
import { StateMark } from '../../core/kit/signals';
import { Tooltip } from '../../core/kit/Tooltip';
import { common } from '../../core/kit/texts';
import { mantineColors } from '../../core/kit/theme';
import { useNow } from '../../core/kit/useNow';
import { foldOpenPanel } from '../../core/session/chartPanels';
import { useRedrawPace } from '../../core/session/redrawPace';
import { useBelowChart } from '../../core/session/useBelowChart';
import { closeSidebar, hasRoomForOne, useSidebar } from '../../core/session/useSidebar';
import { FailedOrder, SignalKAutopilotControl } from '../autopilot/SignalKAutopilotControl';
import { PypilotInstrument } from '../pypilot/PypilotInstrument';
import { openPypilot, usePypilot } from '../pypilot/usePypilot';
import { LOGIN_NEEDED } from '../signalk/connectSignalK';
import { ageWhenOld } from '../signalk/readingAge';
import { getSignalKEndpoint } from '../signalk/signalKEndpoint';
import { useInstruments } from '../signalk/useInstruments';
import { useReadings } from '../signalk/useReadings';
import { useSignalK } from '../signalk/useSignalK';
import { isSimulated, useSimulatedSignalK } from '../simulation/useSimulatedSignalK';
import { toggleSimulationPanel } from '../simulation/useSimulationPanel';
import { BatteriesInstrument } from './BatteriesInstrument';
import { DepthInstrument } from './DepthInstrument';
import { EnvironmentInstrument } from './EnvironmentInstrument';
import styles from './instruments.module.css';
import { instruments } from './instrumentTexts';
import { NavigationInstrument } from './NavigationInstrument';
import { TanksInstrument } from './TanksInstrument';
import { toggleInstruments } from './useInstrumentBar';
import { WindInstrument } from './WindInstrument';

/** The bar with the boat's instruments and autopilots, below the chart. */
export function InstrumentPanel() {
  const t = useText();
  // Both are needed: a connection may be open before the first data, and data may remain after the
  // connection is lost.
  const isLive = useInstruments(({ data, status }) => data !== null && status === 'connected');
  // This also picks the key of Cards, so a switch between simulation and boat mounts all cards
  // anew and no local state passes from one to the other.
  const simulated = useSimulatedSignalK(isSimulated);
  // The body stays when the connection is lost: the chart must not move at each interruption.
  const hasBoat = useReadings(({ seenAt }) => Object.keys(seenAt).length > 0) || isLive;
  // The simulation counts as a configured pypilot, so its controls can be tried without a real
  // one.
  const hasPypilot = usePypilot((s) => s.configured) || simulated;
  const hasBody = hasBoat || hasPypilot;
  const [collapsed, setCollapsed] = useFoldedBar();
  // The real pypilot is opened only outside the simulation. What openPypilot returns is handed to
  // React as the cleanup, which runs when the simulation starts or the bar is removed.
  useEffect(() => (simulated ? undefined : openPypilot()), [simulated]);
  return (
    <section
      className={`${styles.bar} face`}
      style={mantineColors}
      aria-label={t(instruments.title)}
      onKeyDownCapture={pressOnce}
    >
      <header className={styles.head}>
        {hasBoat ? <Head /> : <NoConnection />}
        {hasBody && <FoldButton collapsed={collapsed} onCollapse={setCollapsed} />}
        <Tooltip content={t(instruments.clickMapToClose)} position="top">
          <ActionIcon size={28} aria-label={t(instruments.clickMapToClose)} onClick={toggleInstruments}>
            <X size={16} />
          </ActionIcon>
        </Tooltip>
      </header>
      {hasBody && !collapsed && (
        <div className={styles.body}>
          {isLive && <Cards key={simulated ? 'demonstration' : 'boat'} />}
          {hasBoat && !isLive && (
            <>
              <NoConnection />
              <FailedOrder />
            </>
          )}
          {/* Shown even without Signal K: the pypilot has its own connection, and the sailor must be able to steer. */}
          <div className={styles.helm}>
            <PypilotInstrument simulated={simulated} />
          </div>
        </div>
      )}
    </section>
  );
}

/**
 * Whether the bar is folded to its head. On a phone there is no room for it beside the open sidebar, nor while an alarm sounds: the
 * sailor can unfold it then, for instance to steer.
 */
function useFoldedBar(): [isFolded: boolean, choose: (isFolded: boolean) => void] {
  const isSidebarOpen = useSidebar((s) => s.isOpen);
  const isSounding = useAlarms((s) => soundingAlarm(s) !== null);
  // Reads the sidebar's state at the moment of the call. The cleanup of the alarm effect runs long
  // after the render that made it, when isSidebarOpen from that render may be out of date.
  const hasNoRoom = () => hasRoomForOne() && useSidebar.getState().isOpen;
  // The function itself is passed, so React calls it just once, for the first render.
  const [isFolded, setFolded] = useState(hasNoRoom);
  useBelowChart(() => setFolded(true));
  // Opening the sidebar folds the bar where there is room for one of them only. Closing it does
  // not unfold the bar again; that is left to the sailor.
  useEffect(() => {
    if (isSidebarOpen && hasRoomForOne()) setFolded(true);
  }, [isSidebarOpen]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: only the beginning and the end of an alarm fold and unfold it
  useEffect(() => {
    // A bar that is already folded returns here without a cleanup, so the end of the alarm does
    // not unfold what the sailor had folded. Otherwise the cleanup unfolds it, unless the sidebar
    // is open by then. With isFolded as a dependency, folding would itself trigger the cleanup and
    // open the bar again during the alarm.
    if (!isSounding || isFolded || !hasRoomForOne()) return;
    setFolded(true);
    return () => setFolded(hasNoRoom());
  }, [isSounding]);
  // Unfolding by hand closes the sidebar where both do not fit. Folding leaves the sidebar as it
  // is.
  const choose = (isFolded: boolean) => {
    if (!isFolded && hasRoomForOne()) closeSidebar();
    setFolded(isFolded);
  };
  return [isFolded, choose];
}

/**
 * Without props, memo keeps renders of the panel away from the cards; they update through their
 * own hooks.
 */
const Cards = memo(() => {
  useEffect(() => {
    // The flag is true just while the cards are mounted, so folding the bar or losing the
    // connection clears it. When the key changes, React cleans up the old cards before it runs the
    // new effects, so the flag ends as true.
    useRedrawPace.setState({ instruments: true });
    return () => useRedrawPace.setState({ instruments: false });
  }, []);
  return (
    <>
      <WindInstrument />
      <NavigationInstrument />
      <DepthInstrument />
      <EnvironmentInstrument />
      <BatteriesInstrument />
      <TanksInstrument />
      <SignalKAutopilotControl />
    </>
  );
});

/** Ignores the repeats while Enter is held down: on the button "+10", they would turn the boat in circles. */
function pressOnce(event: KeyboardEvent) {
  // Browsers click a focused button at every repeated keydown of Enter, and preventing the default
  // stops that click. Space clicks when it is released, so it needs no such guard. The panel
  // listens in the capture phase, so a child that stops the event cannot bypass this.
  if (event.repeat && event.key === 'Enter') event.preventDefault();
}

/** Formats a time as local time: "23:41:07 UTC+1". */
const timeOfDay = (timestamp: string) =>
  localTime(Date.parse(timestamp), { hour: '2-digit', minute: '2-digit', second: '2-digit' });

/**
 * Translates a connection status to a condition of StateMark. Head and NoConnection share it, so
 * both show the same mark for the same status.
 */
const CONDITIONS = {
  connected: 'connected',
  connecting: 'starting',
  disconnected: 'off',
  error: 'failed',
} as const;

function Head() {
  const t = useText();
  const simulated = useSimulatedSignalK(isSimulated);
  const status = useInstruments((s) => s.status);
  const server = useReadings(({ serverName }) => serverName);
  // Silence on an open connection turns the mark to a warning and replaces the clock time with the
  // age of the last reading.
  const silence = useSilence();
  return (
    <>
      <StateMark condition={simulated || silence ? 'warning' : CONDITIONS[status]}>
        <strong className={simulated ? styles.simulated : undefined}>{server ?? t(instruments.title)}</strong>
      </StateMark>
      {silence ? <span>{t(instruments.lastReceived, { age: silence })}</span> : <LastUpdate />}
      <span className={styles.gap} />
      <Tooltip content={t(instruments.debug)} position="top">
        <ActionIcon
          size={28}
          aria-label={t(instruments.debug)}
          aria-pressed={simulated}
          className={simulated ? styles.chosen : undefined}
          onClick={toggleSimulationPanel}
        >
          <Bug size={16} />
        </ActionIcon>
      </Tooltip>
    </>
  );
}

interface FoldButtonProps {
  collapsed: boolean;
  onCollapse: (collapsed: boolean) => void;
}

function FoldButton({ collapsed, onCollapse }: FoldButtonProps) {
  const t = useText();
  return (
    <ActionIcon
      size={28}
      aria-label={t(collapsed ? common.unfold : common.fold)}
      aria-expanded={!collapsed}
      onClick={() => {
        // Unfolding first folds the panel that is open elsewhere on the chart; folding the bar has
        // no need to.
        if (collapsed) foldOpenPanel();
        onCollapse(!collapsed);
      }}
    >
      {collapsed ? <ChevronUp size={16} /> : <ChevronDown size={16} />}
    </ActionIcon>
  );
}

/** Time since the last reading from a connected server, as text; undefined while readings arrive, or without a connection. */
function useSilence(): string | undefined {
  const now = useNow(AGE_STEP_MS);
  const isConnected = useInstruments((s) => s.status === 'connected');
  const silence = useReadings(({ seenAt }) => {
    // The leading 0 covers an empty seenAt, for which the maximum would be -Infinity. Zero then
    // means that nothing has been received.
    const newestMs = Math.max(0, ...Object.values(seenAt));
    return newestMs > 0 ? ageWhenOld(newestMs, now) : undefined;
  });
  // After a lost connection, NoConnection gives the age of the last reading, so the head does not
  // repeat it.
  return isConnected ? silence : undefined;
}

/** Time of the last reading. A component of its own, because it changes every second. */
function LastUpdate() {
  const time = useReadings(({ lastUpdate }) => (lastUpdate ? timeOfDay(lastUpdate) : ''));
  return <span className={styles.soft}>{time}</span>;
}

/**
 * Ages advance in steps of five seconds, even if no reading arrives to cause a render.
 */
const AGE_STEP_MS = 5000;

/** Says why there are no readings, and has a button that opens the demonstrations. */
function NoConnection() {
  const t = useText();
  const now = useNow(AGE_STEP_MS);
  const status = useInstruments((s) => s.status);
  const configured = useSignalK((s) => s.configured);
  const isLocked = useSignalK((s) => s.error === LOGIN_NEEDED);
  const newestMs = useReadings(({ seenAt }) => Math.max(0, ...Object.values(seenAt)));
  const isConnecting = status === 'connecting';
  // The first matching reason wins, from the setup to the network: not configured, login needed,
  // age of the last reading, and last the address. The address is thus named only if no reading
  // has ever been seen.
  const note = () => {
    if (!configured) return t(instruments.notConfigured);
    if (isLocked) return t(instruments.loginNeeded);
    // The clock ticks every five seconds, so a reading can be newer than now. One that came 3 s
    // after the last tick would have an age of -3 s, which is raised to 0.
    if (newestMs > 0) return t(instruments.lastReceived, { age: formatAge(Math.max(0, now - newestMs)) });
    const address = getSignalKEndpoint().trim();
    const isBlocked = location.protocol === 'https:' && !/^(https|wss):/.test(address);
    return isConnecting ? '' : t(isBlocked ? instruments.blocked : instruments.noServer, { address });
  };
  return (
    <div className={styles.noConnection} role="status">
      <StateMark condition={CONDITIONS[status]}>
        <strong>{t(isConnecting ? instruments.connecting : instruments.disconnected)}</strong>
      </StateMark>
      <Tooltip content={note()} position="top">
        <span className={styles.soft}>{note()}</span>
      </Tooltip>
      {!isConnecting && (
        <Button size="compact-sm" onClick={toggleSimulationPanel}>
          {t(instruments.enableDebug)}
        </Button>
      )}
    </div>
  );
}
