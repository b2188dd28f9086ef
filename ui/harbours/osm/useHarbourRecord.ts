import { useEffect, useState } from 'react';
import { create } from 'zustand';
import { boxAround, haversineNm, type LatLng } from '../../../common/sphere';
import { withoutAccents } from '../../../common/withoutAccents';
import { asyncEffect } from '../../core/asyncEffect';
import { readStoredData } from '../../core/net/ask';
import { harboursQuery, squaresIn } from './harbourSquares';
import { type OsmHarbour, OsmHarbours } from './osmHarbour';

interface Named extends LatLng {
  name: string;
  otherNames?: readonly string[];
}

const MAX_DISTANCE_NM = 2;
/** Margin around a place in which records are searched for: over two miles in every direction, up to a latitude of 70°. */
const MARGIN_DEG = 0.1;

/** The name in lower case, without accents and punctuation. */
const normalized = (name: string) =>
  withoutAccents(name)
    .replace(/[^a-z0-9]+/g, ' ')
    .trim();

/**
 * Returns the nearest record within two miles whose name contains one of the place's. The part of the place's name after a comma
 * is ignored: "Port Vauban, Antibes" matches "Port Vauban".
 */
export function recordOf(
  { name, otherNames = [], lat, lng }: Named,
  records: readonly OsmHarbour[],
): OsmHarbour | null {
  const distanceNm = (record: LatLng) => haversineNm(lat, lng, record.lat, record.lng);
  const near = records
    .filter((record) => Math.abs(record.lat - lat) <= MAX_DISTANCE_NM / 60) // cheap test first: runs for thousands of places
    .filter((record) => distanceNm(record) <= MAX_DISTANCE_NM);
  if (near.length === 0) return null;
  const wantedNames = [name, ...otherNames].flatMap((known) => normalized(known.split(',')[0] ?? '') || []);
  const hasName = (record: Named) =>
    wantedNames.some((wantedName) => ` ${normalized(record.name)} `.includes(` ${wantedName} `));
  const [nearest = null] = near.filter(hasName).sort((a, b) => distanceNm(a) - distanceNm(b));
  return nearest;
}

/** How many times the chart has loaded harbours: each time there may be more records in the cache. */
const useLoadCount = create(() => ({ count: 0 }));
export const noteHarboursLoaded = () => useLoadCount.setState(({ count }) => ({ count: count + 1 }));

/** Returns the OpenStreetMap record of a place from the cache, or null until the chart has loaded it. Sends no request. */
export function useHarbourRecord(place: Named | null): OsmHarbour | null {
  const [match, setMatch] = useState<{ place: Named; record: OsmHarbour | null } | null>(null);
  const loadCount = useLoadCount((s) => s.count);
  // biome-ignore lint/correctness/useExhaustiveDependencies: reads the cache again when the chart has loaded harbours
  useEffect(() => {
    if (!place) return;
    const box = boxAround([place], MARGIN_DEG);
    const squares = (box ? squaresIn(box) : []).map((square) =>
      readStoredData('overpass', harboursQuery(square), OsmHarbours),
    );
    return asyncEffect(async (signal) => {
      const records = (await Promise.all(squares)).flatMap((harbours) => harbours ?? []);
      if (!signal.aborted) setMatch({ place, record: recordOf(place, records) });
    });
  }, [place, loadCount]);
  return match?.place === place ? match.record : null;
}
