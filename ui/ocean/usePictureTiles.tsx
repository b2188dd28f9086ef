import { useCallback, useMemo, useState } from 'react';
import type { AnswerState } from '../core/net/answer';
import { useReportState } from '../core/net/reportState';
import { pictures as texts } from './oceanTexts';

const LOADING: AnswerState = { phase: 'loading' };

/**
 * Reports how the tiles of one picture come in: where they are missing, the chart's bare water would read as still or empty.
 * `came` is the state once all are there. The layer gets `eventHandlers`, and `round` as a part of its key.
 */
export function usePictureTiles(came: AnswerState) {
  const [round, setRound] = useState(0);
  const [lack, setLack] = useState<'loading' | 'parts' | 'all' | null>('loading');
  const eventHandlers = useMemo(() => {
    const tiles = { loaded: 0, failed: 0 };
    return {
      loading() {
        Object.assign(tiles, { loaded: 0, failed: 0 });
        setLack('loading');
      },
      tileload: () => void tiles.loaded++,
      tileerror: () => void tiles.failed++,
      load: () => setLack(tiles.failed === 0 ? null : tiles.loaded > 0 ? 'parts' : 'all'),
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
