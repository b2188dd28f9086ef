import type { LatLng } from '../../../common/sphere';
import { type ContentLanguage, contentLanguage } from '../../core/i18n/language';
import { harbourName, type OsmHarbour } from '../osm/osmHarbour';
import { useUserPOIs } from '../own/useUserPOIs';
import type { SeaSeekPoi } from '../pilot/seaSeekPoi';
import { seaSeekPoisIn } from '../pilot/seaSeekPois';
import { allHarbours, type KnownHarbour } from './harboursNearWay';
import { squaresOfWay, squaresOnBoard } from './squaresOfWay';

/**
 * Merges the sailor's own places, those of the built-in pilot guide ("SeaSeek"), and the OpenStreetMap records that were
 * read for each square degree.
 */
export function mergedHarbours(
  recordsBySquare: ReadonlyMap<string, readonly OsmHarbour[]>,
  userPOIs: readonly SeaSeekPoi[],
  language: ContentLanguage,
): KnownHarbour[] {
  const byId = new Map([...recordsBySquare.values()].flat().map((record) => [record.id, record]));
  const nameOf = (record: OsmHarbour) => harbourName(record, language).readable;
  return allHarbours([...userPOIs, ...seaSeekPoisIn(language)], [...byId.values()], nameOf);
}

/**
 * Returns the harbours that are stored on this computer, without any request: all built-in ones and the sailor's own, but those
 * of OpenStreetMap only near the way.
 */
export async function harboursOnBoard(way: readonly LatLng[]): Promise<KnownHarbour[]> {
  const records = await squaresOnBoard(await squaresOfWay(way));
  return mergedHarbours(records, useUserPOIs.getState().userPOIs, contentLanguage());
}
