import type { TileEvent } from 'leaflet';
import { useCallback, useMemo, useState } from 'react';
import { type AnswerState, LOADING } from '../core/net/answer';
import { useReportState } from '../core/net/reportState';
import { pictures as texts } from './oceanTexts';

/** Removes the tiles that have left the chart from the set, and counts the others. */
function countShown(tiles: Set<HTMLElement>): number {
  for (const tile of tiles) if (!tile.isConnected) tiles.delete(tile);
  return tiles.size;
}

/**
 * Reports the load state of a tile layer at its switch, because missing tiles would look like calm or empty water.
 * `stateWhenLoaded` is reported once all tiles are there. The caller gives the layer `eventHandlers`, and uses `attempt` in its
 * key, so that a retry creates the layer anew.
 */
export function useTileLoadState(stateWhenLoaded: AnswerState) {
  const [attempt, setAttempt] = useState(0);
  const [missing, setMissing] = useState<'loading' | 'parts' | 'all' | null>('loading');
  const eventHandlers = useMemo(() => {
    // Kept over several loads, because a failed tile isn't requested again while the chart is dragged.
    const loaded = new Set<HTMLElement>();
    const failed = new Set<HTMLElement>();
    let isLoading = true;
    const updateMissing = () =>
      setMissing(countShown(failed) === 0 ? null : countShown(loaded) > 0 ? 'parts' : 'all');
    return {
      loading() {
        isLoading = true;
        setMissing('loading');
      },
      tileload({ tile }: TileEvent) {
        loaded.add(tile);
      },
      tileerror({ tile }: TileEvent) {
        failed.add(tile);
      },
      tileunload() {
        if (!isLoading) updateMissing();
      },
      load() {
        isLoading = false;
        updateMissing();
      },
    };
  }, []);
  const state = useMemo((): AnswerState => {
    if (missing === null) return stateWhenLoaded;
    if (missing === 'loading') return LOADING;
    return { phase: 'failed', reason: { text: texts[missing] }, isShort: true };
  }, [missing, stateWhenLoaded]);
  useReportState(
    state,
    useCallback(() => setAttempt((before) => before + 1), []),
  );
  return { attempt, eventHandlers };
}
