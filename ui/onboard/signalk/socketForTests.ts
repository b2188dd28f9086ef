import { vi } from 'vitest';

/** Replaces `WebSocket` in tests. The test plays the server: it opens the connection and sends messages. */
export class FakeSocket {
  static opened: FakeSocket[] = [];
  static readonly OPEN = 1;

  static install() {
    FakeSocket.opened = [];
    vi.stubGlobal('WebSocket', FakeSocket);
  }

  readonly url: string;
  readonly sent: unknown[] = [];
  readyState = 0;
  closed = false;
  onopen: (() => void) | null = null;
  onmessage: ((event: { data: string }) => void) | null = null;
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
  sayText(text: string) {
    this.onmessage?.({ data: text });
  }

  say(message: object) {
    this.sayText(JSON.stringify(message));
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
