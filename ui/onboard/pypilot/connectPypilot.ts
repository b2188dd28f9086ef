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

/**
 * Converts the typed address of a pypilot, an open-source autopilot, into a WebSocket URL. Adds the default port if it has
 * none.
 */
export function normalizePypilotUrl(text: string): string {
  const trimmed = text.trim();
  const address = isWebSocket(trimmed) ? trimmed : `ws://${trimmed}`;
  if (!URL.canParse(address)) return address;
  const url = new URL(address);
  url.port ||= String(PYPILOT_DEFAULT_PORT);
  return url.href.replace(/\/+$/, '');
}

const isWebSocket = (address: string) => /^wss?:\/\//i.test(address.trim());

/**
 * Returns the address to connect to. A pypilot uses plain TCP, which a page can't, so the host relays the connection. An
 * address that begins with ws:// is a WebSocket server of its own and needs no relay.
 */
function connectionUrl(endpoint: string): string {
  const url = normalizePypilotUrl(endpoint);
  if (isWebSocket(endpoint) || !desktopBridge() || !URL.canParse(url)) return url;
  return `ws://${location.host}${PYPILOT_RELAY_PATH}?address=${encodeURIComponent(new URL(url).host)}`;
}

export interface PypilotConnection {
  /** Sends a command. Returns false without an open connection: then it is dropped, and never sent later. */
  send(key: string, value: PypilotValue): boolean;
  /** Ends the connection for good; no callback runs afterwards. */
  disconnect(): void;
}

/** After this time without a report, the connection counts as lost. A working autopilot reports its heading all the time. */
const STALL_MS = 10_000;
/** After this time a heading that isn't reported again counts as unknown. */
const HEADING_MAX_AGE_MS = 3000;
/** After a change of mode the autopilot reports its new command within this time, unless the number is the same. */
const CONVERSION_MS = 1000;
/** Shorter limit after a command. Closing the connection keeps a command without a response from arriving much later. */
const COMMAND_TIMEOUT_MS = 5000;

/** Connects to a pypilot, and collects its reports. Reconnects whenever the connection is lost. */
export function connectPypilot(
  endpoint: string,
  onState: (state: PypilotState) => void,
  onStatus: (status: StreamStatus, message?: string) => void,
): PypilotConnection {
  let state = emptyPypilotState();
  /** The keys that the autopilot has reported on this connection. */
  let reportedKeys = new Set<string>();
  let reportedCommand: number | null = null;
  let socket: WebSocket | null = null;
  let stallTimer: ReturnType<typeof setTimeout> | undefined;
  let commandTimer: ReturnType<typeof setTimeout> | undefined;
  let headingTimer: ReturnType<typeof setTimeout> | undefined;
  let conversionTimer: ReturnType<typeof setTimeout> | undefined;
  const retry = new Retry(connect);

  const expectReport = () => {
    clearTimeout(commandTimer);
    commandTimer = undefined;
    clearTimeout(stallTimer);
    stallTimer = setTimeout(reconnectLater, STALL_MS);
  };

  function connect() {
    onStatus('connecting');
    try {
      socket = new WebSocket(connectionUrl(endpoint));
    } catch (error) {
      onStatus('error', (error as Error).message || 'WebSocket creation failed');
      retry.schedule();
      return;
    }
    socket.onopen = subscribe;
    socket.onmessage = ({ data }) => receive(data);
    socket.onerror = () => onStatus('error', 'WebSocket error');
    socket.onclose = reconnectLater;
    expectReport();
  }

  function subscribe() {
    // Forgets the last state, because it may have changed meanwhile: "+10" would be added to an old heading.
    state = emptyPypilotState();
    reportedKeys = new Set();
    onStatus('connected');
    retry.reset();
    const watch = Object.fromEntries(PYPILOT_WATCH_KEYS.map((key) => [key, true]));
    socket?.send(JSON.stringify({ watch }));
  }

  function receive(text: unknown) {
    expectReport();
    let next = state;
    for (const [key, value] of Object.entries(parseReport(text))) {
      if (key === 'watch' || key === 'error') continue;
      const before = next;
      next = applyPypilotValue(next, key, value);
      if (next.mode !== before.mode && reportedKeys.has(key)) next = awaitConversion(next);
      if (key === 'ap.heading') expectHeading();
      if (key === 'ap.heading_command') {
        clearTimeout(conversionTimer);
        reportedCommand = next.headingCommand;
      }
      reportedKeys.add(key);
    }
    if (next !== state) publish(next);
  }

  /**
   * Forgets the headings of the last mode, which mean something else in the new one: a course would be taken for an angle to the
   * wind.
   */
  function awaitConversion(changed: PypilotState): PypilotState {
    clearTimeout(conversionTimer);
    conversionTimer = setTimeout(() => publish({ ...state, headingCommand: reportedCommand }), CONVERSION_MS);
    return { ...changed, heading: null, headingCommand: null };
  }

  function expectHeading() {
    clearTimeout(headingTimer);
    headingTimer = setTimeout(() => publish({ ...state, heading: null }), HEADING_MAX_AGE_MS);
  }

  /** Publishes a state once the autopilot has reported whether it steers, and by what. */
  function publish(next: PypilotState) {
    state = next;
    if (reportedKeys.has('ap.enabled') && reportedKeys.has('ap.mode')) onState(state);
  }

  function reconnectLater() {
    close();
    onStatus('disconnected');
    retry.schedule();
  }

  function close() {
    for (const timer of [stallTimer, commandTimer, headingTimer, conversionTimer]) clearTimeout(timer);
    commandTimer = undefined;
    if (socket) socket.onopen = socket.onmessage = socket.onerror = socket.onclose = null;
    socket?.close();
    socket = null;
  }

  connect();
  return {
    send(key, value) {
      if (socket?.readyState !== WebSocket.OPEN) return false;
      socket.send(JSON.stringify({ [key]: value }));
      commandTimer ??= setTimeout(reconnectLater, COMMAND_TIMEOUT_MS); // not prolonged by further commands
      return true;
    },
    disconnect() {
      retry.cancel();
      close();
    },
  };
}

function parseReport(text: unknown): object {
  try {
    const report: unknown = JSON.parse(String(text));
    return typeof report === 'object' && report !== null ? report : {};
  } catch {
    return {};
  }
}
