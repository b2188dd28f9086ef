import { setTimeout as pause } from 'node:timers/promises';
import { type CameraFault, FRESH_MS } from '../../../common/shipDetection';

export interface TimedImage {
  jpeg: Buffer;
  timeMs: number;
}

/** Reads images from a camera until the connection ends. Resolves with the reason for the end. */
export type ReadImages = (onImage: (jpeg: Buffer) => void, signal: AbortSignal) => Promise<CameraFault>;

/** Faults that only the sailor can mend. Retries could also lock him out: cameras allow only a few wrong passwords. */
const FAULTS_WITHOUT_RETRY: readonly CameraFault[] = ['ffmpegMissing', 'passwordNeeded', 'passwordWrong'];
const RETRY_DELAY_MS = 3000;

/** Holds the newest image of a camera. Reconnects when the connection ends, unless only the sailor can mend the fault. */
export class CameraFeed {
  image: TimedImage | null = null;
  fault: CameraFault | null = null;
  private readonly cancel = new AbortController();
  private readonly listeners = new Set<() => void>();

  constructor(read: ReadImages) {
    void this.run(read);
  }

  get isFresh(): boolean {
    return this.image !== null && Date.now() - this.image.timeMs <= FRESH_MS;
  }

  get isClosed(): boolean {
    return this.cancel.signal.aborted;
  }

  /** Resolves at the next image or fault, or when the signal is aborted. */
  next(signal: AbortSignal): Promise<void> {
    return new Promise((resolve) => {
      const finish = () => {
        this.listeners.delete(finish);
        signal.removeEventListener('abort', finish);
        resolve();
      };
      this.listeners.add(finish);
      signal.addEventListener('abort', finish);
      if (signal.aborted) finish();
    });
  }

  close(): void {
    this.cancel.abort();
    this.notify();
  }

  private notify(): void {
    for (const listener of [...this.listeners]) listener();
  }

  private async run(read: ReadImages): Promise<void> {
    const { signal } = this.cancel;
    while (!signal.aborted) {
      const fault = await read((jpeg) => {
        if (this.image?.jpeg.equals(jpeg)) return; // the camera hangs: two real images always differ by noise
        this.image = { jpeg, timeMs: Date.now() };
        this.fault = null;
        this.notify();
      }, signal);
      if (signal.aborted) return;
      this.fault = fault;
      this.notify();
      if (FAULTS_WITHOUT_RETRY.includes(fault)) return;
      await pause(RETRY_DELAY_MS, undefined, { signal }).catch(() => {});
    }
  }
}
