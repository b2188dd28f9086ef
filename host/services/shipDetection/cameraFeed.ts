import { setTimeout as pause } from 'node:timers/promises';
import { type CameraFault, FRESH_MS } from '../../../common/shipDetection';

export interface TimedPicture {
  jpeg: Buffer;
  at: number;
}

/** Reads pictures until there are no more, and resolves with the reason. */
export type ReadPictures = (onPicture: (jpeg: Buffer) => void, signal: AbortSignal) => Promise<CameraFault>;

/** These need the sailor. Cameras also lock out who tries a wrong password again and again. */
const FINAL: readonly CameraFault[] = ['ffmpegMissing', 'passwordNeeded', 'passwordWrong'];
const PAUSE_MS = 3000;

/** The newest picture of a camera, which is asked again whenever it breaks off. */
export class CameraFeed {
  picture: TimedPicture | null = null;
  fault: CameraFault | null = null;
  private readonly cancel = new AbortController();
  private readonly listeners = new Set<() => void>();

  constructor(read: ReadPictures) {
    void this.run(read);
  }

  get isFresh(): boolean {
    return this.picture !== null && Date.now() - this.picture.at <= FRESH_MS;
  }

  get isClosed(): boolean {
    return this.cancel.signal.aborted;
  }

  /** Resolves at the next picture or fault, or when the signal is aborted. */
  next(signal: AbortSignal): Promise<void> {
    return new Promise((resolve) => {
      const done = () => {
        this.listeners.delete(done);
        signal.removeEventListener('abort', done);
        resolve();
      };
      this.listeners.add(done);
      signal.addEventListener('abort', done);
      if (signal.aborted) done();
    });
  }

  close(): void {
    this.cancel.abort();
    this.tell();
  }

  private tell(): void {
    for (const listener of [...this.listeners]) listener();
  }

  private async run(read: ReadPictures): Promise<void> {
    const { signal } = this.cancel;
    while (!signal.aborted) {
      const fault = await read((jpeg) => {
        if (this.picture?.jpeg.equals(jpeg)) return; // real ones differ, if only by their noise: this camera hangs
        this.picture = { jpeg, at: Date.now() };
        this.fault = null;
        this.tell();
      }, signal);
      if (signal.aborted) return;
      this.fault = fault;
      this.tell();
      if (FINAL.includes(fault)) return;
      await pause(PAUSE_MS, undefined, { signal }).catch(() => {});
    }
  }
}
