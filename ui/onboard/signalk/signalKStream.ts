import * as v from 'valibot';
import { SignalKUpdate } from './applySignalKDelta';

/** The first message on every connection. */
const Hello = v.object({
  name: v.optional(v.string()),
  version: v.string(),
  /** The context of the boat itself. */
  self: v.optional(v.string()),
  roles: v.array(v.string()),
  timestamp: v.optional(v.string()),
});
/** Changed values of the boat or another vessel. */
const Delta = v.object({ context: v.optional(v.string()), updates: v.array(SignalKUpdate) });
const Message = v.union([Delta, Hello]); // the most frequent first
export type SignalKHello = v.InferOutput<typeof Hello>;
export type SignalKMessage = v.InferOutput<typeof Message>;

/** Maximum time until the server's hello, which normally arrives at once. */
const HELLO_TIMEOUT_MS = 5000;
/**
 * After this time without a message, the stream is reopened. Either the boat is at rest and has nothing to send, or the network
 * is lost: only a new connection shows which.
 */
const STALL_MS = 30_000;

interface StreamEvents {
  onMessage(message: SignalKMessage): void;
  onError(message: string): void;
  /** Called when the connection is closed, or the server's hello hasn't arrived in time. */
  onLost(): void;
}

/** Opens a server's stream of messages. Throws for an invalid address. Returns the function that closes it. */
export function openSignalKStream(wsUrl: string, { onMessage, onError, onLost }: StreamEvents): () => void {
  let socket: WebSocket;
  let timeout: ReturnType<typeof setTimeout> | undefined;
  let isGreeted = false;
  let messageAt = 0;

  function open() {
    socket = new WebSocket(`${wsUrl}?subscribe=all`);
    isGreeted = false;
    timeout = setTimeout(handleLoss, HELLO_TIMEOUT_MS);
    socket.onmessage = ({ data }) => receive(data);
    socket.onerror = () => onError('WebSocket error');
    socket.onclose = handleLoss;
  }

  function receive(text: unknown) {
    const { success, output: message } = v.safeParse(Message, parse(text));
    messageAt = performance.now();
    if (!isGreeted && success && 'roles' in message) {
      isGreeted = true;
      clearTimeout(timeout);
      watchForStall();
    }
    if (success) onMessage(message);
  }

  /** Reopens a stalled stream. One timer looks at the time: restarting it for each message would be half of the work. */
  function watchForStall() {
    const silentMs = performance.now() - messageAt;
    if (silentMs >= STALL_MS) reopen();
    else timeout = setTimeout(watchForStall, STALL_MS - silentMs);
  }

  function reopen() {
    close();
    open();
  }

  function handleLoss() {
    close();
    onLost();
  }

  function close() {
    clearTimeout(timeout);
    socket.onmessage = socket.onerror = socket.onclose = null;
    socket.close();
  }

  open();
  return close;
}

function parse(text: unknown): unknown {
  try {
    return JSON.parse(String(text));
  } catch {
    return null;
  }
}
