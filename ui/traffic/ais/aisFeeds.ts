import type { Box } from '../../../common/sphere';
import { errorMessage } from '../../core/i18n/textError';
import { desktopBridge } from '../../core/net/desktopBridge';
import { api } from '../../core/net/texts';
import { useOverlays } from '../../core/session/overlays';
import { positionNow, useBoat } from '../../core/session/useBoat';
import { readSetting, SETTINGS_STORAGE_KEYS } from '../../core/settings/settings';
import { aisBoxes, boxRoundBoat } from './aisBoxes';
import { AIS_RECONNECT_BASE_MS, aisSubscription, createAisStream } from './aisStream';
import { pollAis } from './pollAis';
import { setFeedStatus, useAisFeeds } from './useAisFeeds';

const AIS_POLL_CACHE_MS = 120_000;
const UPDATE_MS = 1000;

/** The areas whose ships are needed: what the chart shows, and the sea round the boat while ships are watched there. */
function neededAreas(): Box[] {
  const { showAIS, showCPATCPA } = useOverlays.getState();
  const boat = useBoat.getState();
  const { view, isNeededByCamera } = useAisFeeds.getState();
  if (boat.isSimulated) return [];
  const position = showCPATCPA || isNeededByCamera ? positionNow(boat, Date.now()) : null;
  return [...(showAIS && view ? aisBoxes(view) : []), ...(position ? aisBoxes(boxRoundBoat(position)) : [])];
}

/**
 * Polls the sailor's own service, area by area. New areas are polled three seconds after the last poll at the earliest, the same
 * ones after two minutes.
 */
function createPoller() {
  const neverPolled = { query: '', timeMs: Number.NEGATIVE_INFINITY };
  let isPolling = false;
  let lastPoll = neverPolled;

  async function poll(endpoint: string, boxes: readonly Box[]) {
    const query = JSON.stringify([endpoint, boxes]);
    const ageMs = performance.now() - lastPoll.timeMs;
    const isCached = query === lastPoll.query && ageMs < AIS_POLL_CACHE_MS;
    if (isPolling || isCached || ageMs < AIS_RECONNECT_BASE_MS) return;
    isPolling = true;
    try {
      for (const box of boxes) await pollAis(endpoint, box);
      setFeedStatus('connected');
    } catch (error) {
      setFeedStatus('error', errorMessage(error) || { text: api.noConnection });
    } finally {
      isPolling = false;
      lastPoll = { query, timeMs: performance.now() };
    }
  }

  const reset = () => {
    lastPoll = neverPolled;
  };
  return { poll, reset };
}

/**
 * Keeps AIS reports coming from the internet while they are needed: from the public stream when there is a key for it,
 * otherwise from the sailor's own service. Returns the clean-up.
 */
export function openAisFeeds(): () => void {
  const stream = createAisStream();
  const poller = createPoller();
  const update = () => {
    const boxes = neededAreas();
    const key = desktopBridge() ? readSetting(SETTINGS_STORAGE_KEYS.aisStreamApiKey, '').trim() : '';
    const endpoint = readSetting(SETTINGS_STORAGE_KEYS.aisEndpoint, '').trim();
    if (!key || boxes.length === 0) stream.close();
    if (boxes.length > 0 && key) stream.update(aisSubscription(key, boxes));
    else if (boxes.length > 0 && endpoint) void poller.poll(endpoint, boxes);
    else if (useAisFeeds.getState().status !== 'off') setFeedStatus('off');
  };
  const reset = () => {
    stream.reset();
    poller.reset();
    setFeedStatus('off');
  };
  const timer = setInterval(update, UPDATE_MS);
  addEventListener('signalk-endpoint-change', reset); // also sent when the settings of the AIS sources change
  return () => {
    clearInterval(timer);
    removeEventListener('signalk-endpoint-change', reset);
    reset();
  };
}
