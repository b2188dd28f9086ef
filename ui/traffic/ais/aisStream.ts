import { AIS_RELAY_PATH } from '../../../common/aisRelay';
import type { Box } from '../../../common/sphere';
import { api } from '../../core/net/texts';
import { AIS_MESSAGE_TYPES, handleAisMessage } from './aisMessage';
import { setFeedStatus, useAisFeeds } from './useAisFeeds';

/** Pause after the first failed connection. It doubles with each further failure. */
export const AIS_RECONNECT_BASE_MS = 3000;
const AIS_RECONNECT_MAX_MS = 60_000;
/** The service refuses a wrong key within this time. After it, the subscription counts as accepted. */
const REFUSAL_MS = 3000;

/** The message that subscribes to the ships in these areas. */
export function aisSubscription(key: string, boxes: readonly Box[]): string {
  const BoundingBoxes = boxes.map(({ south, west, north, east }) => [
    [south, west],
    [north, east],
  ]);
  return JSON.stringify({ APIKey: key, BoundingBoxes, FilterMessageTypes: AIS_MESSAGE_TYPES });
}

export interface AisStream {
  /** Connects when necessary, and subscribes when the subscription has changed. Called once a second. */
  update(subscription: string): void;
  close(): void;
  /** Closes the stream and forgets its failures: the next connection is tried at once. */
  reset(): void;
}

/** The public stream of AIS reports, through the host's relay. Reconnects with exponential backoff. */
export function createAisStream(): AisStream {
  let socket: WebSocket | null = null;
  let currentSubscription = '';
  let acceptanceTimer: ReturnType<typeof setTimeout> | undefined;
  let failedAttempts = 0;
  /** Monotonic milliseconds: unaffected when the user sets the clock. */
  let nextConnectAt = 0;

  function update(subscription: string) {
    if (!socket) connect(subscription);
    else if (socket.readyState === WebSocket.OPEN && subscription !== currentSubscription)
      subscribe(subscription);
  }

  function connect(subscription: string) {
    if (performance.now() < nextConnectAt) return;
    const backoffMs = Math.min(AIS_RECONNECT_BASE_MS * 2 ** failedAttempts, AIS_RECONNECT_MAX_MS);
    nextConnectAt = performance.now() + backoffMs;
    failedAttempts++;
    if (useAisFeeds.getState().status !== 'error') setFeedStatus('connecting');
    socket = new WebSocket(`ws://${location.host}${AIS_RELAY_PATH}`);
    socket.onopen = () => subscribe(subscription);
    socket.onmessage = ({ data }) => receive(String(data));
    socket.onclose = () => {
      cancelAcceptance();
      socket = null;
      const { error } = useAisFeeds.getState();
      setFeedStatus('error', error || { text: api.noConnection });
    };
  }

  function subscribe(subscription: string) {
    socket?.send(subscription);
    currentSubscription = subscription;
    acceptanceTimer ??= setTimeout(accepted, REFUSAL_MS);
  }

  function accepted() {
    failedAttempts = 0;
    if (useAisFeeds.getState().status !== 'connected') setFeedStatus('connected');
  }

  function cancelAcceptance() {
    clearTimeout(acceptanceTimer);
    acceptanceTimer = undefined;
  }

  function receive(text: string) {
    let message: unknown;
    try {
      message = JSON.parse(text);
    } catch {
      return;
    }
    const error = (message as { error?: unknown } | null)?.error;
    if (error) {
      cancelAcceptance();
      setFeedStatus('error', String(error));
      return;
    }
    accepted();
    handleAisMessage(message);
  }

  function close() {
    cancelAcceptance();
    if (!socket) return;
    socket.onopen = socket.onmessage = socket.onclose = null;
    socket.close();
    socket = null;
  }

  function reset() {
    close();
    failedAttempts = 0;
    nextConnectAt = 0;
  }

  return { update, close, reset };
}
