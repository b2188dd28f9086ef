import { create } from 'zustand';
import type { ShipDetectionStatus } from '../../../common/shipDetection';
import { desktopBridge } from '../../core/net/desktopBridge';

interface DetectionHost {
  getStatus(): Promise<ShipDetectionStatus>;
  start(): Promise<ShipDetectionStatus>;
  install(): Promise<unknown>;
  getEndpoint(): Promise<string | null>;
  onStatusChanged(listener: (status: ShipDetectionStatus) => void): () => void;
}

/** Null on the web, where the sailor sees to the program himself. */
export const detectionHost = (): DetectionHost | null =>
  (desktopBridge() as { shipDetection?: DetectionHost } | null)?.shipDetection ?? null;

/** Null on the web. */
export const useDetectionProgram = create<{ status: ShipDetectionStatus | null }>()(() => ({ status: null }));

const tell = (status: ShipDetectionStatus) => useDetectionProgram.setState({ status });

/** Follows it until the answer is called. */
export function openDetectionProgram(): () => void {
  const host = detectionHost();
  if (!host) return () => {};
  host.getStatus().then(tell, () => {});
  return host.onStatusChanged(tell);
}

/** Resolves when it runs, has failed, or can't start because it isn't installed. */
export async function startDetectionProgram(): Promise<void> {
  await detectionHost()
    ?.start()
    .then(tell, () => {});
}

/** Fetches what is missing, and starts it. */
export const installDetectionProgram = () =>
  void detectionHost()
    ?.install()
    .catch(() => {});
