import { type Blind, DEMONSTRATION, type DetectionHealth } from '../../../common/shipDetection';
import type { Text } from '../../core/i18n/texts';
import { reportProblem, useProblems } from '../../core/store/problems';
import { sendCameraConfig, setShipDetectionEnabled, shipDetectionHealth } from '../camera/detectionService';
import { shipDetection as texts } from '../lookoutTexts';
import { lookoutState } from './lookoutState';
import { useShipDetections } from './useShipDetections';

/**
 * Requests the state of the detection program, and sends a restarted program its settings again. Calls `onRunning` if the
 * program is still searching for ships after a reload of the page.
 */
export async function checkCamera(signal: AbortSignal, onRunning: () => void): Promise<void> {
  const health = await shipDetectionHealth();
  if (signal.aborted) return;
  const { camera, demonstration } = useShipDetections.getState();
  const lacksCamera = health?.blind === 'noCamera';
  const isConnecting = lacksCamera && (camera || demonstration);
  useShipDetections.setState({ health: isConnecting ? { ...health, blind: 'connecting' } : health });
  reportBlindness(health);
  if (!health) return;
  if (!lookoutState.getState().isRunningSettled && health.enabled) onRunning();
  lookoutState.setState({ isRunningSettled: true });

  const { running } = useShipDetections.getState();
  if (running && !health.enabled) void setShipDetectionEnabled(true);
  // After a reload of the page the program may still run a demonstration. Which one it is isn't known any more.
  if (running && health.isDemonstration && !camera && !demonstration)
    useShipDetections.setState({ demonstration: DEMONSTRATION });
  const needsConfig = camera && !demonstration && (lacksCamera || health.isDemonstration);
  if (!needsConfig || lookoutState.getState().isSendingConfig) return;
  lookoutState.setState({ isSendingConfig: true });
  void sendCameraConfig(camera).finally(() => lookoutState.setState({ isSendingConfig: false }));
}

const BLIND_MESSAGES: Record<Blind, Text | null> = {
  off: null,
  noCamera: texts.lost,
  connecting: texts.lost,
  lost: texts.lost,
  dark: texts.tooDark,
  noHorizon: texts.noHorizon,
  starting: texts.notReady,
};
/** Time that a camera or the detector has to start before a message says that the lookout sees nothing. */
const START_UP_MS = 15_000;
const START_UP_STATES: readonly unknown[] = ['noCamera', 'connecting', 'starting'];

/**
 * Shows a message over the whole window when the running lookout can't see any more, because the sailor relies on it with any
 * tab open.
 */
function reportBlindness(health: DetectionHealth | null) {
  const now = Date.now();
  const { running } = useShipDetections.getState();
  const blindReason = health ? health.blind : 'connecting';
  if (!blindReason || !running) lookoutState.setState({ lastSeeingAt: now });
  const { lastSeeingAt, startedAt, reportedReason } = lookoutState.getState();
  const isStartingUp =
    START_UP_STATES.includes(blindReason) && now - Math.max(lastSeeingAt, startedAt) < START_UP_MS;
  const text = blindReason && running && !isStartingUp ? BLIND_MESSAGES[blindReason] : null;
  if (text === reportedReason) return;
  lookoutState.setState({ reportedReason: text });
  if (text) reportProblem({ id: 'lookout', text });
  else useProblems.getState().putAway('lookout');
}
