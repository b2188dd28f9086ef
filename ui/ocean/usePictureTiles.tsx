import type { TileEvent } from 'leaflet';
import { useCallback, useMemo, useState } from 'react';
import type { AnswerState } from '../core/net/answer';
import { useReportState } from '../core/net/reportState';
import { pictures as texts } from './oceanTexts';

const LOADING: AnswerState = { phase: 'loading' };

/** Forgets the tiles that have left the chart. */
function countShown(tiles: Set<HTMLElement>): number {
  for (const tile of tiles) if (!tile.isConnected) tiles.delete(tile);
  return tiles.size;
}

/**
 * Reports how the tiles of one picture come in: where they are missing, the chart's bare water would read as still or empty.
 * `came` is the state once all are there. The layer gets `eventHandlers`, and `round` as a part of its key.
 */
export function usePictureTiles(came: AnswerState) {
  const [round, setRound] = useState(0);
  const [lack, setLack] = useState<'loading' | 'parts' | 'all' | null>('loading');
  const eventHandlers = useMemo(() => {
    // A tile that failed stays bare while the chart is dragged and its neighbours come in.
    const loaded = new Set<HTMLElement>();
    const failed = new Set<HTMLElement>();
    let isLoading = true;
    const look = () => setLack(countShown(failed) === 0 ? null : countShown(loaded) > 0 ? 'parts' : 'all');
    return {
      loading() {
        isLoading = true;
        setLack('loading');
      },
      tileload: ({ tile }: TileEvent) => void loaded.add(tile),
      tileerror: ({ tile }: TileEvent) => void failed.add(tile),
      tileunload: () => void (isLoading || look()),
      load() {
        isLoading = false;
        look();
      },
    };
  }, []);
  const state = useMemo((): AnswerState => {
    if (lack === null) return came;
    if (lack === 'loading') return LOADING;
    return { phase: 'failed', reason: { text: texts[lack] }, isShort: true };
  }, [lack, came]);
  useReportState(
    state,
    useCallback(() => setRound((before) => before + 1), []),
  );
  return { round, eventHandlers };
}
