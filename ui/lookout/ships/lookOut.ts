import * as v from 'valibot';
import type { CameraConfig } from '../../../common/shipDetection';
import { onChangeOf } from '../../core/kit/reportFaults';
import { setOverlay } from '../../core/session/overlays';
import { reportProblem, useProblems } from '../../core/store/problems';
import { storedValue } from '../../core/store/storedValue';
import { useAisFeeds } from '../../traffic/ais/useAisFeeds';
import { keepCamera, withoutSecrets } from '../camera/cameraConfig';
import { openDetectionProgram, startDetectionProgram, useDetectionProgram } from '../camera/detectionProgram';
import { type CameraResult, sendCameraConfig, setShipDetectionEnabled } from '../camera/detectionService';
import { shipDetection as texts } from '../lookoutTexts';
import { checkCamera } from './checkCamera';
import { lookoutState } from './lookoutState';
import { searchShips } from './searchShips';
import { DEMONSTRATED_ANGLE_DEG, useShipDetections } from './useShipDetections';

/** Creates a loop that can be switched on and off. It runs `work` repeatedly, pausing between runs. */
function createLoop(work: (signal: AbortSignal) => Promise<void>, pauseMs: number) {
  let run: AbortController | null = null;
  let timer: ReturnType<typeof setTimeout> | undefined;
  async function repeat(signal: AbortSignal) {
    await work(signal);
    if (!signal.aborted) timer = setTimeout(repeat, pauseMs, signal);
  }
  return {
    switchOn() {
      if (run) return;
      run = new AbortController();
      void repeat(run.signal);
    },
    switchOff() {
      run?.abort();
      clearTimeout(timer);
      run = null;
    },
  };
}

const healthChecks = createLoop((signal) => checkCamera(signal, () => setRunning(true)), 3000);
const shipSearches = createLoop(searchShips, 800);

/** Switches the ship searches on while the lookout is on, and the health checks also while `watchCamera` is active. */
function updateLoops() {
  const { running } = useShipDetections.getState();
  if (running || lookoutState.getState().cameraWatchers > 0) healthChecks.switchOn();
  else {
    healthChecks.switchOff();
    useShipDetections.setState({ health: undefined });
  }
  if (running) shipSearches.switchOn();
  else {
    shipSearches.switchOff();
    useShipDetections.setState({ sight: null });
  }
}

/** Keeps `health` up to date until the returned clean-up is called. */
export function watchCamera(): () => void {
  const changeWatchers = (change: number) => {
    lookoutState.setState(({ cameraWatchers }) => ({ cameraWatchers: cameraWatchers + change }));
    updateLoops();
  };
  changeWatchers(1);
  return () => changeWatchers(-1);
}

function setRunning(running: boolean) {
  useShipDetections.setState({ running });
  useAisFeeds.setState({ isNeededByCamera: running });
  updateLoops();
}

/**
 * Whether the lookout was on when Brivanta ended. After a restart the lookout stays off, because the detection program uses
 * much of the computer's power. A message tells the sailor that it is off.
 */
const wasLeftOn = storedValue('brivanta-ship-detection-on', v.boolean(), false);

/** Switches the lookout off when the detection program has ended, with Brivanta or by the sailor in the settings. */
function endWithProgram() {
  useShipDetections.setState({ demonstration: null });
  if (useShipDetections.getState().running) setRunning(false);
  lookoutState.setState({ reportedReason: null });
  if (!wasLeftOn.read()) return;
  wasLeftOn.write(false);
  reportProblem({ id: 'lookout', text: texts.offSinceStart });
}

/** Switches the lookout on: starts the detection program and shows the chart layer with the ships. */
export async function startLookout(): Promise<void> {
  lookoutState.setState({ startedAt: Date.now(), isRunningSettled: true }); // `running` is up to date from now on
  useShipDetections.setState({ darkCount: 0 });
  wasLeftOn.write(useShipDetections.getState().demonstration === null);
  useProblems.getState().putAway('lookout');
  setOverlay('showShipDetection', true);
  await startDetectionProgram();
  setRunning(true);
  await setShipDetectionEnabled(true);
}

/** Switches the lookout off. The detection program keeps running and still shows the camera's image. */
export function stopLookout() {
  useShipDetections.setState({ demonstration: null });
  wasLeftOn.write(false);
  setOverlay('showShipDetection', false);
  setRunning(false);
  useProblems.getState().putAway('lookout');
  lookoutState.setState({ reportedReason: null });
  void setShipDetectionEnabled(false);
}

/** Connects a camera. Saves its settings, without the password, once the first image has arrived. */
export async function connectCamera(typed: Omit<CameraConfig, 'detectionInterval'>): Promise<CameraResult> {
  await startDetectionProgram();
  const config = withoutSecrets(typed);
  const result = await sendCameraConfig(config);
  if (result.isAccepted) {
    const { password, ...camera } = config;
    keepCamera(camera);
    useShipDetections.setState({ camera, demonstration: null });
  }
  return result;
}

/** Starts a demonstration: a drawn image replaces the camera's. */
export async function demonstrate(picture: string): Promise<void> {
  const { demonstration, running } = useShipDetections.getState();
  if (!demonstration) lookoutState.setState({ ranBeforeDemonstration: running });
  useShipDetections.setState({ demonstration: picture });
  if (!running) await startLookout();
  await sendCameraConfig({ host: picture, viewAngleDeg: DEMONSTRATED_ANGLE_DEG });
}

/** Ends the demonstration. The lookout continues with the sailor's own camera if it was on before. */
export function endDemonstration() {
  if (lookoutState.getState().ranBeforeDemonstration) useShipDetections.setState({ demonstration: null });
  else stopLookout();
}

/**
 * Subscribes to the detection program's status. The program may already run when the page is reloaded. Returns the clean-up.
 */
export function openLookout(): () => void {
  const closeProgram = openDetectionProgram();
  let stopWatching: (() => void) | null = null;
  const unsubscribe = onChangeOf(useDetectionProgram, ({ status }) => {
    if (status?.state === 'running') stopWatching ??= watchCamera();
    else {
      stopWatching?.();
      stopWatching = null;
    }
    if (status?.state === 'stopped') endWithProgram();
  });
  return () => {
    closeProgram();
    unsubscribe();
    stopWatching?.();
    if (useShipDetections.getState().running) setRunning(false);
  };
}
