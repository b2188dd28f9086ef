import { messageOf } from '../common/messageOf';

export interface ServiceStatus {
  state: string;
  /** An English sentence for people. */
  message: string;
}

/** What an opened service says of itself, and how it ends. Its state is "running" unless it names another. */
export type Opened<Status extends ServiceStatus> = Omit<Status, 'state'> &
  Partial<Pick<Status, 'state'>> & { stop?: () => void | Promise<void> };

/**
 * Runs one local service. A subclass says how it opens; this class sees to the rest: one start at a time, a status
 * record that is replaced and never edited, and failures that end up in it instead of at the caller.
 */
export abstract class Supervisor<Status extends ServiceStatus = ServiceStatus> {
  private readonly subscribers: ((status: Status) => void)[] = [];
  private readonly name: string;
  private status: Status;
  private starting: Promise<void> | null = null;
  private cancel = new AbortController();
  private close: (() => void | Promise<void>) | undefined;
  private closing: Promise<void> = Promise.resolve();

  /** The name stands in brackets before the service's lines in the log. */
  constructor(name: string, status: Status) {
    this.name = name;
    this.status = status;
  }

  /** Opens the service. What it throws becomes an `error` record; a raised signal means that nobody waits any more. */
  protected abstract open(signal: AbortSignal): Promise<Opened<Status>>;

  protected stoppedMessage(): string {
    return 'Stopped';
  }

  protected failureMessage(reason: string): string {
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

  /** Completes when the service runs or has failed; never rejects. A second call joins the first. */
  start(): Promise<void> {
    if (this.starting && this.cancel.signal.aborted) return this.starting.then(() => this.start());
    this.starting ??= this.run().finally(() => {
      this.starting = null;
    });
    return this.starting;
  }

  /** The state is `stopped` at once; completes when nothing of the service is left. */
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

  private async run(): Promise<void> {
    if (this.close && this.status.state === 'running') return;
    this.cancel = new AbortController();
    const { signal } = this.cancel;
    await this.release(); // what an earlier, failed start has left
    if (signal.aborted) return;
    try {
      const { stop, ...status } = await this.open(signal);
      this.close = stop;
      if (signal.aborted) return;
      this.setStatus({ state: 'running', ...status } as unknown as Status);
    } catch (error) {
      if (signal.aborted) return;
      const reason = messageOf(error);
      console.error(`[${this.name}] Start failed:`, reason);
      this.setStatus({ state: 'error', message: this.failureMessage(reason) } as Status);
    }
  }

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
