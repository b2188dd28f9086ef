import { QUAY_NM } from '../../../common/land/inlandEnds';
import { haversineNm, type LatLng } from '../../../common/sphere';
import type { CardPlace } from '../../core/feature';
import { contentLanguage } from '../../core/i18n/language';
import { isInland, isNearLand } from '../../geo/land/landNearby';
import { harbourName, type OsmHarbour } from '../osm/osmHarbour';
import { recordOf } from '../osm/useHarbourRecord';
import { useUserPOIs } from '../own/useUserPOIs';
import { isBehindBar } from '../pilot/isBehindBar';
import { seaSeekPoisIn } from '../pilot/seaSeekPois';
import { squaresOfWay, squaresOnBoard } from './squaresOfWay';

/** A harbour or anchorage that a yacht can enter, from any source. */
export interface KnownHarbour extends LatLng {
  id: string;
  name: string;
  kind: Exclude<CardPlace['kind'], 'other'>;
  /** From the built-in list, whose positions are often those of the town. */
  isApproximate: boolean;
  /** Neither built in nor the sailor's own: nobody has checked that it has access to the sea. */
  isOnlyInOsm: boolean;
  /** Whether its entrance breaks in an onshore sea: it is no shelter then. */
  hasBar: boolean;
}

const KINDS: Partial<Record<string, KnownHarbour['kind']>> = {
  port: 'port',
  marina: 'marina',
  anchorage: 'anchorage',
  harbour: 'port',
};

/** OpenStreetMap has many anchorages where ships wait, miles out at sea. Without land this close one gives no shelter. */
const ANCHORAGE_TO_LAND_NM = 1;

/** Whether a yacht finds shelter at a place of OpenStreetMap, and not a marina on an inland lake or canal, or the open sea. */
const isRefuge = (place: LatLng, kind: KnownHarbour['kind']) =>
  !isInland(place, QUAY_NM) && (kind !== 'anchorage' || isNearLand(place, ANCHORAGE_TO_LAND_NM) !== false);

/**
 * Returns the harbours of all sources, each once: the sailor's own places, those of the built-in pilot guide ("SeaSeek"), and the
 * OpenStreetMap records that were read for each square degree. A harbour that is in both gets its position from there, which is exact.
 */
export function knownHarbours(recordsBySquare: ReadonlyMap<string, readonly OsmHarbour[]>): KnownHarbour[] {
  const language = contentLanguage();
  const records = [
    ...new Map([...recordsBySquare.values()].flat().map((record) => [record.id, record])).values(),
  ];
  const matchedRecords = new Set<OsmHarbour>();
  const fromPlaces = [...useUserPOIs.getState().userPOIs, ...seaSeekPoisIn(language)].flatMap(
    (place): KnownHarbour[] => {
      const kind = KINDS[place.type];
      if (!kind) return [];
      const record = recordOf(place, records);
      if (record) matchedRecords.add(record);
      const { lat, lng } = record ?? place;
      const isApproximate = !record && !place.isUserCreated;
      const hasBar = isBehindBar({ lat, lng });
      return [{ id: place.id, name: place.name, lat, lng, kind, isApproximate, isOnlyInOsm: false, hasBar }];
    },
  );
  const fromRecords = records.flatMap((record): KnownHarbour[] => {
    const kind = KINDS[record.kind];
    const name = harbourName(record, language).readable;
    if (!kind || !name || matchedRecords.has(record) || !isRefuge(record, kind)) return [];
    const { id, lat, lng } = record;
    const hasBar = isBehindBar(record);
    return [{ id, name, lat, lng, kind, isApproximate: false, isOnlyInOsm: true, hasBar }];
  });
  return withoutDuplicates([...fromPlaces, ...fromRecords]);
}

/** OpenStreetMap can have a harbour twice, as a point and as an area. Harbours of one name within two miles are the same. */
function withoutDuplicates(harbours: readonly KnownHarbour[]): KnownHarbour[] {
  const keptByName = new Map<string, KnownHarbour[]>();
  return harbours.filter((harbour) => {
    const sameName = keptByName.get(harbour.name) ?? [];
    if (sameName.some(({ lat, lng }) => haversineNm(lat, lng, harbour.lat, harbour.lng) < 2)) return false;
    keptByName.set(harbour.name, [...sameName, harbour]);
    return true;
  });
}

/**
 * Returns the harbours that are stored on this computer, without any request: all built-in ones and the sailor's own, but those
 * of OpenStreetMap only near the way.
 */
export async function harboursOnBoard(way: readonly LatLng[]): Promise<KnownHarbour[]> {
  return knownHarbours(await squaresOnBoard(await squaresOfWay(way)));
}
