import { setTimeout as pause } from 'node:timers/promises';
import { type Words, wordsOf } from '../common/fault';
import type { ServiceMessage } from '../common/servicesRegistry';
import { UnexpectedExit } from './childProgram';

export interface ServiceStatus {
  state: string;
  message: ServiceMessage;
}

/** The status of a service that has opened, and how to stop it. Its state is "running" unless another is given. */
export type Opened<Status extends ServiceStatus> = Omit<Status, 'state'> &
  Partial<Pick<Status, 'state'>> & {
    stop?: () => void | Promise<void>;
    /** Resolves when the service has ended, also after `stop`. */
    ended?: Promise<UnexpectedExit>;
  };

/** A service that crashes is restarted this many times, each time after a longer pause. */
const RESTARTS = 3;
/** After this uptime the restarts are counted from zero again. */
const STABLE_MS = 10 * 60_000;

/**
 * Base class of the local services. A subclass implements `open`. This class runs one start at a time, keeps the status,
 * turns errors into the state "error", and restarts a service that crashes.
 */
export abstract class Supervisor<Status extends ServiceStatus = ServiceStatus> {
  private readonly subscribers: ((status: Status) => void)[] = [];
  private readonly name: string;
  private status: Status;
  private starting: Promise<void> | null = null;
  private cancel = new AbortController();
  private close: (() => void | Promise<void>) | undefined;
  private closing: Promise<void> = Promise.resolve();
  protected restartPauseMs = 2000;
  private restarts = 0;

  /** `name` is the prefix of the service's lines in the log. */
  constructor(name: string, status: Status) {
    this.name = name;
    this.status = status;
  }

  /** Starts the service, or throws. The signal is aborted when the service is stopped meanwhile. */
  protected abstract open(signal: AbortSignal): Promise<Opened<Status>>;

  protected stoppedMessage(): ServiceMessage {
    return ['Stopped', 'Arrêté'];
  }

  protected failureMessage(reason: Words): ServiceMessage {
    return reason;
  }

  getStatus(): Status {
    return { ...this.status };
  }

  onStatusChange(callback: (status: Status) => void): void {
    this.subscribers.push(callback);
  }

  protected setStatus(status: Status): void {
    this.status = { ...status };
    for (const subscriber of this.subscribers) subscriber(this.status);
  }

  /** Resolves when the service runs or has failed, and never rejects. A call during a start waits for that start. */
  start(): Promise<void> {
    if (this.starting && this.cancel.signal.aborted) return this.starting.then(() => this.start());
    if (!this.starting) {
      if (this.close && this.status.state === 'running') return Promise.resolve();
      this.restarts = 0;
    }
    return this.begin(() => this.run());
  }

  /** Stops the service. Its state is `stopped` at once; the promise resolves when the service has ended. */
  async stop(): Promise<void> {
    this.cancel.abort();
    this.setStatus({ state: 'stopped', message: this.stoppedMessage() } as Status);
    await this.starting;
    await this.release();
  }

  async restart(): Promise<void> {
    await this.stop();
    await this.start();
  }

  /** Begins a start, unless one is in progress already. Resolves when the current start has ended. */
  private begin(run: () => Promise<void>): Promise<void> {
    this.starting ??= run().finally(() => {
      this.starting = null;
    });
    return this.starting;
  }

  private async run(): Promise<void> {
    this.cancel.abort(); // the end of an earlier run must not restart the service
    this.cancel = new AbortController();
    const { signal } = this.cancel;
    await this.release(); // stops what is left of an earlier run
    if (signal.aborted) return;
    try {
      const { stop, ended, ...status } = await this.open(signal);
      this.close = stop;
      if (signal.aborted) return;
      this.setStatus({ state: 'running', ...status } as unknown as Status);
      const openedMs = performance.now();
      void ended?.then(async (end) => {
        await this.starting;
        if (signal.aborted) return;
        if (performance.now() - openedMs > STABLE_MS) this.restarts = 0;
        await this.begin(() => this.runAgain(end, signal));
      });
    } catch (error) {
      if (signal.aborted) return;
      if (error instanceof UnexpectedExit) await this.runAgain(error, signal);
      else this.fail(error);
    }
  }

  private async runAgain(end: UnexpectedExit, signal: AbortSignal): Promise<void> {
    if (this.restarts === RESTARTS) return this.fail(end);
    this.restarts++;
    console.error(`[${this.name}] Ended, and is started again:`, end.message);
    this.setStatus({ state: 'starting', message: this.failureMessage(wordsOf(end)) } as Status);
    await pause(this.restartPauseMs * this.restarts, undefined, { signal }).catch(() => {}); // stopped meanwhile
    if (!signal.aborted) await this.run();
  }

  private fail(error: unknown): void {
    const reason = wordsOf(error);
    console.error(`[${this.name}] Start failed:`, reason[0]);
    this.setStatus({ state: 'error', message: this.failureMessage(reason) } as Status);
  }

  /** Stops what `open` has started, if that isn't stopped yet. Never rejects. */
  private release(): Promise<void> {
    const close = this.close;
    this.close = undefined;
    if (close) {
      this.closing = this.closing.then(close).catch((error: unknown) => {
        console.error(`[${this.name}] Stop failed:`, error);
      });
    }
    return this.closing;
  }
}
