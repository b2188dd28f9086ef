import { create } from 'zustand';
import { AIS_RELAY_PATH } from '../../../common/aisRelay';
import type { Box } from '../../../common/sphere';
import { errorMessage } from '../../core/i18n/textError';
import type { Message } from '../../core/i18n/texts';
import { desktopBridge } from '../../core/net/desktopBridge';
import { api } from '../../core/net/texts';
import { useOverlays } from '../../core/session/overlays';
import { positionNow, useBoat } from '../../core/session/useBoat';
import { readSetting, SETTINGS_STORAGE_KEYS } from '../../core/settings/settings';
import { aisBoxes, boxRoundBoat } from './aisBoxes';
import { AIS_MESSAGE_TYPES, handleAisMessage } from './aisMessage';
import { pollAis } from './pollAis';

type FeedStatus = 'off' | 'connecting' | 'connected' | 'error';

interface AisFeeds {
  /** What the chart shows while ships are drawn on it. */
  view: Box | null;
  /** Ships round the boat are needed to compare with what the camera sees. */
  isWatchedFor: boolean;
  /** Of the public stream, or of the sailor's own service in its place. */
  status: FeedStatus;
  error: Message;
}

/** Ships that others hear. The boat's own receiver needs none of this. */
export const useAisFeeds = create<AisFeeds>()(() => ({
  view: null,
  isWatchedFor: false,
  status: 'off',
  error: '',
}));
const tell = (status: FeedStatus, error: Message = '') => useAisFeeds.setState({ status, error });

const AIS_RECONNECT_BASE_MS = 3000;
const AIS_RECONNECT_MAX_MS = 60_000;
const AIS_POLL_CACHE_MS = 120_000;
const LOOK_MS = 1000;
/** A wrong key is refused sooner. */
const REFUSAL_MS = 3000;

/** The areas whose ships are needed: of the chart, and of the sea round the boat while somebody watches it. */
function areasNeeded(): Box[] {
  const { showAIS, showCPATCPA } = useOverlays.getState();
  const boat = useBoat.getState();
  const { view, isWatchedFor } = useAisFeeds.getState();
  if (boat.isSimulated) return [];
  const position = showCPATCPA || isWatchedFor ? positionNow(boat, Date.now()) : null;
  return [...(showAIS && view ? aisBoxes(view) : []), ...(position ? aisBoxes(boxRoundBoat(position)) : [])];
}

let socket: WebSocket | null = null;
let subscribed = '';
let taken: ReturnType<typeof setTimeout> | undefined;
let attempts = 0;
/** Monotonic milliseconds: unaffected when the user sets the clock. */
let nextConnectAt = 0;

function subscription(key: string, boxes: readonly Box[]): string {
  const BoundingBoxes = boxes.map(({ south, west, north, east }) => [
    [south, west],
    [north, east],
  ]);
  return JSON.stringify({ APIKey: key, BoundingBoxes, FilterMessageTypes: AIS_MESSAGE_TYPES });
}

/** Keeps the public stream open for these areas. */
function stream(wanted: string) {
  if (socket) {
    if (socket.readyState === WebSocket.OPEN && wanted !== subscribed) subscribe(wanted);
    return;
  }
  if (performance.now() < nextConnectAt) return;
  nextConnectAt = performance.now() + Math.min(AIS_RECONNECT_BASE_MS * 2 ** attempts++, AIS_RECONNECT_MAX_MS);
  if (useAisFeeds.getState().status !== 'error') tell('connecting');
  const opened = new WebSocket(`ws://${location.host}${AIS_RELAY_PATH}`);
  socket = opened;
  subscribed = '';
  opened.onopen = () => subscribe(wanted);
  opened.onmessage = ({ data }) => hear(String(data));
  opened.onclose = () => {
    taken = void clearTimeout(taken);
    socket = null;
    const { error } = useAisFeeds.getState();
    tell('error', error || { text: api.noConnection });
  };
}

function subscribe(wanted: string) {
  socket?.send(wanted);
  subscribed = wanted;
  taken ??= setTimeout(beTaken, REFUSAL_MS);
}

function beTaken() {
  attempts = 0;
  if (useAisFeeds.getState().status !== 'connected') tell('connected');
}

function hear(text: string) {
  let message: unknown;
  try {
    message = JSON.parse(text);
  } catch {
    return;
  }
  const { error } = message as { error?: unknown };
  if (error) {
    taken = void clearTimeout(taken);
    return tell('error', String(error));
  }
  beTaken();
  handleAisMessage(message);
}

function closeStream() {
  taken = void clearTimeout(taken);
  if (socket) socket.onopen = socket.onmessage = socket.onclose = null;
  socket?.close();
  socket = null;
}

let isPolling = false;
let polled = { what: '', at: Number.NEGATIVE_INFINITY };

/** One after the other, and the same areas again only after two minutes. */
async function poll(endpoint: string, boxes: readonly Box[]) {
  const what = JSON.stringify([endpoint, boxes]);
  const age = performance.now() - polled.at;
  if (isPolling || age < AIS_RECONNECT_BASE_MS || (what === polled.what && age < AIS_POLL_CACHE_MS)) return;
  isPolling = true;
  try {
    for (const box of boxes) await pollAis(endpoint, box);
    tell('connected');
  } catch (error) {
    tell('error', errorMessage(error) || { text: api.noConnection });
  } finally {
    isPolling = false;
    polled = { what, at: performance.now() };
  }
}

function look() {
  const boxes = areasNeeded();
  const key = desktopBridge() ? readSetting(SETTINGS_STORAGE_KEYS.aisStreamApiKey, '').trim() : '';
  const endpoint = readSetting(SETTINGS_STORAGE_KEYS.aisEndpoint, '').trim();
  if (!key || boxes.length === 0) closeStream();
  if (boxes.length > 0 && key) stream(subscription(key, boxes));
  else if (boxes.length > 0 && endpoint) void poll(endpoint, boxes);
  else if (useAisFeeds.getState().status !== 'off') tell('off');
}

/** Polls for ships while somebody needs them. Returns the clean-up. */
export function openAisFeeds(): () => void {
  const timer = setInterval(look, LOOK_MS);
  const anew = () => {
    closeStream();
    [attempts, nextConnectAt, polled] = [0, 0, { what: '', at: Number.NEGATIVE_INFINITY }];
    tell('off');
  };
  addEventListener('signalk-endpoint-change', anew);
  return () => {
    clearInterval(timer);
    removeEventListener('signalk-endpoint-change', anew);
    anew();
  };
}
