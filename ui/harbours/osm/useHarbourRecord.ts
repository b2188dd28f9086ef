import { useEffect, useState } from 'react';
import { boxAround, haversineNm, type LatLng } from '../../../common/sphere';
import { withoutAccents } from '../../../common/withoutAccents';
import { asyncEffect } from '../../core/asyncEffect';
import { readOnBoard } from '../../core/net/ask';
import { harbourQuestion, squaresIn } from './harbourSquares';
import { type OsmHarbour, OsmHarbours } from './osmHarbour';

type Named = LatLng & { name: string };

const NEAR_NM = 2;
/** Wider than two miles up to 70° of latitude. */
const MARGIN_DEG = 0.1;

const plain = (name: string) =>
  withoutAccents(name)
    .replace(/[^a-z0-9]+/g, ' ')
    .trim();

/** The nearest record within two miles whose name is the place's, or holds it: "Port Vauban" for "Port Vauban, Antibes". */
export function recordOf({ name, lat, lng }: Named, records: readonly OsmHarbour[]): OsmHarbour | null {
  const called = plain(name.split(',')[0] ?? '');
  const milesTo = (one: LatLng) => haversineNm(lat, lng, one.lat, one.lng);
  const [nearest = null] = records
    .filter((one) => Math.abs(one.lat - lat) <= NEAR_NM / 60) // asked for a thousand places at once
    .filter((one) => called && milesTo(one) <= NEAR_NM && ` ${plain(one.name)} `.includes(` ${called} `))
    .sort((a, b) => milesTo(a) - milesTo(b));
  return nearest;
}

/** What OpenStreetMap says of a place, if its harbours have been seen on the chart before. Asks no service. */
export function useHarbourRecord(place: Named | null): OsmHarbour | null {
  const [found, setFound] = useState<{ place: Named; record: OsmHarbour | null } | null>(null);
  useEffect(() => {
    if (!place) return;
    const box = boxAround([place], MARGIN_DEG);
    const squares = (box ? squaresIn(box) : []).map((square) =>
      readOnBoard('overpass', harbourQuestion(square), OsmHarbours),
    );
    return asyncEffect(async (signal) => {
      const records = (await Promise.all(squares)).flatMap((harbours) => harbours ?? []);
      if (!signal.aborted) setFound({ place, record: recordOf(place, records) });
    });
  }, [place]);
  return found?.place === place ? found.record : null;
}
