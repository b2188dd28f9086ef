import type { Readable, Writable } from 'node:stream';
import type { ProtocolMapping } from 'devtools-protocol/types/protocol-mapping';

type Commands = ProtocolMapping.Commands;
type Events = ProtocolMapping.Events;
type Listener<E extends keyof Events> = (event: Events[E][0], session: Session) => void;

interface Message {
  id?: number;
  method?: keyof Events;
  params?: unknown;
  result?: unknown;
  error?: { message: string };
  sessionId?: string;
}

/** One target of the browser: a page, a worker, or the browser itself. */
export interface Session {
  /** Undefined for the browser itself. */
  id: string | undefined;
  send<C extends keyof Commands>(
    method: C,
    ...params: Commands[C]['paramsType']
  ): Promise<Commands[C]['returnType']>;
}

/**
 * A client of the browser's DevTools protocol, by which the host controls the browser that shows its window. It uses two pipes
 * with JSON texts, each ended by a zero byte.
 */
export class DevTools {
  readonly browser = this.session(undefined);
  private readonly output: Writable;
  private readonly listeners = new Map<keyof Events, Listener<keyof Events>[]>();
  private readonly pendingCommands = new Map<
    number,
    { method: string; resolve(result: unknown): void; reject(error: Error): void }
  >();
  private lastId = 0;
  /** The beginning of a message whose end hasn't arrived yet. */
  private unread: Buffer[] = [];

  constructor(output: Writable, input: Readable) {
    this.output = output;
    input.on('data', (chunk: Buffer) => this.read(chunk));
    input.on('close', () => this.end());
    // A broken pipe means that the browser has ended, which `startBrowser` and `whenClosed` see by its exit.
    input.on('error', () => this.end());
    output.on('error', () => this.end());
  }

  session(id: string | undefined): Session {
    return {
      id,
      send: (method, ...[params]) =>
        new Promise((resolve, reject) => {
          if (!this.output.writable) return reject(new Error('The window has gone'));
          this.lastId++;
          this.pendingCommands.set(this.lastId, { method, resolve, reject });
          this.output.write(`${JSON.stringify({ id: this.lastId, method, params, sessionId: id })}\0`);
        }),
    };
  }

  on<E extends keyof Events>(method: E, listener: Listener<E>): void {
    const listeners = this.listeners.get(method) ?? [];
    this.listeners.set(method, [...listeners, listener as Listener<keyof Events>]);
  }

  private read(chunk: Buffer): void {
    let remaining = chunk;
    for (let end = remaining.indexOf(0); end >= 0; end = remaining.indexOf(0)) {
      const text = Buffer.concat([...this.unread, remaining.subarray(0, end)]).toString('utf8');
      this.unread = [];
      remaining = remaining.subarray(end + 1);
      this.handle(JSON.parse(text) as Message);
    }
    if (remaining.length) this.unread.push(remaining);
  }

  private handle({ id, method, params, result, error, sessionId }: Message): void {
    if (method) {
      for (const listener of this.listeners.get(method) ?? [])
        listener(params as Events[typeof method][0], this.session(sessionId));
    }
    const command = this.pendingCommands.get(id ?? 0);
    if (!command || id === undefined) return;
    this.pendingCommands.delete(id);
    if (error) command.reject(new Error(`${command.method}: ${error.message}`));
    else command.resolve(result);
  }

  private end(): void {
    for (const { reject } of this.pendingCommands.values()) reject(new Error('The window has gone'));
    this.pendingCommands.clear();
  }
}
