import { useEffect, useState } from 'react';
import type { LatLng } from '../../../common/sphere';
import { useContentLanguage } from '../../core/i18n/language';
import { toldBy } from '../../core/i18n/textError';
import type { Told } from '../../core/i18n/texts';
import { pause } from '../../core/net/pause';
import type { OsmHarbour } from '../osm/osmHarbour';
import { useUserPOIs } from '../own/useUserPOIs';
import { type HarbourNearWay, harboursNearWay, type SeaAccess } from './harboursNearWay';
import { harboursIn } from './harboursOnBoard';
import { seaAccess } from './seaAccess';
import { askForSquares, squaresOfWay, squaresOnBoard } from './squaresOfWay';

export interface HarboursNearWay {
  /** In the order of the way; null until the first look. That there is none says nothing about the coast. */
  harbours: readonly HarbourNearWay[] | null;
  /** How much of the coast OpenStreetMap has been asked about. */
  known: number;
  squares: number;
  isAsking: boolean;
  /** Why the rest didn't come. */
  failure: Told | null;
}

const NOTHING: HarboursNearWay = { harbours: null, known: 0, squares: 0, isAsking: true, failure: null };

/** A route that is being dragged asks for nothing. */
const PAUSE_MS = 1000;

/**
 * The harbours that a boat can run to from a way: at once those on board, then those of OpenStreetMap, which take minutes on
 * a long coast.
 */
export function useHarboursNearWay(legs: readonly (readonly LatLng[])[] | null): HarboursNearWay {
  const [found, setFound] = useState(NOTHING);
  const own = useUserPOIs((s) => s.userPOIs);
  const language = useContentLanguage();
  useEffect(() => {
    if (!legs) return;
    const left = new AbortController();
    const { signal } = left;
    let records: Map<string, readonly OsmHarbour[]> = new Map();
    const looks: SeaAccess = {
      ...seaAccess,
      milesByWater: async (from, to) => (signal.aborted ? null : seaAccess.milesByWater(from, to)),
    };
    let newest = 0;
    const tell = async (squares: number, rest: Pick<HarboursNearWay, 'isAsking' | 'failure'>) => {
      const round = ++newest;
      const harbours = await harboursNearWay(legs, harboursIn(records, own, language), looks);
      if (!signal.aborted && round === newest) setFound({ harbours, known: records.size, squares, ...rest });
    };
    const look = async () => {
      await pause(PAUSE_MS, signal);
      const squares = await squaresOfWay(legs.flat());
      records = await squaresOnBoard(squares);
      await tell(squares.length, { isAsking: true, failure: null });
      const failure = await askForSquares(squares, signal, ({ square, harbours }) => {
        const isNew = records.get(square)?.length !== harbours.length;
        records.set(square, harbours);
        if (isNew) void tell(squares.length, { isAsking: true, failure: null });
      });
      await tell(squares.length, {
        isAsking: false,
        failure: records.size < squares.length ? failure : null,
      });
    };
    setFound(NOTHING);
    look().catch((error) => {
      if (signal.aborted) return;
      const failure = toldBy(error);
      setFound((last) => ({ ...last, harbours: last.harbours ?? [], isAsking: false, failure }));
    });
    return () => left.abort();
  }, [legs, own, language]);
  return found;
}
