/*
 * Keeps the atlas places and the state of loading them as two separate states, so that a failed
 * retry leaves the places of an earlier load in use.
 */
import { useCallback, useEffect, useState } from 'react';
import { type AnswerState, LOADING, READY } from '../../core/net/answer';
import { atlas as texts } from '../oceanTexts';
import { loadTidalStreamAtlas, type TidalStreamAtlasPoint } from './atlas';

/** Loads all places of the tidal-stream atlas, with load state and retry. */
export function useTidalStreamAtlas() {
  const [points, setPoints] = useState<readonly TidalStreamAtlasPoint[]>([]);
  const [state, setState] = useState<AnswerState>(LOADING);
  const load = useCallback(() => {
    setState(LOADING);
    loadTidalStreamAtlas().then(
      (loadedPoints) => {
        setPoints(loadedPoints);
        setState(READY);
      },
      () => setState({ phase: 'failed', reason: { text: texts.failed } }),
    );
  }, []);
  // `load` keeps its identity, so a later render starts no new load; that is left to `retry`.
  useEffect(load, [load]);
  return { points, state, retry: load };
}
