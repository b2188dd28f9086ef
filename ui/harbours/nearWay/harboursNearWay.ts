import type { Leg } from '../../../common/land/landOnLeg';
import { haversineNm, initialBearingDeg, type LatLng, pathLengthNm } from '../../../common/sphere';
import type { CardPlace } from '../../core/feature';
import { resampleRouteEveryNm } from '../../planning/routes/alongRoute';
import type { OsmHarbour } from '../osm/osmHarbour';
import { recordOf } from '../osm/useHarbourRecord';
import type { SeaSeekPoi } from '../pilot/seaSeekPoi';

export const NEAR_WAY_NM = 30;
/** The way is looked at from a place every so many miles. */
const APART_NM = 5;
/** Of each stretch so many are kept, the nearest. */
const STRETCH_NM = 25;
const MOST_IN_STRETCH = 7;
/** What lies nearer to the way's ends is where it begins or leads to. */
const AT_END_NM = 1;

/** A harbour of any source. */
export interface KnownHarbour extends LatLng {
  id: string;
  name: string;
  kind: Exclude<CardPlace['kind'], 'other'>;
  /** Its position is often the town's. */
  isApproximate: boolean;
}

export interface HarbourNearWay extends KnownHarbour {
  /** The leg from which it is nearest. */
  legIndex: number;
  /** Where the boat leaves the way for it. */
  from: LatLng;
  /** From there, by water. */
  offNm: number;
  /** Degrees true, from there. */
  bearing: number;
}

const KINDS: Partial<Record<string, KnownHarbour['kind']>> = {
  port: 'port',
  marina: 'marina',
  anchorage: 'anchorage',
  harbour: 'port',
};

/** The harbours of all sources, each once. Where OpenStreetMap knows one of the others, its position counts. */
export function allHarbours(
  places: readonly SeaSeekPoi[],
  records: readonly OsmHarbour[],
  nameOf: (harbour: OsmHarbour) => string,
): KnownHarbour[] {
  const named = new Set<OsmHarbour>();
  const known = places.flatMap((place): KnownHarbour[] => {
    const kind = KINDS[place.type];
    if (!kind) return [];
    const record = recordOf(place, records);
    if (record) named.add(record);
    const { lat, lng } = record ?? place;
    const isApproximate = !record && !place.isUserCreated;
    return [{ id: place.id, name: place.name, lat, lng, kind, isApproximate }];
  });
  const others = records.flatMap((record): KnownHarbour[] => {
    const [kind, name] = [KINDS[record.kind], nameOf(record)];
    if (!kind || !name || named.has(record)) return [];
    return [{ id: record.id, name, lat: record.lat, lng: record.lng, kind, isApproximate: false }];
  });
  return withoutTwins([...known, ...others]);
}

/** A harbour can be drawn twice, as a point and as an area. */
function withoutTwins(harbours: readonly KnownHarbour[]): KnownHarbour[] {
  const kept = new Map<string, KnownHarbour[]>();
  return harbours.filter((harbour) => {
    const same = kept.get(harbour.name) ?? [];
    if (same.some(({ lat, lng }) => haversineNm(lat, lng, harbour.lat, harbour.lng) < 2)) return false;
    kept.set(harbour.name, [...same, harbour]);
    return true;
  });
}

interface Turning extends LatLng {
  legIndex: number;
  alongNm: number;
}

/** Places along the way from which a boat can turn off; an imported track has hundreds of short legs. */
function turnings(legs: readonly (readonly LatLng[])[]): Turning[] {
  const places: Turning[] = [];
  let beforeNm = 0;
  for (const [legIndex, leg] of legs.entries()) {
    const legNm = pathLengthNm(leg);
    for (const [i, { lat, lng }] of resampleRouteEveryNm(leg, APART_NM).entries()) {
      const alongNm = beforeNm + Math.min(legNm, i * APART_NM);
      const last = places.at(-1);
      if (!last || alongNm - last.alongNm >= APART_NM / 2) places.push({ lat, lng, legIndex, alongNm });
    }
    beforeNm += legNm;
  }
  return places;
}

/** From so many turnings a straight line to a harbour is tried, the nearest first. */
const MOST_TURNINGS = 6;
/** Of each stretch so many harbours that lie behind land are looked at, the nearest first. */
const MOST_BEHIND_LAND = 7;

/** Answered by a worker. */
export interface SeaLooks {
  /** Where legs lead over land. */
  findLand(legs: readonly Leg[]): Promise<readonly (readonly unknown[])[]>;
  /** Null where no way leads there. */
  milesByWater(from: LatLng, to: LatLng): Promise<number | null>;
}

interface Line {
  harbour: KnownHarbour;
  from: Turning;
  offNm: number;
}

/**
 * The harbours that a boat can run to from a way, in its order. Their distance is by water, so that none is near that lies on
 * another coast.
 */
export async function harboursNearWay(
  legs: readonly (readonly LatLng[])[],
  harbours: readonly KnownHarbour[],
  { findLand, milesByWater }: SeaLooks,
): Promise<HarbourNearWay[]> {
  const places = turnings(legs);
  const ends = [legs[0]?.[0], legs.at(-1)?.at(-1)];
  const isEnd = (harbour: LatLng) =>
    ends.some((end) => end && haversineNm(end.lat, end.lng, harbour.lat, harbour.lng) < AT_END_NM);
  const linesOf = (harbour: KnownHarbour): Line[] =>
    places
      .filter(({ lat }) => Math.abs(lat - harbour.lat) <= NEAR_WAY_NM / 60)
      .map((from) => ({ harbour, from, offNm: haversineNm(from.lat, from.lng, harbour.lat, harbour.lng) }))
      .filter(({ offNm }) => offNm <= NEAR_WAY_NM)
      .sort((a, b) => a.offNm - b.offNm)
      .slice(0, MOST_TURNINGS);
  const near = harbours
    .flatMap((harbour) => (isEnd(harbour) ? [] : [linesOf(harbour)]))
    .filter((lines) => lines.length > 0)
    .sort(([a], [b]) => (a as Line).offNm - (b as Line).offNm);
  const all = near.flat();
  const land = await findLand(all.map(({ harbour, from }) => [from, harbour]));
  const clear = new Set(all.filter((_, i) => land[i]?.length === 0));

  const mayLookBehindLand = eachStretch(MOST_BEHIND_LAND);
  const reached: Line[] = [];
  for (const lines of near) {
    const [nearest] = lines as [Line];
    const straight = lines.find((line) => clear.has(line));
    const isBehindLand = straight !== nearest && mayLookBehindLand(nearest);
    const nm = isBehindLand ? await milesByWater(nearest.from, nearest.harbour) : null;
    const limitNm = straight?.offNm ?? NEAR_WAY_NM;
    if (nm !== null && nm < limitNm) reached.push({ ...nearest, offNm: nm });
    else if (straight) reached.push(straight);
  }
  return reached
    .sort((a, b) => a.offNm - b.offNm)
    .filter(eachStretch(MOST_IN_STRETCH))
    .sort((a, b) => a.from.alongNm - b.from.alongNm || a.offNm - b.offNm)
    .map(({ harbour, from: { lat, lng, legIndex }, offNm }) => ({
      ...harbour,
      legIndex,
      offNm,
      from: { lat, lng },
      bearing: Math.round(initialBearingDeg(lat, lng, harbour.lat, harbour.lng)) % 360,
    }));
}

/** Lets so many of each stretch pass. */
function eachStretch(most: number): (line: Line) => boolean {
  const counts = new Map<number, number>();
  return ({ from }) => {
    const stretch = Math.floor(from.alongNm / STRETCH_NM);
    const count = (counts.get(stretch) ?? 0) + 1;
    counts.set(stretch, count);
    return count <= most;
  };
}
