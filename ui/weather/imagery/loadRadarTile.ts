import { pause } from '../../core/net/pause';
import { fetchService } from '../../core/net/rateLimitedFetch';

/** The service allows 100 tiles a minute, and a window has 30: so a picture ahead takes some 20 s. */
const SPACING_MS = 700;
const MOST_KEPT = 1000;

/** A time has one picture for good: what was loaded comes back at once when the chart does. */
const kept = new Map<string, Blob>();
let line = Promise.resolve();

/** Pictures ahead come tile by tile, so that the sailor's next move finds room in the allowance. */
function standInLine(signal: AbortSignal): Promise<void> {
  const turn = line;
  line = turn.then(() => (signal.aborted ? undefined : pause(SPACING_MS, undefined)));
  return turn;
}

interface RadarTile {
  /** As the service's list of pictures names them. */
  host: string;
  framePath: string;
  at: { x: number; y: number; z: number };
  /** Those of the picture in sight go first. */
  isShown: boolean;
}

export async function loadRadarTile(
  { host, framePath, at: { x, y, z }, isShown }: RadarTile,
  signal: AbortSignal,
): Promise<Blob> {
  // Size, then the colours (the only ones there are), smoothed, with snow.
  const path = `${framePath}/256/${z}/${x}/${y}/2/1_1.png`;
  const known = kept.get(path);
  if (known) return known;
  if (!isShown) await standInLine(signal);
  const answer = await fetchService('rainviewer', path, { signal, address: host, isLowPriority: !isShown });
  if (!answer.ok) throw new Error(`HTTP ${answer.status}`);
  const tile = await answer.blob();
  const [oldest] = kept.keys();
  if (kept.size >= MOST_KEPT && oldest !== undefined) kept.delete(oldest);
  kept.set(path, tile);
  return tile;
}
