import { haversineNm, type LatLng } from '../../../common/sphere';
import { findWaysRoundLand, isNearOpenWater } from '../../geo/ways/routeAroundLand';
import { harboursOnBoard, type KnownHarbour } from '../../harbours/nearWay/knownHarbours';
import { SEASEEK_POIS } from '../../harbours/pilot/seaSeekPois';
import { foldedWords } from '../knowledge/namedPlaces';
import type { ProposedRoute, ProposedStop } from './proposals';

export interface CheckedStop extends ProposedStop {
  /**
   * "known" and "approximate" positions are those of a harbour in the program's data, "unchecked" ones were written by
   * the model.
   */
  position: 'known' | 'approximate' | 'unchecked';
  /** Turning points that lead round land on the leg to this stop. */
  turns: readonly LatLng[];
}

/** A stop that was dropped: "nowhere" has no valid position, "inland" no water near it, "noWay" no way from the stop before. */
export type LeftOut = { name: string; reason: 'nowhere' | 'inland' | 'noWay' };

export interface CheckedRoute {
  name: string;
  stops: readonly CheckedStop[];
  leftOut: readonly LeftOut[];
  /** By water. */
  distanceNm: number;
}

/** A harbour whose name is or contains the stop's is the proposed stop if it lies within this distance. */
const SAME_NAME_NM = 30;
/**
 * Stricter limit for a stop whose name only contains the harbour's. It can be another place: "Off Cap Corse, north of Bastia".
 */
const CONTAINED_NAME_NM = 5;
/** Words that are no name by themselves. */
const GENERIC_NAME = /^(port|porto|puerto|marina|bay|baie|anse|cala|harbour|harbor|anchorage|mouillage)$/;

/** SeaSeek is the built-in pilot guide. */
const otherNamesById = new Map(SEASEEK_POIS.map(({ id, name, otherNames }) => [id, [name, ...otherNames]]));

/** Returns how far a harbour may lie from a proposed stop to count as the same place; 0 if the names differ. */
function maxOffsetNm({ id, name }: KnownHarbour, stopWords: string): number {
  const harbourNames = [name, ...(otherNamesById.get(id) ?? [])].map((harbourName) =>
    foldedWords(harbourName).join(' '),
  );
  const isWithin = (a: string, b: string) => a !== '' && !GENERIC_NAME.test(a) && ` ${b} `.includes(` ${a} `);
  if (harbourNames.some((harbourName) => isWithin(stopWords, harbourName))) return SAME_NAME_NM;
  return harbourNames.some((harbourName) => isWithin(harbourName, stopWords)) ? CONTAINED_NAME_NM : 0;
}

/** Returns the known harbour that a proposed stop means, or null. */
async function knownHarbour(stop: ProposedStop): Promise<KnownHarbour | null> {
  const stopWords = foldedWords(stop.name).join(' ');
  const distanceNmTo = ({ lat, lng }: LatLng) => haversineNm(stop.lat, stop.lng, lat, lng);
  const nearHarbours = (await harboursOnBoard([stop])).filter(
    (harbour) => distanceNmTo(harbour) < maxOffsetNm(harbour, stopWords),
  );
  return nearHarbours.sort((a, b) => distanceNmTo(a) - distanceNmTo(b))[0] ?? null;
}

/**
 * Checks a proposed route: keeps the stops that a boat can reach and joins them round land. `leftOut` lists the others with
 * the reason.
 */
export async function checkProposal({ name, waypoints, unreadable }: ProposedRoute): Promise<CheckedRoute> {
  const stops: CheckedStop[] = [];
  const leftOut: LeftOut[] = unreadable.map((name) => ({ name, reason: 'nowhere' }));
  let distanceNm = 0;
  for (const stop of waypoints) {
    const harbour = await knownHarbour(stop);
    const { lat, lng } = harbour ?? stop;
    if (!(await isNearOpenWater({ lat, lng }))) {
      leftOut.push({ name: stop.name, reason: 'inland' });
      continue;
    }
    const last = stops.at(-1);
    const [way] = last
      ? await findWaysRoundLand({ lat: last.lat, lng: last.lng }, { lat, lng }, { isDrawn: true }).catch(
          () => [],
        )
      : [];
    if (last && !way) {
      leftOut.push({ name: stop.name, reason: 'noWay' });
      continue;
    }
    distanceNm += way?.distanceNm ?? 0;
    const position = harbour ? (harbour.isApproximate ? 'approximate' : 'known') : 'unchecked';
    stops.push({ name: stop.name, lat, lng, position, turns: way?.points.slice(1, -1) ?? [] });
  }
  return { name, stops, leftOut, distanceNm };
}
