import { create } from 'zustand';
import { DETECTION_SERVER_PORT, type ShipDetectionStatus } from '../../../common/shipDetection';
import { desktopBridge } from '../../core/net/desktopBridge';

/** Null on the web, where the sailor sees to the program himself. */
export const detectionHost = () => desktopBridge()?.shipDetection ?? null;

interface DetectionProgram {
  /** Null on the web. */
  status: ShipDetectionStatus | null;
  /** Where it answers. */
  endpoint: string;
}

export const useDetectionProgram = create<DetectionProgram>()(() => ({
  status: null,
  endpoint: `http://127.0.0.1:${DETECTION_SERVER_PORT}`,
}));

/** Its port may be another one after each start. */
async function tell(status: ShipDetectionStatus) {
  const endpoint = await detectionHost()?.getEndpoint();
  useDetectionProgram.setState({ status, ...(endpoint && { endpoint }) });
}

/** Subscribes to the detection program's status. Returns the unsubscribe function. */
export function openDetectionProgram(): () => void {
  const host = detectionHost();
  if (!host) return () => {};
  host
    .getStatus()
    .then(tell)
    .catch(() => {});
  return host.onStatusChanged((status) => void tell(status).catch(() => {}));
}

/** Resolves when it runs, has failed, or can't start because it isn't installed. */
export async function startDetectionProgram(): Promise<void> {
  await detectionHost()
    ?.start()
    .then(tell)
    .catch(() => {});
}

/** Fetches what is missing, and starts it. */
export const installDetectionProgram = () =>
  void detectionHost()
    ?.install()
    .catch(() => {});

/** Also breaks off an installation. */
export const stopDetectionProgram = () =>
  void detectionHost()
    ?.stop()
    .catch(() => {});
