import type { Leg } from '../../../common/land/landOnLeg';
import { leadsThroughLock } from '../../../common/land/openings';
import type { Way } from '../../../common/land/waysRoundLand';
import { haversineNm, initialBearingDeg, type LatLng, pathLengthNm } from '../../../common/sphere';
import type { CardPlace } from '../../core/feature';
import { resampleRouteEveryNm } from '../../planning/routes/alongRoute';
import type { OsmHarbour } from '../osm/osmHarbour';
import { recordOf } from '../osm/useHarbourRecord';
import { isBehindBar } from '../pilot/isBehindBar';
import type { SeaSeekPoi } from '../pilot/seaSeekPoi';

/** Maximum distance between a harbour and the way, the boat's planned path. */
export const NEAR_WAY_NM = 30;
/** Spacing of the points along the way from which the distances to harbours are measured. */
const TURNOFF_SPACING_NM = 5;
/** Length of the stretches that the way is divided into. Only the nearest harbours of each stretch are returned. */
const STRETCH_NM = 25;
const MAX_PER_STRETCH = 7;
/**
 * A harbour this close to one end of the way is the departure or the destination, and is left out. Around a single place none is:
 * there somebody looks for the nearest one.
 */
const AT_END_NM = 1;

/** A harbour from any source. */
export interface KnownHarbour extends LatLng {
  id: string;
  name: string;
  kind: Exclude<CardPlace['kind'], 'other'>;
  /** From the built-in list, whose positions are often those of the town. */
  isApproximate: boolean;
  /** Neither built in nor the sailor's own. Such a harbour can lie on a lake or canal without access to the sea. */
  isOnlyInOsm: boolean;
  /** Whether its entrance breaks in an onshore sea: it is no shelter then. */
  hasBar: boolean;
}

/**
 * Whether a way by water leads to the harbour itself without a lock, and not to the beach below a marina on an inland lake. Built-in
 * harbours have access to the sea, be it by a river that the coastline lacks.
 */
export const leadsToHarbour = (
  { points, inlandNm }: Pick<Way, 'points' | 'inlandNm'>,
  { isOnlyInOsm }: Partial<KnownHarbour>,
  maxInlandNm: number,
): boolean => (!isOnlyInOsm || inlandNm[1] <= maxInlandNm) && !leadsThroughLock(points);

export interface HarbourNearWay extends KnownHarbour {
  /** The leg on which the boat turns off. */
  legIndex: number;
  /** Where the boat turns off the way. */
  from: LatLng;
  /** Distance by water from `from`. */
  offNm: number;
  /** True bearing from `from`, in degrees. */
  bearing: number;
}

const KINDS: Partial<Record<string, KnownHarbour['kind']>> = {
  port: 'port',
  marina: 'marina',
  anchorage: 'anchorage',
  harbour: 'port',
};

/**
 * Merges the harbours of all sources: `places` are the built-in pilot guide's (SeaSeek) and the sailor's own, `records` come from
 * OpenStreetMap. A harbour that is in both gets its position from there, which is exact.
 */
export function allHarbours(
  places: readonly (SeaSeekPoi & { otherNames?: readonly string[] })[],
  records: readonly OsmHarbour[],
  nameOf: (harbour: OsmHarbour) => string,
): KnownHarbour[] {
  const matchedRecords = new Set<OsmHarbour>();
  const fromPlaces = places.flatMap((place): KnownHarbour[] => {
    const kind = KINDS[place.type];
    if (!kind) return [];
    const record = recordOf(place, records);
    if (record) matchedRecords.add(record);
    const { lat, lng } = record ?? place;
    const isApproximate = !record && !place.isUserCreated;
    const hasBar = isBehindBar({ lat, lng });
    return [{ id: place.id, name: place.name, lat, lng, kind, isApproximate, isOnlyInOsm: false, hasBar }];
  });
  const fromRecords = records.flatMap((record): KnownHarbour[] => {
    const kind = KINDS[record.kind];
    const name = nameOf(record);
    if (!kind || !name || matchedRecords.has(record)) return [];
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

/** A point of the way where the boat can turn off to a harbour. */
interface Turnoff extends LatLng {
  legIndex: number;
  /** Distance from the start of the way. */
  alongNm: number;
}

/** Returns evenly spaced turn-offs. Short legs share one: an imported track has hundreds of them. */
function turnoffsOf(legs: readonly (readonly LatLng[])[]): Turnoff[] {
  const turnoffs: Turnoff[] = [];
  let legStartNm = 0;
  for (const [legIndex, leg] of legs.entries()) {
    const legNm = pathLengthNm(leg);
    for (const [i, { lat, lng }] of resampleRouteEveryNm(leg, TURNOFF_SPACING_NM).entries()) {
      const alongNm = legStartNm + Math.min(legNm, i * TURNOFF_SPACING_NM);
      const last = turnoffs.at(-1);
      if (!last || alongNm - last.alongNm >= TURNOFF_SPACING_NM / 2)
        turnoffs.push({ lat, lng, legIndex, alongNm });
    }
    legStartNm += legNm;
  }
  return turnoffs;
}

/** Maximum number of turn-offs per harbour, the nearest ones, from which the straight line to it is checked for land. */
const MAX_TURNOFFS = 6;
/** Maximum number of harbours per stretch for which a way round land is searched for. Each search is expensive. */
const MAX_BEHIND_LAND = 7;

/** The land checks and distance searches that `harboursNearWay` needs. `seaAccess` runs them in a worker. */
export interface SeaAccess {
  /** For each leg, its parts that lead over land. */
  findLand(legs: readonly Leg[]): Promise<readonly (readonly unknown[])[]>;
  /** Null if there is no way by water. */
  milesByWater(from: LatLng, to: LatLng & Partial<KnownHarbour>): Promise<number | null>;
}

/** A straight line from a turn-off to a harbour. */
interface Line {
  harbour: KnownHarbour;
  from: Turnoff;
  offNm: number;
}

type Lines = [nearest: Line, ...others: Line[]];

/**
 * Returns, for each harbour within reach, the lines to it, the shortest first. Harbours at the ends of the way are left out.
 */
function linesToHarbours(legs: readonly (readonly LatLng[])[], harbours: readonly KnownHarbour[]): Lines[] {
  const turnoffs = turnoffsOf(legs);
  const isPlace = pathLengthNm(legs.flat()) === 0;
  const ends = isPlace ? [] : [legs[0]?.[0], legs.at(-1)?.at(-1)];
  const isEnd = (harbour: LatLng) =>
    ends.some((end) => end && haversineNm(end.lat, end.lng, harbour.lat, harbour.lng) < AT_END_NM);
  return harbours
    .filter((harbour) => !isEnd(harbour))
    .flatMap((harbour) => {
      const [nearest, ...others] = turnoffs
        .filter(({ lat }) => Math.abs(lat - harbour.lat) <= NEAR_WAY_NM / 60) // cheap test first
        .map((from) => ({ harbour, from, offNm: haversineNm(from.lat, from.lng, harbour.lat, harbour.lng) }))
        .filter(({ offNm }) => offNm <= NEAR_WAY_NM)
        .sort((a, b) => a.offNm - b.offNm)
        .slice(0, MAX_TURNOFFS);
      return nearest ? [[nearest, ...others] satisfies Lines] : [];
    })
    .sort(([a], [b]) => a.offNm - b.offNm);
}

/**
 * Returns the harbours that a boat can run to from a way, in the order of the way. Distances are by water, so that a harbour on
 * the other side of a headland doesn't seem near.
 */
export async function harboursNearWay(
  legs: readonly (readonly LatLng[])[],
  harbours: readonly KnownHarbour[],
  { findLand, milesByWater }: SeaAccess,
): Promise<HarbourNearWay[]> {
  const linesByHarbour = linesToHarbours(legs, harbours);
  const lines = linesByHarbour.flat();
  const land = await findLand(lines.map(({ harbour, from }) => [from, harbour]));
  const clearLines = new Set(
    lines.filter(({ from, harbour }, i) => land[i]?.length === 0 && !leadsThroughLock([from, harbour])),
  );

  const maySearchRoundLand = quotaPerStretch(MAX_BEHIND_LAND);
  const reachable: Line[] = [];
  for (const harbourLines of linesByHarbour) {
    const [nearest] = harbourLines;
    const straight = harbourLines.find((line) => clearLines.has(line));
    // From the nearest turn-off, a way round land can be shorter than the straight line from a farther one.
    const isBehindLand = straight !== nearest && maySearchRoundLand(nearest);
    const roundLandNm = isBehindLand ? await milesByWater(nearest.from, nearest.harbour) : null;
    const limitNm = straight?.offNm ?? NEAR_WAY_NM;
    if (roundLandNm !== null && roundLandNm < limitNm) reachable.push({ ...nearest, offNm: roundLandNm });
    else if (straight) reachable.push(straight);
  }
  return reachable
    .sort((a, b) => a.offNm - b.offNm)
    .filter(quotaPerStretch(MAX_PER_STRETCH))
    .sort((a, b) => a.from.alongNm - b.from.alongNm || a.offNm - b.offNm)
    .map(({ harbour, from: { lat, lng, legIndex }, offNm }) => ({
      ...harbour,
      legIndex,
      offNm,
      from: { lat, lng },
      bearing: Math.round(initialBearingDeg(lat, lng, harbour.lat, harbour.lng)) % 360,
    }));
}

/** Returns a filter that accepts at most `max` lines from each stretch of the way. */
function quotaPerStretch(max: number): (line: Line) => boolean {
  const counts = new Map<number, number>();
  return ({ from }) => {
    const stretch = Math.floor(from.alongNm / STRETCH_NM);
    const count = (counts.get(stretch) ?? 0) + 1;
    counts.set(stretch, count);
    return count <= max;
  };
}
