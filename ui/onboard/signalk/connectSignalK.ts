import * as v from 'valibot';
import { applySignalKDelta, SignalKUpdate } from './applySignalKDelta';
import { type BoatReadings, emptySignalKSnapshot } from './instrumentSnapshot';
import { Retry } from './retry';
import { SignalKArrivals } from './signalKArrivals';
import { discoverSignalK, isClosedToStrangers, type SignalKEndpoints } from './signalKEndpoint';
import type { VesselNews } from './vesselNews';

export type StreamStatus = 'connecting' | 'connected' | 'disconnected' | 'error';

export interface SignalKClient {
  /** Ends the connection for good; no callback runs afterwards. */
  disconnect(): void;
  /** Where commands go; null until the server was found. */
  getHttpUrl(): string | null;
}

const Hello = v.object({
  name: v.optional(v.string()),
  version: v.string(),
  /** The context of the own vessel. */
  self: v.optional(v.string()),
  roles: v.array(v.string()),
  timestamp: v.optional(v.string()),
});
const Delta = v.object({ context: v.optional(v.string()), updates: v.array(SignalKUpdate) });
const Message = v.union([Hello, Delta]);

/** Why a server is of no use that tells its readings only to users of its own. */
export const LOGIN_WANTED = 'Login wanted';

/** A server greets whoever connects, at once. */
const HELLO_MS = 5000;
/** Stall timeout: a boat at rest may send nothing, and so does a lost network. A new connection finds out which. */
const SILENCE_MS = 30_000;

/** Keeps the stream of a server open and collects the own boat's readings, until it is disconnected. */
export function connectSignalK(
  endpoint: string,
  onReadings: (readings: BoatReadings) => void,
  onStatus: (status: StreamStatus, message?: string) => void,
  onVessel: (news: VesselNews) => void = () => {},
): SignalKClient {
  let self = 'vessels.self';
  let readings = emptySignalKSnapshot();
  let found: SignalKEndpoints | null = null;
  let socket: WebSocket | null = null;
  let patience: ReturnType<typeof setTimeout> | undefined;
  let greeted = false;
  let stopped = false;
  const arrivals = new SignalKArrivals();
  const retry = new Retry(() => void connect());

  async function connect() {
    onStatus('connecting');
    const answer = await discoverSignalK(endpoint);
    if (stopped) return;
    if (!answer) {
      onStatus('error', 'Discovery failed');
      retry.schedule();
      return;
    }
    const isClosed = await isClosedToStrangers(answer);
    if (stopped) return;
    if (isClosed) {
      onStatus('error', LOGIN_WANTED);
      retry.schedule();
      return;
    }
    found = answer;
    openStream(answer.wsUrl);
  }

  function openStream(wsUrl: string) {
    closeStream();
    try {
      socket = new WebSocket(`${wsUrl}?subscribe=all`);
    } catch (error) {
      onStatus('error', (error as Error).message || 'WebSocket creation failed');
      retry.schedule();
      return;
    }
    greeted = false;
    patience = setTimeout(lose, HELLO_MS);
    socket.onmessage = ({ data }) => hear(data, wsUrl);
    socket.onerror = () => onStatus('error', 'WebSocket error');
    socket.onclose = lose;
  }

  function hear(text: unknown, wsUrl: string) {
    const { success, output: message } = v.safeParse(Message, parse(text));
    greeted ||= success && 'roles' in message;
    if (greeted) {
      clearTimeout(patience);
      patience = setTimeout(openStream, SILENCE_MS, wsUrl);
    }
    if (!success) return;
    if ('roles' in message) {
      arrivals.greeted(message.timestamp);
      self = message.self ?? self;
      retry.reset();
      readings = { ...readings, serverName: message.name ?? 'Signal K' };
      onReadings(readings);
      onStatus('connected');
    } else {
      const now = Date.now();
      const { context = self, updates } = message;
      const isOwn = context === self || context === 'vessels.self';
      onVessel({
        context,
        isOwn,
        updates,
        measuredAt: (path, update, value) => arrivals.measuredAt(`${context} ${path}`, update, value, now),
      });
      if (!isOwn) return;
      const next = applySignalKDelta(readings, message, now, (path, update, value) =>
        arrivals.measuredAt(path, update, value, now),
      );
      if (next === readings) return;
      readings = next;
      onReadings(readings);
    }
  }

  function lose() {
    closeStream();
    onStatus('disconnected');
    retry.schedule();
  }

  function closeStream() {
    clearTimeout(patience);
    if (!socket) return;
    socket.onmessage = socket.onerror = socket.onclose = null;
    socket.close();
    socket = null;
  }

  void connect();
  return {
    disconnect() {
      stopped = true;
      retry.cancel();
      closeStream();
    },
    getHttpUrl: () => found?.httpUrl ?? null,
  };
}

function parse(text: unknown): unknown {
  try {
    return JSON.parse(String(text));
  } catch {
    return null;
  }
}
