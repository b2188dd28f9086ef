import { useEffect, useState } from 'react';
import type { LatLng } from '../../../common/sphere';
import { useContentLanguage } from '../../core/i18n/language';
import { errorMessage } from '../../core/i18n/textError';
import type { Message } from '../../core/i18n/texts';
import { pause } from '../../core/net/pause';
import type { OsmHarbour } from '../osm/osmHarbour';
import { useUserPOIs } from '../own/useUserPOIs';
import { type HarbourNearWay, harboursNearWay } from './harboursNearWay';
import { knownHarbours } from './knownHarbours';
import { askForSquares, squaresOfWay, squaresOnBoard } from './squaresOfWay';

export interface HarboursNearWay {
  /**
   * In the order of the route; null while loading. The sources are incomplete: an empty list doesn't mean that there
   * is none.
   */
  harbours: readonly HarbourNearWay[] | null;
  /** Number of square degrees of the coast whose OpenStreetMap harbours have been read. */
  squaresRead: number;
  /** Number of square degrees of the coast along the route. */
  squaresTotal: number;
  /** Whether requests to OpenStreetMap are still running. */
  isAsking: boolean;
  /** Reason of the last failed request, if squares are still missing at the end; otherwise null. */
  failure: Message | null;
}

const LOADING: HarboursNearWay = {
  harbours: null,
  squaresRead: 0,
  squaresTotal: 0,
  isAsking: true,
  failure: null,
};

/** Debounce: a route that is being dragged sends no request. */
const DEBOUNCE_MS = 1000;

/**
 * The harbours that a boat can run to from a route. Returns the stored ones first, then adds those of OpenStreetMap
 * as they arrive, which takes minutes on a long coast.
 */
export function useHarboursNearWay(legs: readonly (readonly LatLng[])[] | null): HarboursNearWay {
  const [result, setResult] = useState(LOADING);
  const userPOIs = useUserPOIs((s) => s.userPOIs);
  const language = useContentLanguage();
  // biome-ignore lint/correctness/useExhaustiveDependencies: `knownHarbours` reads the sailor's own places and the language
  useEffect(() => {
    if (!legs) return;
    const controller = new AbortController();
    const { signal } = controller;
    let squares: readonly string[] = [];
    let recordsBySquare: Map<string, readonly OsmHarbour[]> = new Map();
    let newestUpdate = 0;
    /** Finds the ways to all harbours read so far, and publishes them unless a newer update has begun. */
    const update = async (isAsking = true, failure: Message | null = null) => {
      const thisUpdate = ++newestUpdate;
      const harbours = await harboursNearWay(legs, knownHarbours(recordsBySquare), signal);
      if (signal.aborted || thisUpdate !== newestUpdate) return;
      const [squaresRead, squaresTotal] = [recordsBySquare.size, squares.length];
      setResult({ harbours, squaresRead, squaresTotal, isAsking, failure });
    };
    const load = async () => {
      await pause(DEBOUNCE_MS, signal);
      squares = await squaresOfWay(legs.flat());
      recordsBySquare = await squaresOnBoard(squares);
      await update();
      const failure = await askForSquares(squares, signal, ({ square, harbours }) => {
        const hasChanged = recordsBySquare.get(square)?.length !== harbours.length;
        recordsBySquare.set(square, harbours);
        if (hasChanged) update().catch(() => {}); // the last update reports a failure
      });
      await update(false, recordsBySquare.size < squares.length ? failure : null);
    };
    setResult(LOADING);
    load().catch((error) => {
      if (signal.aborted) return;
      const failure = errorMessage(error);
      setResult((last) => ({ ...last, harbours: last.harbours ?? [], isAsking: false, failure }));
    });
    return () => controller.abort();
  }, [legs, userPOIs, language]);
  return result;
}
