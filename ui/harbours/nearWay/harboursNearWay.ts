import { leadsThroughLock } from '../../../common/land/openings';
import { haversineNm, initialBearingDeg, type LatLng, pathLengthNm } from '../../../common/sphere';
import { findClosedStretches } from '../../geo/ways/routeAroundLand';
import { resampleRouteEveryNm } from '../../planning/routes/alongRoute';
import type { KnownHarbour } from './knownHarbours';
import { NEAR_WAY_NM } from './squaresOfWay';
import { wayToHarbour } from './wayToHarbour';

/** Spacing of the points along the way from which the distances to harbours are measured. */
const TURNOFF_SPACING_NM = 5;
/** Length of the stretches that the way is divided into. */
const STRETCH_NM = 25;
/** Only the nearest harbours of each stretch are returned. */
const MAX_PER_STRETCH = 7;
/** Maximum number of harbours per stretch for which a way round land is searched for. Each search is expensive. */
const MAX_BEHIND_LAND = 7;
/** Maximum number of turn-offs per harbour, the nearest ones, from which the straight line to it is checked. */
const MAX_TURNOFFS = 6;
/**
 * A harbour this close to one end of the way is the departure or the destination, and is left out. Around a single place none is:
 * there somebody looks for the nearest one.
 */
const AT_END_NM = 1;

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

/** The way from a turn-off to a harbour. */
interface Line {
  harbour: KnownHarbour;
  from: Turnoff;
  offNm: number;
}

type Lines = [nearest: Line, ...others: Line[]];

/** Returns, for each harbour within reach, the straight lines to it, the shortest first. Harbours at the ends of the way are left out. */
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
 * the other side of a headland doesn't seem near. After an abort it returns those found by then, at least the nearest.
 */
export async function harboursNearWay(
  legs: readonly (readonly LatLng[])[],
  harbours: readonly KnownHarbour[],
  signal?: AbortSignal,
): Promise<HarbourNearWay[]> {
  const linesByHarbour = linesToHarbours(legs, harbours);
  const lines = linesByHarbour.flat();
  const stretches = await findClosedStretches(lines.map(({ harbour, from }) => [from, harbour]));
  const clearLines = new Set(
    lines.filter(({ from, harbour }, i) => stretches[i]?.length === 0 && !leadsThroughLock([from, harbour])),
  );

  const maySearchRoundLand = quotaPerStretch(MAX_BEHIND_LAND);
  const examined = linesByHarbour.flatMap((harbourLines) => {
    const [nearest] = harbourLines;
    const straight = harbourLines.find((line) => clearLines.has(line));
    // From the nearest turn-off, a way round land can be shorter than the straight line from a farther one.
    const isBehindLand = straight !== nearest && maySearchRoundLand(nearest);
    return [...(straight ? [straight] : []), ...(isBehindLand ? [nearest] : [])];
  });
  const reached = new Map<string, Line>();
  for (const line of examined.sort((a, b) => a.offNm - b.offNm)) {
    const { harbour, from, offNm } = line;
    const isNearer = (other: Line) => stretchOf(other) === stretchOf(line) && other.offNm <= offNm;
    if ([...reached.values()].filter(isNearer).length >= MAX_PER_STRETCH) continue; // no way is shorter than the straight line
    const way = await wayToHarbour(harbour, from);
    if (way && way.distanceNm <= (reached.get(harbour.id)?.offNm ?? NEAR_WAY_NM))
      reached.set(harbour.id, { harbour: { ...harbour, hasBar: way.hasBar }, from, offNm: way.distanceNm });
    if (signal?.aborted && reached.size > 0) break;
  }
  return [...reached.values()]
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

const stretchOf = ({ from }: Line) => Math.floor(from.alongNm / STRETCH_NM);

/** Returns a filter that accepts at most `max` lines from each stretch of the way. */
function quotaPerStretch(max: number): (line: Line) => boolean {
  const counts = new Map<number, number>();
  return (line) => {
    const stretch = stretchOf(line);
    const count = (counts.get(stretch) ?? 0) + 1;
    counts.set(stretch, count);
    return count <= max;
  };
}
