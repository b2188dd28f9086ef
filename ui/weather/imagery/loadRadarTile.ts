import { pause } from '../../core/net/pause';
import { fetchService } from '../../core/net/rateLimitedFetch';

/** Pause between preloaded tiles. The service allows 100 a minute. A window shows about 30, so a frame takes some 20 s. */
const SPACING_MS = 700;
const MAX_CACHED_TILES = 1000;

/** Cache of tiles by path. They never change. */
const cache = new Map<string, Blob>();
/** End of the queue of preloaded tiles. There is a single queue, because the service's limit is for the whole program. */
let queueEnd = Promise.resolve();

/**
 * Resolves when the next preloaded tile may be requested. Preloading leaves part of the limit for the next move of the
 * chart.
 */
function waitInQueue(signal: AbortSignal): Promise<void> {
  const turn = queueEnd;
  queueEnd = turn.then(() => (signal.aborted ? undefined : pause(SPACING_MS, undefined)));
  return turn;
}

interface RadarTile {
  /** From the service's list of frames. */
  host: string;
  framePath: string;
  coords: { x: number; y: number; z: number };
  /** Tiles of the shown frame skip the queue. */
  isShown: boolean;
}

/** Loads a tile of the rain radar, or returns it from the cache. */
export async function loadRadarTile(
  { host, framePath, coords: { x, y, z }, isShown }: RadarTile,
  signal: AbortSignal,
): Promise<Blob> {
  // 256 is the size in pixels, 2 the only colour scheme, and "1_1" means smoothed and with snow.
  const path = `${framePath}/256/${z}/${x}/${y}/2/1_1.png`;
  const cachedTile = cache.get(path);
  if (cachedTile) return cachedTile;
  if (!isShown) await waitInQueue(signal);
  const response = await fetchService('rainviewer', path, { signal, address: host, isLowPriority: !isShown });
  if (!response.ok) throw new Error(`HTTP ${response.status}`);
  const tile = await response.blob();
  const [oldest] = cache.keys();
  if (cache.size >= MAX_CACHED_TILES && oldest !== undefined) cache.delete(oldest);
  cache.set(path, tile);
  return tile;
}
