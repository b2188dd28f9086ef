import * as v from 'valibot';
import type { Box } from '../../../common/sphere';
import {
  type GridRequest,
  type PredictionRequest,
  TIDE_ENDPOINT_PATH,
  TIDE_SERVICE_PORT,
  TideEndpoint,
  TideHealth,
  TideHeightGrid,
  TidePrediction,
} from '../../../common/tideService';
import { instantMs } from '../../../common/utcTime';
import { desktopBridge } from '../../core/net/desktopBridge';
import { shareRequests } from '../../core/net/shareRequests';
import type { TideHeight } from './tideTurns';

const CACHE_MS = 30 * 60_000;
/** The first response after the start of the service takes long, because it reads the land then. */
const RESPONSE_TIMEOUT_MS = 60_000;
const HEALTH_TIMEOUT_MS = 2000;
/** Requested times are rounded to ten minutes, so that more requests are equal and share a cached response. */
export const TIDE_STEP_MS = 10 * 60_000;

/** The tide server runs on this computer, also when the page comes from a web server. */
const tideServerBaseUrl = async () =>
  (await desktopBridge()?.getTideEndpoint()) ?? `http://127.0.0.1:${await tideServerPort()}`;

/** Whether a tide server can run where the page looks for it: on the computer that shows the page. */
export const mayHaveTideServer = () =>
  Boolean(desktopBridge()) || /^(localhost|127\.0\.0\.1|.+\.localhost)$/.test(location.hostname);

/** The port that the desktop program names to a page in a plain browser; the usual one when another server sent the page. */
async function tideServerPort(): Promise<number> {
  try {
    const response = await fetch(TIDE_ENDPOINT_PATH, { signal: AbortSignal.timeout(HEALTH_TIMEOUT_MS) });
    return v.parse(TideEndpoint, await response.json()).port;
  } catch {
    return TIDE_SERVICE_PORT;
  }
}

/**
 * Sends a request to the tide server: a POST if there is a `body`, otherwise a GET. Returns null on failure or timeout.
 */
async function askService<T>(
  path: string,
  schema: v.GenericSchema<unknown, T>,
  timeoutMs: number,
  body?: object,
) {
  try {
    const response = await fetch((await tideServerBaseUrl()) + path, {
      ...(body && {
        method: 'POST',
        headers: { 'Content-Type': 'application/json' },
        body: JSON.stringify(body),
      }),
      signal: AbortSignal.timeout(timeoutMs),
    });
    return response.ok ? v.parse(schema, await response.json()) : null;
  } catch {
    return null; // the caller reports that the service doesn't answer
  }
}

/** Returns a function that shares equal requests in flight and caches their results. */
function cachedRequest<Request extends object, T>(
  path: string,
  schema: v.GenericSchema<unknown, T>,
  timeoutMs: number,
) {
  const cache = new Map<string, { value: T; fetchedAt: number }>();
  const share = shareRequests<T | null>();
  return async (request: Request): Promise<T | null> => {
    const key = JSON.stringify(request);
    const cached = cache.get(key);
    if (cached && Date.now() - cached.fetchedAt < CACHE_MS) return cached.value;
    const value = await share(key, () => askService(path, schema, timeoutMs, request));
    for (const [cachedKey, { fetchedAt }] of cache)
      if (Date.now() - fetchedAt >= CACHE_MS) cache.delete(cachedKey);
    if (value) cache.set(key, { value, fetchedAt: Date.now() });
    return value;
  };
}

const requestPrediction = cachedRequest<PredictionRequest, TidePrediction>(
  '/predict',
  TidePrediction,
  RESPONSE_TIMEOUT_MS,
);
const requestGrid = cachedRequest<GridRequest, TideHeightGrid>('/grid', TideHeightGrid, RESPONSE_TIMEOUT_MS);

const roundedTime = (timeMs: number) =>
  new Date(Math.round(timeMs / TIDE_STEP_MS) * TIDE_STEP_MS).toISOString();
const rounded = (degrees: number, decimals: number) => Number(degrees.toFixed(decimals));

/** The heights of tide near a place; null when no tide service answers. */
export const fetchLocalTidePrediction = (
  lat: number,
  lng: number,
  fromMs: number,
  toMs: number,
  stepMinutes = 10,
) =>
  requestPrediction({
    lat: rounded(lat, 3),
    lng: rounded(lng, 3),
    time_start: roundedTime(fromMs),
    time_end: roundedTime(toMs),
    step_minutes: stepMinutes,
  });

export const heightsOf = ({ predictions }: Pick<TidePrediction, 'predictions'>): TideHeight[] =>
  predictions.map(({ time, height_m }) => ({ timeMs: instantMs(time), heightM: height_m }));

/** The heights of tide over an area at one moment; null when no tide service answers. */
export const fetchLocalTideGrid = ({ south, north, west, east }: Box, timeMs: number, resolution = 0.25) =>
  requestGrid({
    bounds: {
      south: rounded(south, 2),
      north: rounded(north, 2),
      west: rounded(west, 2),
      east: rounded(east, 2),
    },
    time: roundedTime(timeMs),
    resolution,
  });

/**
 * The tide server's status as the host reports it. Distinguishes a server that is still starting from one that has stopped. Null
 * without the host.
 */
export async function tideServiceStatus() {
  const services = await desktopBridge()
    ?.services.list()
    .catch(() => []);
  return services?.find(({ id }) => id === 'tide')?.status ?? null;
}

export async function isTideServiceReady(): Promise<boolean> {
  return (await askService('/health', TideHealth, HEALTH_TIMEOUT_MS))?.status === 'ok';
}
