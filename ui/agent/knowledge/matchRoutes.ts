import type { AreaName } from '../../catalogue/areas';
import { type CruisingRoute, ROUTES } from '../../catalogue/passages';
import type { Mention } from './mentionsIn';

const distanceNm = ({ variants }: CruisingRoute) => variants[0]?.distanceNm ?? 0;

const includesArea = (areas: readonly AreaName[], area: AreaName | undefined) =>
  area !== undefined && areas.includes(area);

/** Returns the first and the last place that a question names, in sailing order; null if it names only one. */
function startAndEnd(mentions: readonly Mention[]): [from: Mention, to: Mention] | null {
  const ends = mentions.filter(({ place }) => place.areas.length > 0);
  const first = ends[0];
  const last = ends.at(-1);
  if (!first || !last || first === last) return null;
  return last.role === 'start' && first.role !== 'start' ? [last, first] : [first, last];
}

/** A chain of passages is returned in addition to a direct passage if it is at most this many times as long. */
const MAX_DETOUR = 1.15;
const MAX_LEGS = 8;

/** Returns the shortest chain of catalogue passages between two places; empty if there is none. */
function shortestChain(
  from: readonly AreaName[],
  to: readonly AreaName[],
  passages: readonly CruisingRoute[],
): CruisingRoute[] {
  interface Chain {
    end: AreaName;
    nm: number;
    legs: CruisingRoute[];
  }
  // Each round adds a passage to the chains. A chain is dropped if a shorter one has reached the same area.
  let best: Chain | null = null;
  let chains: Chain[] = from.map((end) => ({ end, nm: 0, legs: [] }));
  const reachedNm = new Map<AreaName, number>(from.map((area) => [area, 0]));
  for (let leg = 0; leg < MAX_LEGS; leg++) {
    chains = chains.flatMap((chain) =>
      passages.flatMap((passage): Chain[] => {
        const [start, end] = passage.areas ?? [];
        const nm = chain.nm + distanceNm(passage);
        if (!end || start !== chain.end || nm >= (reachedNm.get(end) ?? Number.POSITIVE_INFINITY)) return [];
        reachedNm.set(end, nm);
        return [{ end, nm, legs: [...chain.legs, passage] }];
      }),
    );
    for (const chain of chains)
      if (to.includes(chain.end) && chain.nm < (best?.nm ?? Number.POSITIVE_INFINITY)) best = chain;
  }
  return best?.legs ?? [];
}

function passagesBetween({ place: start }: Mention, { place: end }: Mention): CruisingRoute[] {
  const from = start.areas;
  const to = end.areas;
  const direct = ROUTES.filter(({ areas }) => includesArea(from, areas?.[0]) && includesArea(to, areas?.[1]));
  // For "Europe to the Mediterranean" the passages that lead into it go first, those within it last.
  const isWithin = ({ areas }: CruisingRoute) =>
    includesArea(to, areas?.[0]) || includesArea(from, areas?.[1]);
  direct.sort((a, b) => Number(isWithin(a)) - Number(isWithin(b)));
  const otherPassages = ROUTES.filter((route) => !direct.includes(route));
  const viaStops = shortestChain(from, to, otherPassages);
  const nm = viaStops.reduce((sum, passage) => sum + distanceNm(passage), 0);
  if (direct.length === 0) return viaStops;
  const isShort = nm <= MAX_DETOUR * Math.min(...direct.map(distanceNm));
  return isShort ? [...direct.slice(0, 1), ...viaStops, ...direct.slice(1)] : direct;
}

/** Id of an overview of sailing along a coast, which doesn't answer a question about crossing the ocean. */
const COASTAL_OVERVIEW = 'AN144';

/**
 * Returns the passages that a question is about, the most relevant first. Between two places there can be up to `MAX_LEGS`, even
 * if `limit` is lower.
 */
export function matchRoutes(mentions: readonly Mention[], limit = 5): CruisingRoute[] {
  const ends = startAndEnd(mentions);
  const passages = ends ? passagesBetween(...ends) : [];
  if (passages.length > 0) return passages.slice(0, Math.max(limit, MAX_LEGS));
  if (mentions.length > 1 && mentions.every(({ place }) => place.position)) return []; // from one harbour to the next
  const areas = mentions.flatMap(({ place }) => place.areas);
  const isLeaving = mentions.some(({ role }) => role === 'start');
  const preferredEnds = isLeaving ? [0, 1] : [1, 0];
  const touchingAreas = preferredEnds.flatMap((endIndex) =>
    ROUTES.filter((route) => includesArea(areas, route.areas?.[endIndex])),
  );
  const oceans = mentions.flatMap(({ place }) => place.oceans);
  // For an ocean: first the overviews, then the longest passages.
  const acrossOceans = ROUTES.filter(
    ({ id, region }) => oceans.includes(region) && id !== COASTAL_OVERVIEW,
  ).sort((a, b) => Number(a.areas !== null) - Number(b.areas !== null) || distanceNm(b) - distanceNm(a));
  const overviews = ROUTES.filter(({ id }) => mentions.some(({ place }) => place.overview === id));
  return [...new Set([...overviews, ...touchingAreas, ...acrossOceans])].slice(0, limit);
}
