/*
 * Builds the lookout's tab from parts that read the useShipDetections store themselves, so that
 * little is handed down as props. The panel keeps just the state of the view: which form is
 * unfolded, which ship is selected and whether the radar shows. The selection ties the image, the
 * list and the radar together, as a click in either of the latter two runs through select and
 * highlights the ship in the image. Starting, stopping and demonstrating go to the functions of
 * lookOut, and their effect comes back through the store.
 */
import { Button } from '@mantine/core';
import {
  BarChart3,
  Camera,
  FlaskConical,
  Play,
  Radar,
  ScanEye,
  Settings,
  Square,
  Volume2,
} from 'lucide-react';
import { useEffect, useState } from 'react';
import { formatNumber } from '../../core/i18n/format';
import { type Text, useText } from '../../core/i18n/texts';
import { Figures } from '../../core/kit/Figures';
import { IconButton } from '../../core/kit/IconButton';
import { Empty } from '../../core/kit/phases';
import { ChoiceChip, type Condition, Notice, type Signal, StateMark } from '../../core/kit/signals';
import { CameraForm } from '../camera/CameraForm';
import { DetectorSetUp, useIsInstalled } from '../camera/DetectorSetUp';
import {
  captureShipDetectionFrame,
  fetchShipDetectionStats,
  type Stats,
  sendPtzCommand,
} from '../camera/detectionService';
import styles from '../lookout.module.css';
import {
  cameraBlindReasons,
  cameraConfig,
  cameraWindow,
  faults,
  shipDetection as texts,
} from '../lookoutTexts';
import { CameraPicture } from './CameraPicture';
import { DetectionList } from './DetectionList';
import { DetectionRadarCanvas } from './DetectionRadarCanvas';
import { formatBearing16 } from './formatBearing16';
import { demonstrate, endDemonstration, startLookout, stopLookout, watchCamera } from './lookOut';
import { useShipDetections } from './useShipDetections';

/** The tab "Detection": set-up and state of the lookout's camera, its image and the ships in it. */
export function ShipDetectionPanel() {
  const t = useText();
  // One value for both forms, so that opening one folds the other; null means that both are
  // folded.
  const [unfolded, setUnfolded] = useState<'camera' | 'demonstration' | null>(null);
  const [selected, setSelected] = useState<string | null>(null);
  const [hasRadar, setRadar] = useState(true);
  const { running, health, camera, demonstration } = useShipDetections();
  const isInstalled = useIsInstalled();
  // The function itself is the effect: it runs when the tab is mounted, and what it returns is
  // React's clean-up when the tab is left.
  useEffect(watchCamera, []);
  const toggle = (part: typeof unfolded) => setUnfolded(part === unfolded ? null : part);
  // Unlike toggle, this leaves a form that is already open unfolded, so the buttons in the notice
  // and the list can't close it by accident.
  const openCameraForm = () => setUnfolded('camera');
  // A demonstration counts as a camera, so the start button, the notices and the image work
  // without a configured one.
  const hasCamera = camera !== null || demonstration !== null;
  /** Selects a ship, or deselects the selected one. A camera with a movable lens (PTZ) turns to it. */
  function select(id: string) {
    const ship = id === selected ? null : id;
    setSelected(ship);
    // Looked up by the clicked id and not by the new selection, which is null when a ship is
    // deselected. getState reads the sight at the time of the click.
    const bearing = useShipDetections
      .getState()
      .sight?.ships.find((candidate) => candidate.id === id)?.bearing;
    // The type check lets bearing 0, due north, through and stops null as well as undefined, which
    // results if the ship has left the sight. Deselecting sends the command too, with ship null.
    if (health?.ptzConnected && typeof bearing === 'number')
      void sendPtzCommand({ action: 'goto', bearing, zoom: 20, ship });
  }
  // The stop button depends on running alone, so the lookout can be switched off even if the
  // camera's settings are gone. Starting needs both a camera and an installed detector.
  return (
    <div className={styles.panel}>
      <div className={styles.head}>
        <ScanEye size={20} aria-hidden />
        {t(texts.title)}
        <LookoutState />
        <IconButton
          icon={FlaskConical}
          size={36}
          label={t(texts.debugMode)}
          aria-pressed={unfolded === 'demonstration'}
          onClick={() => toggle('demonstration')}
        />
        <IconButton
          icon={Settings}
          size={36}
          label={t(cameraWindow.configure)}
          aria-pressed={unfolded === 'camera'}
          onClick={() => toggle('camera')}
        />
      </div>
      <p className={styles.soft}>{t(texts.aid)}</p>
      <DetectorSetUp />
      {unfolded === 'demonstration' && <Demonstrations />}
      {unfolded === 'camera' && <CameraForm onDone={() => setUnfolded(null)} />}
      {!hasCamera && unfolded === null && (
        <Empty icon={Camera} action={<Button onClick={openCameraForm}>{t(cameraWindow.configure)}</Button>}>
          {t(texts.instructions)}
        </Empty>
      )}
      {running ? (
        <Button leftSection={<Square size={16} aria-hidden />} onClick={stopLookout}>
          {t(texts.stop)}
        </Button>
      ) : (
        hasCamera &&
        isInstalled && (
          <Button variant="filled" leftSection={<Play size={16} aria-hidden />} onClick={startLookout}>
            {t(texts.start)}
          </Button>
        )
      )}
      {hasCamera && <BlindNotice onPassword={openCameraForm} />}
      <DarkVesselNotice />
      {hasCamera && health?.isDemonstration && <Notice signal="warn" title={t(texts.simulated)} />}
      {hasCamera && health && health.blind !== 'noCamera' && <CameraPicture selected={selected} />}
      {running && health && <Tools hasRadar={hasRadar} onRadar={() => setRadar(!hasRadar)} />}
      <DetectionList selected={selected} onSelect={select} onAngle={openCameraForm} />
      {hasRadar && <DetectionRadarCanvas selected={selected} onSelect={select} />}
    </div>
  );
}

function LookoutState() {
  const t = useText();
  const { running, health } = useShipDetections();
  // The order of the tests matters: a stopped lookout reads as stopped whatever its health says,
  // and blind can be read only once health is known. Running with blind set to dark gives the
  // warning.
  const [condition, text]: [Condition, Text] = !running
    ? ['off', texts.stopped]
    : !health
      ? ['starting', texts.waitingServer]
      : health.blind
        ? ['warning', texts.blind]
        : ['connected', texts.running];
  return <StateMark condition={condition}>{t(text)}</StateMark>;
}

/**
 * Reasons that aren't listed here fall back to the info signal in BlindNotice.
 */
const SIGNALS: Partial<Record<string, Signal>> = { lost: 'danger', dark: 'warn' };

/** Says why the camera can't see, so that a missing list isn't mistaken for an empty sea. */
function BlindNotice({ onPassword }: { onPassword: () => void }) {
  const t = useText();
  const health = useShipDetections((s) => s.health);
  const running = useShipDetections((s) => s.running);
  const { blind: blindReason = null, fault = null } = health ?? {};
  // Before the lookout is started, a detector that reports starting is merely idle, so it is
  // treated like off. Being off deserves a notice only together with a fault: starting, not
  // running and passwordWrong gives the title noStream, the fault's text and the password button.
  const isOff = blindReason === 'off' || (blindReason === 'starting' && !running);
  if (!blindReason || (isOff && !fault)) return null;
  const asksPassword = fault === 'passwordNeeded' || fault === 'passwordWrong';
  return (
    <Notice
      signal={SIGNALS[blindReason] ?? 'info'}
      title={t(isOff ? cameraWindow.noStream : cameraBlindReasons[blindReason])}
      action={
        asksPassword && (
          <Button size="xs" onClick={onPassword}>
            {t(cameraConfig.password)}
          </Button>
        )
      }
    >
      {fault && t(faults[fault])}
    </Notice>
  );
}

/** The bearings of ships without AIS, above the camera's image, because the list of ships may be below the window's edge. */
function DarkVesselNotice() {
  const t = useText();
  const darkShips = useShipDetections((s) => s.sight)?.ships.filter(({ isDark }) => isDark) ?? [];
  if (darkShips.length === 0) return null;
  // In the order of the sight, like the count, which also includes dark ships whose bearing is
  // null.
  const bearings = darkShips.map(({ bearing }) => formatBearing16(bearing)).join(', ');
  return <Notice signal="warn" title={t(texts.darkVesselAlert, { count: darkShips.length, bearings })} />;
}

/**
 * The picture string is the argument of demonstrate and is also compared with the store's
 * demonstration to mark the chosen chip.
 */
const PICTURES = [
  { picture: 'debug://sailboat', label: texts.sailboat },
  { picture: 'debug://cargo', label: texts.cargo },
];

/** Starts and ends the demonstrations on a drawn sea. */
function Demonstrations() {
  const t = useText();
  const demonstration = useShipDetections((s) => s.demonstration);
  const isInstalled = useIsInstalled();
  return (
    <section aria-label={t(texts.debugMode)} className={styles.form}>
      <p className={styles.soft}>{t(texts.debugDescription)}</p>
      <div className={styles.tools}>
        {PICTURES.map(({ picture, label }) => (
          <ChoiceChip
            key={picture}
            chosen={picture === demonstration}
            disabled={!isInstalled}
            onChoose={() => demonstrate(picture)}
          >
            {t(label)}
          </ChoiceChip>
        ))}
        {demonstration && <Button onClick={endDemonstration}>{t(texts.debugStop)}</Button>}
      </div>
    </section>
  );
}

const NOTE_MS = 3000;
const STATS_MS = 3000;

/** Buttons to show the radar and the statistics, to save an image, and to switch the tone on. */
function Tools({ hasRadar, onRadar }: { hasRadar: boolean; onRadar: () => void }) {
  const t = useText();
  const hasSound = useShipDetections((s) => s.hasSound);
  // Lost when the lookout stops, because Tools is then unmounted; hasRadar lives in the panel and
  // survives that. Statistics is mounted only while this is true, so its polling ends when it is
  // folded.
  const [hasStats, setStats] = useState(false);
  const [note, setNote] = useState('');
  useEffect(() => {
    if (!note) return;
    // The third argument is passed to setNote, which empties the note. The clean-up stops the old
    // timer when the text changes: a different note set after 2 seconds still gets its full 3.
    const timer = setTimeout(setNote, NOTE_MS, '');
    return () => clearTimeout(timer);
  }, [note]);
  async function capture() {
    const saved = await captureShipDetectionFrame();
    setNote(saved ? t(texts.captured, { file: saved.filename, folder: saved.folder }) : t(texts.notCaptured));
  }
  return (
    <>
      <div className={styles.tools}>
        <IconButton icon={Radar} size={36} label={t(texts.radar)} aria-pressed={hasRadar} onClick={onRadar} />
        <IconButton icon={Camera} size={36} label={t(texts.capture)} onClick={capture} />
        <IconButton
          icon={Volume2}
          size={36}
          label={t(texts.sound)}
          aria-pressed={hasSound}
          onClick={() => useShipDetections.setState({ hasSound: !hasSound })}
        />
        <IconButton
          icon={BarChart3}
          size={36}
          label={t(texts.statistics)}
          aria-pressed={hasStats}
          onClick={() => setStats(!hasStats)}
        />
        <span className={styles.soft} role="status">
          {note}
        </span>
      </div>
      {hasStats && <Statistics />}
    </>
  );
}

/** Numbers of ships seen since the lookout was switched on. */
function Statistics() {
  const t = useText();
  const darkCount = useShipDetections((s) => s.darkCount);
  const [stats, setStats] = useState<Stats | null>(null);
  // The first request is sent at once, since the interval fires only after STATS_MS. Without the
  // clean-up the requests would go on after the figures are folded.
  useEffect(() => {
    const refresh = () => void fetchShipDetectionStats().then(setStats);
    refresh();
    const timer = setInterval(refresh, STATS_MS);
    return () => clearInterval(timer);
  }, []);
  // Until the first answer the total and the rate are null, not 0, so that missing numbers differ
  // from no ships. The dark count comes from the store and doesn't wait for the request.
  return (
    <Figures
      figures={[
        { label: t(texts.total), value: stats?.totalDetections ?? null },
        { label: t(texts.darkTotal), value: darkCount },
        { label: t(texts.perMinute), value: stats && formatNumber(stats.avgDetectionsPerMinute, 1) },
      ]}
    />
  );
}
