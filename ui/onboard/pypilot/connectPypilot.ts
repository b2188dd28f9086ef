import { PYPILOT_DEFAULT_PORT, PYPILOT_RELAY_PATH } from '../../../common/pypilotRelay';
import { desktopBridge } from '../../core/net/desktopBridge';
import type { StreamStatus } from '../signalk/connectSignalK';
import { Retry } from '../signalk/retry';
import {
  applyPypilotValue,
  emptyPypilotState,
  PYPILOT_WATCH_KEYS,
  type PypilotState,
  type PypilotValue,
} from './pypilotState';

/** The address of the autopilot's own web socket. */
export function normalizePypilotUrl(text: string): string {
  const trimmed = text.trim();
  const address = isWebSocket(trimmed) ? trimmed : `ws://${trimmed}`;
  if (!URL.canParse(address)) return address;
  const url = new URL(address);
  url.port ||= String(PYPILOT_DEFAULT_PORT);
  return url.href.replace(/\/+$/, '');
}

const isWebSocket = (address: string) => /^wss?:\/\//i.test(address.trim());

/** A page can't open the plain connection of a pypilot, so the host relays it, unless the address names a web socket. */
function addressToOpen(endpoint: string): string {
  const url = normalizePypilotUrl(endpoint);
  if (isWebSocket(endpoint) || !desktopBridge() || !URL.canParse(url)) return url;
  return `ws://${location.host}${PYPILOT_RELAY_PATH}?address=${encodeURIComponent(new URL(url).host)}`;
}

export interface PypilotConnection {
  /** False without an open connection: the command was not sent, and won't be sent later. */
  send(key: string, value: PypilotValue): boolean;
  /** Ends the connection for good; no callback runs afterwards. */
  disconnect(): void;
}

/** A working autopilot reports its heading all the time. */
const SILENCE_MS = 30_000;
/** After a command without any answer the connection is closed, so that the command can't arrive much later. */
const ANSWER_MS = 5000;

/** Connects to an autopilot, again whenever the connection is lost, and collects what it reports. */
export function connectPypilot(
  endpoint: string,
  onState: (state: PypilotState) => void,
  onStatus: (status: StreamStatus, message?: string) => void,
): PypilotConnection {
  let state = emptyPypilotState();
  /** Until the autopilot has said on this connection whether it steers, nothing is told of it. */
  let saysWhetherItSteers = false;
  let socket: WebSocket | null = null;
  let patience: ReturnType<typeof setTimeout> | undefined;
  const retry = new Retry(connect);

  const expectFrame = (ms: number) => {
    clearTimeout(patience);
    patience = setTimeout(lose, ms);
  };

  function connect() {
    onStatus('connecting');
    try {
      socket = new WebSocket(addressToOpen(endpoint));
    } catch (error) {
      onStatus('error', (error as Error).message || 'WebSocket creation failed');
      retry.schedule();
      return;
    }
    const opened = socket;
    opened.onopen = () => {
      // What it said before may have changed since, and "+10" would turn from an old course.
      state = emptyPypilotState();
      saysWhetherItSteers = false;
      onStatus('connected');
      retry.reset();
      opened.send(
        JSON.stringify({ watch: Object.fromEntries(PYPILOT_WATCH_KEYS.map((key) => [key, true])) }),
      );
    };
    opened.onmessage = ({ data }) => hear(data);
    opened.onerror = () => onStatus('error', 'WebSocket error');
    opened.onclose = lose;
    expectFrame(SILENCE_MS);
  }

  function hear(text: unknown) {
    expectFrame(SILENCE_MS);
    let next = state;
    for (const [key, value] of Object.entries(parseFrame(text))) {
      if (key !== 'watch' && key !== 'error') next = applyPypilotValue(next, key, value);
      saysWhetherItSteers ||= key === 'ap.enabled';
    }
    if (next === state) return;
    state = next;
    if (saysWhetherItSteers) onState(state);
  }

  function lose() {
    close();
    onStatus('disconnected');
    retry.schedule();
  }

  function close() {
    clearTimeout(patience);
    if (socket) socket.onopen = socket.onmessage = socket.onerror = socket.onclose = null;
    socket?.close();
    socket = null;
  }

  connect();
  return {
    send(key, value) {
      if (socket?.readyState !== WebSocket.OPEN) return false;
      socket.send(JSON.stringify({ [key]: value }));
      expectFrame(ANSWER_MS);
      return true;
    },
    disconnect() {
      retry.cancel();
      close();
    },
  };
}

function parseFrame(text: unknown): object {
  try {
    const frame: unknown = JSON.parse(String(text));
    return typeof frame === 'object' && frame !== null ? frame : {};
  } catch {
    return {};
  }
}
