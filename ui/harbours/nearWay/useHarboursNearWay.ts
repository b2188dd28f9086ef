import { useEffect, useState } from 'react';
import type { LatLng } from '../../../common/sphere';
import { useContentLanguage } from '../../core/i18n/language';
import { toldBy } from '../../core/i18n/textError';
import type { Told } from '../../core/i18n/texts';
import { readOnBoard } from '../../core/net/ask';
import { pause } from '../../core/net/pause';
import { harbourQuestion } from '../osm/harbourSquares';
import { harbourName, type OsmHarbour, OsmHarbours } from '../osm/osmHarbour';
import { useUserPOIs } from '../own/useUserPOIs';
import { SEASEEK_POIS } from '../pilot/seaSeekPois';
import { allHarbours, type HarbourNearWay, harboursNearWay, type SeaLooks } from './harboursNearWay';
import { seaLooks } from './seaLooks';
import { askForSquares, squaresOfWay } from './squaresOfWay';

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
    const records = new Map<string, readonly OsmHarbour[]>();
    const looks: SeaLooks = {
      ...seaLooks,
      milesByWater: async (from, to) => (signal.aborted ? null : seaLooks.milesByWater(from, to)),
    };
    let newest = 0;
    const tell = async (squares: number, rest: Pick<HarboursNearWay, 'isAsking' | 'failure'>) => {
      const round = ++newest;
      const byId = new Map([...records.values()].flat().map((record) => [record.id, record]));
      const nameOf = (record: OsmHarbour) => harbourName(record, language).readable;
      const all = allHarbours([...own, ...SEASEEK_POIS], [...byId.values()], nameOf);
      const harbours = await harboursNearWay(legs, all, looks);
      if (!signal.aborted && round === newest) setFound({ harbours, known: records.size, squares, ...rest });
    };
    const look = async () => {
      await pause(PAUSE_MS, signal);
      const squares = await squaresOfWay(legs.flat());
      for (const square of squares) {
        const onBoard = await readOnBoard('overpass', harbourQuestion(square), OsmHarbours);
        if (onBoard) records.set(square, onBoard);
      }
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
