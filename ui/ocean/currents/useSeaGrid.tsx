import { useCallback, useEffect, useMemo, useState } from 'react';
import type { Box, LatLng } from '../../../common/sphere';
import type { AnswerState } from '../../core/net/answer';
import { useReportState } from '../../core/net/reportState';
import { isLand } from '../../geo/land/landTest';
import { useLandReady } from '../../geo/land/useLandReady';
import { type SeaGrid, seaGrid } from './seaGrid';

const NO_SEA: SeaGrid = { stepDeg: 1, nodes: [] };
const LOADING: AnswerState = { phase: 'loading' };
const READY: AnswerState = { phase: 'ready', fetchedAt: null, isOld: false };
const NOTHING: AnswerState = { phase: 'nothing' };

/** Even places of the water in view. */
export function useSeaGrid(view: Box): SeaGrid {
  const isLandKnown = useLandReady();
  return useMemo(() => (isLandKnown ? seaGrid(view, isLand) : NO_SEA), [view, isLandKnown]);
}

/**
 * Has what a layer lacks fetched whenever its places change, and tells at its switch how that stands. `load` throws with
 * a text for the sailor.
 */
export function useFetched(
  nodes: readonly LatLng[],
  hasMarks: boolean,
  load: (signal: AbortSignal) => Promise<void>,
) {
  const [state, setState] = useState(LOADING);
  const [round, setRound] = useState(0);
  // biome-ignore lint/correctness/useExhaustiveDependencies: another round asks again
  useEffect(() => {
    if (nodes.length === 0) return setState(READY);
    const ended = new AbortController();
    setState(LOADING);
    load(ended.signal).then(
      () => !ended.signal.aborted && setState(READY),
      (error: Error) => !ended.signal.aborted && setState({ phase: 'failed', reason: error.message }),
    );
    return () => ended.abort();
  }, [nodes, load, round]);
  const retry = useCallback(() => setRound((count) => count + 1), []);
  useReportState(state === READY && nodes.length > 0 && !hasMarks ? NOTHING : state, retry);
}
