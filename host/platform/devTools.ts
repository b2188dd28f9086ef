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

/** Speaks the browser's DevTools protocol over two pipes: JSON texts, each ended by a zero byte. */
export class DevTools {
  readonly browser = this.session(undefined);
  private readonly output: Writable;
  private readonly listeners = new Map<keyof Events, Listener<keyof Events>[]>();
  private readonly waiting = new Map<
    number,
    { method: string; resolve(result: unknown): void; reject(error: Error): void }
  >();
  private lastId = 0;
  private unread: Buffer[] = [];

  constructor(output: Writable, input: Readable) {
    this.output = output;
    input.on('data', (chunk: Buffer) => this.read(chunk));
    input.on('close', () => this.end());
    // A broken pipe means that the browser has ended. Whoever started it sees that by its exit.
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
          this.waiting.set(this.lastId, { method, resolve, reject });
          this.output.write(`${JSON.stringify({ id: this.lastId, method, params, sessionId: id })}\0`);
        }),
    };
  }

  on<E extends keyof Events>(method: E, listener: Listener<E>): void {
    const listeners = this.listeners.get(method) ?? [];
    this.listeners.set(method, [...listeners, listener as Listener<keyof Events>]);
  }

  private read(chunk: Buffer): void {
    let rest = chunk;
    for (let end = rest.indexOf(0); end >= 0; end = rest.indexOf(0)) {
      const text = Buffer.concat([...this.unread, rest.subarray(0, end)]).toString('utf8');
      this.unread = [];
      rest = rest.subarray(end + 1);
      this.take(JSON.parse(text) as Message);
    }
    if (rest.length) this.unread.push(rest);
  }

  private take({ id, method, params, result, error, sessionId }: Message): void {
    if (method) {
      for (const listener of this.listeners.get(method) ?? [])
        listener(params as Events[typeof method][0], this.session(sessionId));
    }
    const waiting = this.waiting.get(id ?? 0);
    if (!waiting || id === undefined) return;
    this.waiting.delete(id);
    if (error) waiting.reject(new Error(`${waiting.method}: ${error.message}`));
    else waiting.resolve(result);
  }

  private end(): void {
    for (const { reject } of this.waiting.values()) reject(new Error('The window has gone'));
    this.waiting.clear();
  }
}
