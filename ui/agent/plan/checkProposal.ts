import { haversineNm, type LatLng } from '../../../common/sphere';
import { findWaysRoundLand, isNearOpenWater } from '../../geo/ways/routeAroundLand';
import type { KnownHarbour } from '../../harbours/nearWay/harboursNearWay';
import { harboursOnBoard } from '../../harbours/nearWay/harboursOnBoard';
import { otherNamesOf } from '../../harbours/pilot/portNames';
import { SEASEEK_POIS } from '../../harbours/pilot/seaSeekPois';
import { foldedWords } from '../knowledge/namedPlaces';
import type { ProposedRoute, ProposedStop } from './proposals';

export interface CheckedStop extends ProposedStop {
  /** "known" harbours have their own position, which is often "approximate"; any other is the model's word alone. */
  position: 'known' | 'approximate' | 'unchecked';
  /** Where the boat turns on the way to it, round land. */
  turns: readonly LatLng[];
}

export type LeftOut = { name: string; why: 'nowhere' | 'inland' | 'noWay' };

export interface CheckedRoute {
  name: string;
  stops: readonly CheckedStop[];
  leftOut: readonly LeftOut[];
  /** By water. */
  distanceNm: number;
}

/** A harbour of that name so near is the one that is meant. */
const SAME_NAME_NM = 30;
/** With more words it may be a place at sea: "Off Cap Corse, north of Bastia". */
const LONGER_NAME_NM = 5;
/** Names that many places have. */
const GENERIC_NAME = /^(port|porto|puerto|marina|bay|baie|anse|cala|harbour|harbor|anchorage|mouillage)$/;

const countries = new Map(SEASEEK_POIS.map(({ id, country }) => [id, country]));

/** How near a harbour has to lie to be the one that is meant; 0 for one of another name. */
function maxOffsetNm({ id, name }: KnownHarbour, asked: string): number {
  const country = countries.get(id);
  const names = [name, ...(country ? otherNamesOf(country, name) : [])].map((one) =>
    foldedWords(one).join(' '),
  );
  const isWithin = (a: string, b: string) => a !== '' && !GENERIC_NAME.test(a) && ` ${b} `.includes(` ${a} `);
  if (names.some((own) => isWithin(asked, own))) return SAME_NAME_NM;
  return names.some((own) => isWithin(own, asked)) ? LONGER_NAME_NM : 0;
}

async function knownHarbour(stop: ProposedStop): Promise<KnownHarbour | null> {
  const asked = foldedWords(stop.name).join(' ');
  const milesTo = ({ lat, lng }: LatLng) => haversineNm(stop.lat, stop.lng, lat, lng);
  const near = (await harboursOnBoard([stop])).filter(
    (harbour) => milesTo(harbour) < maxOffsetNm(harbour, asked),
  );
  return near.sort((a, b) => milesTo(a) - milesTo(b))[0] ?? null;
}

/**
 * What of a proposed route can be sailed: its stops near open water, joined by ways round land. Whatever can't be is left
 * out, and told.
 */
export async function checkProposal({ name, waypoints, unreadable }: ProposedRoute): Promise<CheckedRoute> {
  const stops: CheckedStop[] = [];
  const leftOut: LeftOut[] = unreadable.map((name) => ({ name, why: 'nowhere' }));
  let distanceNm = 0;
  for (const stop of waypoints) {
    const harbour = await knownHarbour(stop);
    const { lat, lng } = harbour ?? stop;
    if (!(await isNearOpenWater({ lat, lng }))) {
      leftOut.push({ name: stop.name, why: 'inland' });
      continue;
    }
    const last = stops.at(-1);
    const [way] = last
      ? await findWaysRoundLand({ lat: last.lat, lng: last.lng }, { lat, lng }, { isDrawn: true }).catch(
          () => [],
        )
      : [];
    if (last && !way) {
      leftOut.push({ name: stop.name, why: 'noWay' });
      continue;
    }
    distanceNm += way?.distanceNm ?? 0;
    const position = harbour ? (harbour.isApproximate ? 'approximate' : 'known') : 'unchecked';
    stops.push({ name: stop.name, lat, lng, position, turns: way?.points.slice(1, -1) ?? [] });
  }
  return { name, stops, leftOut, distanceNm };
}
