import { applySignalKDelta } from './applySignalKDelta';
import { type BoatReadings, emptySignalKSnapshot } from './instrumentSnapshot';
import { afterSentence } from './receiverFix';
import { Retry } from './retry';
import { receiversBeforeStart, saveReceivers } from './savedReceivers';
import { SignalKArrivals } from './signalKArrivals';
import { discoverSignalK, needsLogin, type SignalKEndpoints } from './signalKEndpoint';
import {
  openSignalKStream,
  type ReceivedMessage,
  type SignalKHello,
  type SignalKMessage,
  type SignalKStream,
} from './signalKStream';
import type { VesselMessage } from './vesselMessages';

export type StreamStatus = 'connecting' | 'connected' | 'disconnected' | 'error';

export interface SignalKClient {
  /** Ends the connection for good; no callback runs afterwards. */
  disconnect(): void;
  /** The address for commands; null until the server was found. */
  getHttpUrl(): string | null;
  /** Resolves when all readings that have arrived so far are reported. */
  catchUp(): Promise<void>;
}

/** The error of a server that sends its readings only to users who have logged in. */
export const LOGIN_NEEDED = 'Login wanted';

const SAVE_MS = 10_000;

/**
 * Connects to a Signal K server, and collects the boat's readings. Reconnects whenever the connection is lost. `onVessel` gets
 * the messages about all vessels.
 */
export function connectSignalK(
  endpoint: string,
  onReadings: (readings: BoatReadings) => void,
  onStatus: (status: StreamStatus, message?: string) => void,
  onVessel: (message: VesselMessage) => void = () => {},
): SignalKClient {
  let self = 'vessels.self';
  let readings = emptySignalKSnapshot(receiversBeforeStart());
  let endpoints: SignalKEndpoints | null = null;
  let stream: SignalKStream | null = null;
  let isStopped = false;
  const arrivals = new SignalKArrivals();
  const retry = new Retry(() => void connect());

  async function connect() {
    onStatus('connecting');
    const discovered = await discoverSignalK(endpoint);
    if (isStopped) return;
    if (!discovered) return fail('Discovery failed');
    const isLocked = await needsLogin(discovered);
    if (isStopped) return;
    if (isLocked) return fail(LOGIN_NEEDED);
    endpoints = discovered;
    stream = openSignalKStream(discovered.wsUrl, {
      onMessages: receive,
      onError: (message) => onStatus('error', message),
      onLost() {
        onStatus('disconnected');
        retry.schedule();
      },
      onFailure: (message) => fail(message || 'WebSocket creation failed'),
    });
  }

  function fail(message: string) {
    onStatus('error', message);
    retry.schedule();
  }

  function receive(messages: readonly ReceivedMessage[]) {
    const before = readings;
    for (const [message, timeMs] of messages) {
      if ('roles' in message) handleHello(message);
      else if ('event' in message) readings = afterSentence(readings, message.data);
      else update(message, timeMs);
    }
    if (readings !== before) onReadings(readings);
  }

  function handleHello(hello: SignalKHello) {
    arrivals.greeted(hello.timestamp);
    self = hello.self ?? self;
    retry.reset();
    readings = { ...readings, serverName: hello.name ?? 'Signal K', voidSentences: {} };
    onReadings(readings);
    onStatus('connected');
  }

  function update(delta: Extract<SignalKMessage, { updates: unknown }>, now: number) {
    const { context = self, updates } = delta;
    const isOwn = context === self || context === 'vessels.self';
    onVessel({
      context,
      isOwn,
      updates,
      measuredAt: (path, update, value) => arrivals.measuredAt(`${context} ${path}`, update, value, now),
    });
    if (!isOwn) return;
    readings = applySignalKDelta(readings, delta, now, (path, update, value) =>
      arrivals.measuredAt(path, update, value, now),
    );
  }

  void connect();
  let saved = readings.receivers;
  const saving = setInterval(() => {
    if (readings.receivers === saved) return; // a window without a connection must not save what it read at its start
    saved = readings.receivers;
    saveReceivers(saved);
  }, SAVE_MS);
  return {
    disconnect() {
      isStopped = true;
      clearInterval(saving);
      retry.cancel();
      stream?.close();
    },
    getHttpUrl: () => endpoints?.httpUrl ?? null,
    catchUp: async () => stream?.catchUp(),
  };
}
