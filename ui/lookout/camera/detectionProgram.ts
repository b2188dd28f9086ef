import { create } from 'zustand';
import { DETECTION_SERVER_PORT, type ShipDetectionStatus } from '../../../common/shipDetection';
import { desktopBridge } from '../../core/net/desktopBridge';

/** The host's control of the detection program; null on the web, where the sailor starts it himself. */
export const detectionHost = () => desktopBridge()?.shipDetection ?? null;

interface DetectionProgram {
  /** Null on the web. */
  status: ShipDetectionStatus | null;
  /** Base address of its endpoints. */
  endpoint: string;
}

/** The program that looks for ships in the camera's images. */
export const useDetectionProgram = create<DetectionProgram>()(() => ({
  status: null,
  endpoint: `http://127.0.0.1:${DETECTION_SERVER_PORT}`,
}));

/** Stores the status, and the endpoint with it, because the port can change at each start. */
async function update(status: ShipDetectionStatus) {
  const endpoint = await detectionHost()?.getEndpoint();
  useDetectionProgram.setState({ status, ...(endpoint && { endpoint }) });
}

/** Subscribes to the detection program's status. Returns the unsubscribe function. */
export function openDetectionProgram(): () => void {
  const host = detectionHost();
  if (!host) return () => {};
  host
    .getStatus()
    .then(update)
    .catch(() => {});
  return host.onStatusChanged((status) => {
    update(status).catch(() => {});
  });
}

/** Starts the program. Resolves when it runs, has failed, or can't start because it isn't installed. */
export async function startDetectionProgram(): Promise<void> {
  await detectionHost()
    ?.start()
    .then(update)
    .catch(() => {});
}

/** Downloads the program's packages and model, and starts it. */
export function installDetectionProgram() {
  detectionHost()
    ?.install()
    .catch(() => {});
}

/** Stops the program, or cancels its installation. */
export function stopDetectionProgram() {
  detectionHost()
    ?.stop()
    .catch(() => {});
}
