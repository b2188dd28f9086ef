import { areaFinder } from '../../../common/land/keepOut';
import { osmDangers } from '../../../common/land/osmDangers';
import type { LatLng } from '../../../common/sphere';
import { pause } from '../../core/net/pause';
import { askForDangersOn, askForIsletsOn, RETRY_MS } from './osmDangersOnWays';

// Whoever searches ways and shows them uses one of these: OpenStreetMap may know a danger on them that isn't on board yet.

/**
 * Asks OpenStreetMap what lies on a way that was found, and calls `searchAgain` after each answer. After a failure, too, since others may
 * have asked for the same squares; the map is then asked again later.
 */
export async function searchAgainWhenTold(
  way: readonly LatLng[],
  signal: AbortSignal,
  searchAgain: () => unknown,
): Promise<void> {
  // Islets last, because a verdict waits for the first answer.
  for (const askOn of [askForDangersOn, askForIsletsOn]) {
    for (;;) {
      const isAnswered = await askOn(way, signal);
      signal.throwIfAborted();
      await searchAgain();
      if (isAnswered) break;
      await pause(RETRY_MS, signal);
    }
  }
}

/**
 * For a search that takes long: it begins anew only if one of its ways leads over a danger that came after its beginning. Call this at
 * the beginning, and the returned function with the ways that the search finds. That tells whether the search begins anew.
 */
export function beginsAnewAtDanger(signal: AbortSignal, beginAnew: () => void) {
  const known = osmDangers().length;
  const found: (readonly LatLng[])[] = [];
  function check(): boolean {
    if (signal.aborted) return false;
    const newDangersOn = areaFinder(osmDangers().slice(known));
    const isClosed = found.some((way) => newDangersOn(way).length > 0);
    if (isClosed) beginAnew();
    return isClosed;
  }
  return (ways: readonly (readonly LatLng[])[]): boolean => {
    found.push(...ways);
    searchAgainWhenTold(ways.flat(), signal, check).catch(() => {}); // aborted
    return check();
  };
}
