import type { LatLng } from '../../../common/sphere';
import { type ContentLanguage, contentLanguage } from '../../core/i18n/language';
import { harbourName, type OsmHarbour } from '../osm/osmHarbour';
import { useUserPOIs } from '../own/useUserPOIs';
import type { SeaSeekPoi } from '../pilot/seaSeekPoi';
import { SEASEEK_POIS } from '../pilot/seaSeekPois';
import { allHarbours, type KnownHarbour } from './harboursNearWay';
import { squaresOfWay, squaresOnBoard } from './squaresOfWay';

/** The sailor's own places, the built-in ones, and what OpenStreetMap has told of some squares. */
export function harboursIn(
  records: ReadonlyMap<string, readonly OsmHarbour[]>,
  own: readonly SeaSeekPoi[],
  language: ContentLanguage,
): KnownHarbour[] {
  const byId = new Map([...records.values()].flat().map((record) => [record.id, record]));
  const nameOf = (record: OsmHarbour) => harbourName(record, language).readable;
  return allHarbours([...own, ...SEASEEK_POIS], [...byId.values()], nameOf);
}

/** All harbours of which the program knows without asking anybody; those of OpenStreetMap as far as they lie near a way. */
export async function harboursOnBoard(way: readonly LatLng[]): Promise<KnownHarbour[]> {
  const records = await squaresOnBoard(await squaresOfWay(way));
  return harboursIn(records, useUserPOIs.getState().userPOIs, contentLanguage());
}
