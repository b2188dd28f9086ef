import { vi } from 'vitest';
import type { SocketNews } from './collectTexts';
import type { SocketRequest } from './signalKSocketWorker';

/** Replaces the worker that holds the connection to Signal K. Passes each message on at once. */
class FakeWorker {
  onmessage: ((event: { data: SocketNews }) => void) | null = null;
  private socket: FakeSocket | null = null;

  postMessage(request: SocketRequest) {
    if (typeof request === 'string') return;
    this.terminate();
    this.socket = new FakeSocket(request.url);
    const tell = (data: SocketNews) => this.onmessage?.({ data });
    this.socket.onmessage = ({ data, waitedMs = 0 }) => tell({ texts: [{ text: data, waitedMs }] });
    this.socket.onerror = () => tell('error');
    this.socket.onclose = () => tell('closed');
  }

  terminate() {
    if (!this.socket) return;
    this.socket.onmessage = this.socket.onerror = this.socket.onclose = null;
    this.socket.close();
  }
}

/** Replaces `WebSocket` in tests. The test plays the server: it opens the connection and sends messages. */
export class FakeSocket {
  static opened: FakeSocket[] = [];
  static readonly OPEN = 1;

  static install() {
    FakeSocket.opened = [];
    vi.stubGlobal('WebSocket', FakeSocket);
    vi.stubGlobal('Worker', FakeWorker);
  }

  readonly url: string;
  readonly sent: unknown[] = [];
  readyState = 0;
  closed = false;
  onopen: (() => void) | null = null;
  onmessage: ((event: { data: string; waitedMs?: number }) => void) | null = null;
  onerror: (() => void) | null = null;
  onclose: (() => void) | null = null;

  constructor(url: string) {
    this.url = url;
    FakeSocket.opened.push(this);
  }

  open() {
    this.readyState = FakeSocket.OPEN;
    this.onopen?.();
  }

  /** Sends a text to the client as it is, even if it isn't valid JSON. */
  sayText(text: string, waitedMs = 0) {
    this.onmessage?.({ data: text, waitedMs });
  }

  /** Sends a message, which has waited in the worker before the page reads it. */
  say(message: object, waitedMs = 0) {
    this.sayText(JSON.stringify(message), waitedMs);
  }

  fail() {
    this.onerror?.();
    this.close();
  }

  send(text: string) {
    this.sent.push(JSON.parse(text));
  }

  close() {
    this.readyState = 3;
    this.closed = true;
    this.onclose?.();
  }
}
