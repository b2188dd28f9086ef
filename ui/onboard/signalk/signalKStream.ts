import * as v from 'valibot';
import { redrawIntervalMs } from '../../core/session/redrawPace';
import { SignalKUpdate, Timestamp } from './applySignalKDelta';
import type { ReceivedText, SocketNews } from './collectTexts';
import type { SocketRequest } from './signalKSocketWorker';
import SocketWorker from './signalKSocketWorker?worker&inline';

/** The first message on every connection. */
const Hello = v.object({
  name: v.optional(v.string()),
  version: v.string(),
  /** The context of the boat itself. */
  self: v.optional(v.string()),
  roles: v.array(v.string()),
  timestamp: Timestamp,
});
/** Changed values of the boat or another vessel. */
const Delta = v.object({ context: v.optional(v.string()), updates: v.array(SignalKUpdate) });
/** An NMEA 0183 sentence as a sensor sent it. Its values follow in a message of their own. */
const Sentence = v.object({ event: v.literal('nmea0183'), data: v.string() });
const Message = v.union([Delta, Hello, Sentence]); // the most frequent first
export type SignalKHello = v.InferOutput<typeof Hello>;
export type SignalKMessage = v.InferOutput<typeof Message>;
/** A message, and when it arrived. */
export type ReceivedMessage = readonly [message: SignalKMessage, timeMs: number];

/** Maximum time until the server's hello, which normally arrives at once. */
const HELLO_TIMEOUT_MS = 5000;
/**
 * After this time without a message, the stream is reopened. Either the boat is at rest and has nothing to send, or the network
 * is lost: only a new connection shows which.
 */
const STALL_MS = 30_000;

/** Maximum time to wait for messages that have arrived in the worker, which normally takes a few milliseconds. */
const CATCH_UP_MS = 100;

export interface SignalKStream {
  close(): void;
  /** Resolves when all messages that have arrived so far are passed on, or after a tenth of a second. */
  catchUp(): Promise<void>;
}

interface StreamEvents {
  /** Called with the messages since the last call, at most as often as the readings are redrawn. */
  onMessages(messages: readonly ReceivedMessage[]): void;
  onError(message: string): void;
  /** Called when the connection is closed, or the server's hello hasn't arrived in time. */
  onLost(): void;
  /** Called when there can be no connection, for instance to an invalid address. */
  onFailure(message: string): void;
}

/**
 * Opens a server's stream of messages in a worker. The worker's code is part of this file: on a reconnection, the network that the
 * page came from may be gone.
 */
export function openSignalKStream(
  wsUrl: string,
  { onMessages, onError, onLost, onFailure }: StreamEvents,
): SignalKStream {
  const worker = new SocketWorker();
  let timeout: ReturnType<typeof setTimeout> | undefined;
  let isGreeted = false;
  let messageAt = 0;
  let pause: ReturnType<typeof setTimeout> | undefined;
  const caughtUp: (() => void)[] = [];
  const ask = (request: SocketRequest) => worker.postMessage(request);

  function open() {
    ask({ url: `${wsUrl}?subscribe=all&events=nmea0183` });
    isGreeted = false;
    timeout = setTimeout(handleLoss, HELLO_TIMEOUT_MS);
  }

  function receive(texts: readonly ReceivedText[]) {
    const now = Date.now();
    const messages = texts.flatMap(({ text, waitedMs }): ReceivedMessage[] => {
      const { success, output } = v.safeParse(Message, parse(text));
      return success ? [[output, now - waitedMs]] : [];
    });
    if (texts.length > 0) messageAt = performance.now();
    if (!isGreeted && messages.some(([message]) => 'roles' in message)) {
      isGreeted = true;
      clearTimeout(timeout);
      watchForStall();
    }
    clearTimeout(pause);
    pause = setTimeout(ask, redrawIntervalMs(), 'more');
    onMessages(messages);
    for (const resolve of caughtUp.splice(0)) resolve();
  }

  const catchUp = () =>
    new Promise<void>((resolve) => {
      caughtUp.push(resolve);
      setTimeout(resolve, CATCH_UP_MS);
      ask('now');
    });

  /** Reopens a stalled stream. One timer looks at the time: restarting it for each message would be half of the work. */
  function watchForStall() {
    const silentMs = performance.now() - messageAt;
    if (silentMs >= STALL_MS) open();
    else timeout = setTimeout(watchForStall, STALL_MS - silentMs);
  }

  function handleLoss() {
    close();
    onLost();
  }

  function handleFailure(message: string) {
    close();
    onFailure(message);
  }

  function close() {
    clearTimeout(timeout);
    clearTimeout(pause);
    worker.onmessage = worker.onerror = null;
    worker.terminate();
  }

  worker.onmessage = ({ data: news }: MessageEvent<SocketNews>) => {
    if (news === 'error') onError('WebSocket error');
    else if (news === 'closed') handleLoss();
    else if ('failure' in news) handleFailure(news.failure);
    else receive(news.texts);
  };
  worker.onerror = ({ message }) => handleFailure(message);
  open();
  return { close, catchUp };
}

function parse(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return null;
  }
}
