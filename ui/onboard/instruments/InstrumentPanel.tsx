import { ActionIcon, Button } from '@mantine/core';
import { Bug, ChevronDown, ChevronUp, X } from 'lucide-react';
import { type KeyboardEvent, memo, type ReactNode, useEffect, useRef, useState } from 'react';
import { useText } from '../../core/i18n/texts';
import { StateMark } from '../../core/kit/signals';
import { Tooltip } from '../../core/kit/Tooltip';
import { common } from '../../core/kit/texts';
import { mantineColors } from '../../core/kit/theme';
import { useNow } from '../../core/kit/useNow';
import { readSetting, SETTINGS_STORAGE_KEYS } from '../../core/settings/settings';
import { SignalKAutopilotControlMemo } from '../autopilot/SignalKAutopilotControl';
import { type RouteToSend, useSignalKAutopilot } from '../autopilot/useSignalKAutopilot';
import { PypilotInstrument } from '../pypilot/PypilotInstrument';
import { openPypilot } from '../pypilot/usePypilot';
import type { StreamStatus } from '../signalk/connectSignalK';
import type { InstrumentSnapshot } from '../signalk/instrumentSnapshot';
import { type Ages, depthPath, formatAge, NO_AGES, oldReadings } from '../signalk/readingAge';
import { instruments } from '../texts';
import { BatteriesInstrumentMemo } from './BatteriesInstrument';
import { DepthInstrumentMemo } from './DepthInstrument';
import { EnvironmentInstrumentMemo } from './EnvironmentInstrument';
import styles from './instruments.module.css';
import { NavigationInstrumentMemo } from './NavigationInstrument';
import { TanksInstrumentMemo } from './TanksInstrument';
import { WindInstrumentMemo } from './WindInstrument';

interface InstrumentPanelProps {
  data: InstrumentSnapshot | null;
  status: StreamStatus;
  configured: boolean;
  /** A demonstration runs: nothing here reaches the boat. */
  debugMode: boolean;
  onClose: () => void;
  onToggleDebug: () => void;
  /** Where the boat's server takes commands; null during a demonstration. */
  httpUrl: string | null;
  /** Of the active route. */
  waypoints: RouteToSend;
}

const NO_COMMAND = () => undefined;

/** The boat's instruments, in a bar below the chart. */
export function InstrumentPanel(props: InstrumentPanelProps) {
  const { data, status, debugMode } = props;
  const t = useText();
  const now = useNow(AGE_STEP_MS);
  const [collapsed, setCollapsed] = useState(false);
  usePypilotOnBoard(!debugMode);
  // Here, and not with its card: what became of a command is told also after the connection was lost and found.
  const autopilot = useSignalKAutopilot(props.httpUrl);
  return (
    <section
      className={`${styles.bar} face`}
      style={mantineColors}
      aria-label={t(instruments.title)}
      onKeyDownCapture={pressOnce}
    >
      <Head
        title={data?.serverName ?? t(instruments.title)}
        time={data?.lastUpdate ? timeOfDay(data.lastUpdate) : ''}
        status={status}
        debugMode={debugMode}
        collapsed={collapsed}
        onCollapse={setCollapsed}
        onClose={props.onClose}
        onToggleDebug={props.onToggleDebug}
      />
      {!collapsed && (
        <div className={styles.body}>
          {data && status === 'connected' ? (
            <Cards {...props} data={data} now={now} autopilot={autopilot} />
          ) : (
            <NoConnection {...props} now={now} />
          )}
          {/* It has a connection of its own: the loss of the other must not keep a sailor from the helm. */}
          <div className={styles.helm}>
            <PypilotInstrument simulated={debugMode} />
          </div>
        </div>
      )}
    </section>
  );
}

/** A key that is held down presses its button again and again: "+10" would turn the boat round. */
function pressOnce(event: KeyboardEvent) {
  if (event.repeat && event.key === 'Enter') event.preventDefault();
}

const AGE_STEP_MS = 5000;

function usePypilotOnBoard(wanted: boolean) {
  useEffect(() => (wanted ? openPypilot() : undefined), [wanted]);
}

/** "23:41:07" on the clock of this computer. */
const timeOfDay = (timestamp: string) => new Date(timestamp).toTimeString().slice(0, 8);

interface HeadProps extends Pick<InstrumentPanelProps, 'status' | 'debugMode' | 'onClose' | 'onToggleDebug'> {
  title: string;
  time: string;
  collapsed: boolean;
  onCollapse: (collapsed: boolean) => void;
}

/** Drawn anew once a second, not at every message of the stream. */
const Head = memo(({ title, time, status, debugMode, collapsed, ...actions }: HeadProps) => {
  const t = useText();
  const condition = {
    connected: 'connected',
    connecting: 'starting',
    disconnected: 'off',
    error: 'failed',
  } as const;
  return (
    <header className={styles.head}>
      <StateMark condition={debugMode ? 'warning' : condition[status]}>
        <strong className={debugMode ? styles.simulated : undefined}>{title}</strong>
      </StateMark>
      <span className={styles.soft}>{time}</span>
      <span className={styles.gap} />
      <Tooltip content={t(instruments.debug)} position="top">
        <ActionIcon
          size={28}
          aria-label={t(instruments.debug)}
          aria-pressed={debugMode}
          className={debugMode ? styles.chosen : undefined}
          onClick={actions.onToggleDebug}
        >
          <Bug size={16} />
        </ActionIcon>
      </Tooltip>
      <ActionIcon
        size={28}
        aria-label={t(collapsed ? common.unfold : common.fold)}
        aria-expanded={!collapsed}
        onClick={() => actions.onCollapse(!collapsed)}
      >
        {collapsed ? <ChevronUp size={16} /> : <ChevronDown size={16} />}
      </ActionIcon>
      <Tooltip content={t(instruments.clickMapToClose)} position="top">
        <ActionIcon size={28} aria-label={t(instruments.clickMapToClose)} onClick={actions.onClose}>
          <X size={16} />
        </ActionIcon>
      </Tooltip>
    </header>
  );
});

type CardsProps = InstrumentPanelProps & {
  data: InstrumentSnapshot;
  now: number;
  autopilot: ReturnType<typeof useSignalKAutopilot>;
};

/** Each card takes only its own values, so that it is drawn anew only when they change. */
function Cards({ data, now, debugMode, autopilot, waypoints }: CardsProps) {
  const { navigation, environment, steering, batteries, tanks, seenAt } = data;
  const ages = useAges(seenAt, now);
  const { available, pending, lastResult, commands } = autopilot;
  return (
    <>
      <WindInstrumentMemo wind={environment.wind} ages={ages} />
      <NavigationInstrumentMemo navigation={navigation} ages={ages} />
      <DepthInstrumentMemo depth={environment.depth} keelDepth={keelDepth()} age={ages[depthPath(seenAt)]} />
      <EnvironmentInstrumentMemo
        outsidePressure={environment.outsidePressure}
        waterTemperature={environment.waterTemperature}
        outsideTemperature={environment.outsideTemperature}
        ages={ages}
      />
      <BatteriesInstrumentMemo batteries={batteries} ages={ages} />
      <TanksInstrumentMemo tanks={tanks} ages={ages} />
      {debugMode ? (
        <SignalKAutopilotControlMemo
          key="demonstration"
          simulated
          steering={steering}
          headingTrue={navigation.headingTrue}
          available
          pending={false}
          lastResult={null}
          waypoints={waypoints}
          onEngage={NO_COMMAND}
          onDisengage={NO_COMMAND}
          onSetHeading={NO_COMMAND}
          onSetWindAngle={NO_COMMAND}
          onSendRoute={NO_COMMAND}
        />
      ) : (
        <SignalKAutopilotControlMemo
          key="boat"
          steering={steering}
          headingTrue={navigation.headingTrue}
          available={available}
          pending={pending}
          lastResult={lastResult}
          waypoints={waypoints}
          onEngage={commands.engageAutopilot}
          onDisengage={commands.disengageAutopilot}
          onSetHeading={commands.setHeading}
          onSetWindAngle={commands.setWindAngle}
          onSendRoute={commands.sendRoute}
        />
      )}
    </>
  );
}

/** The ages in words; the same record until one of them changes. */
function useAges(seenAt: InstrumentSnapshot['seenAt'], now: number): Ages {
  const last = useRef(NO_AGES);
  const ages = oldReadings(seenAt, now);
  if (ages !== last.current && JSON.stringify(ages) !== JSON.stringify(last.current)) last.current = ages;
  return last.current;
}

const DEFAULT_KEEL_DEPTH_M = 1.5;

function keelDepth(): number {
  const metres = Number.parseFloat(readSetting(SETTINGS_STORAGE_KEYS.keelDepth, ''));
  return Number.isFinite(metres) && metres > 0 ? metres : DEFAULT_KEEL_DEPTH_M;
}

function NoConnection({
  data,
  status,
  configured,
  now,
  onToggleDebug,
}: InstrumentPanelProps & { now: number }) {
  const t = useText();
  const heard = Math.max(0, ...Object.values(data?.seenAt ?? {}));
  const note: ReactNode = !configured
    ? t(instruments.notConfigured)
    : heard > 0 && t(instruments.lastHeard, { age: formatAge(Math.max(0, now - heard)) });
  return (
    <div className={styles.noConnection} role="status">
      <strong>{t(status === 'connecting' ? instruments.connecting : instruments.disconnected)}</strong>
      <span className={styles.soft}>{note}</span>
      {status !== 'connecting' && <Button onClick={onToggleDebug}>{t(instruments.enableDebug)}</Button>}
    </div>
  );
}
