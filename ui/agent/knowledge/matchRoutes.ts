import type { AreaName } from '../../catalogue/areas';
import { type CruisingRoute, ROUTES } from '../../catalogue/passages';
import type { Mention } from './namedPlaces';

const distanceNm = ({ variants }: CruisingRoute) => variants[0]?.distanceNm ?? 0;

const includesArea = (areas: readonly AreaName[], area: AreaName | undefined) =>
  area !== undefined && areas.includes(area);

/** The first and the last place that a question names, in the order in which it is to be sailed; null for one place. */
function endsOf(mentions: readonly Mention[]): [from: Mention, to: Mention] | null {
  const ends = mentions.filter(({ place }) => place.areas.length > 0);
  const [first, last] = [ends[0], ends.at(-1)];
  if (!first || !last || first === last) return null;
  return last.isStart && !first.isStart ? [last, first] : [first, last];
}

/** A way by another stop is told when it is hardly longer. */
const MAX_DETOUR = 1.15;
const MAX_LEGS = 8;

/** The shortest way from area to area by passages of the catalogue; empty without one. */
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
  let best: Chain | null = null;
  let chains: Chain[] = from.map((end) => ({ end, nm: 0, legs: [] }));
  const reachedNm = new Map<AreaName, number>(from.map((area) => [area, 0]));
  for (let leg = 0; leg < MAX_LEGS; leg++) {
    chains = chains.flatMap((way) =>
      passages.flatMap((passage): Chain[] => {
        const [start, end] = passage.areas ?? [];
        const nm = way.nm + distanceNm(passage);
        if (!end || start !== way.end || nm >= (reachedNm.get(end) ?? Number.POSITIVE_INFINITY)) return [];
        reachedNm.set(end, nm);
        return [{ end, nm, legs: [...way.legs, passage] }];
      }),
    );
    for (const way of chains)
      if (to.includes(way.end) && way.nm < (best?.nm ?? Number.POSITIVE_INFINITY)) best = way;
  }
  return best?.legs ?? [];
}

function passagesBetween({ place: start }: Mention, { place: end }: Mention): CruisingRoute[] {
  const [from, to] = [start.areas, end.areas];
  const direct = ROUTES.filter(({ areas }) => includesArea(from, areas?.[0]) && includesArea(to, areas?.[1]));
  // From Europe to the Mediterranean: first what leads into it.
  const isWithin = ({ areas }: CruisingRoute) =>
    includesArea(to, areas?.[0]) || includesArea(from, areas?.[1]);
  direct.sort((a, b) => Number(isWithin(a)) - Number(isWithin(b)));
  const others = ROUTES.filter((route) => !direct.includes(route));
  const viaStops = shortestChain(from, to, others);
  const nm = viaStops.reduce((sum, passage) => sum + distanceNm(passage), 0);
  if (direct.length === 0) return viaStops;
  const isShort = nm <= MAX_DETOUR * Math.min(...direct.map(distanceNm));
  return isShort ? [...direct.slice(0, 1), ...viaStops, ...direct.slice(1)] : direct;
}

/** A general account that leads along a coast, not across an ocean. */
const COASTAL_ACCOUNT = 'AN144';

/** The catalogue's passages that a question is about, the best first. A voyage of several legs isn't cut. */
export function matchRoutes(mentions: readonly Mention[], limit = 5): CruisingRoute[] {
  const ends = endsOf(mentions);
  const between = ends ? passagesBetween(...ends) : [];
  if (between.length > 0) return between.slice(0, Math.max(limit, MAX_LEGS));
  const areas = mentions.flatMap(({ place }) => place.areas);
  const leaving = mentions.some(({ isStart }) => isStart);
  const [first, second] = leaving ? [0, 1] : [1, 0];
  const touchingAreas = [first, second].flatMap((end) =>
    ROUTES.filter((route) => includesArea(areas, route.areas?.[end])),
  );
  const oceans = mentions.flatMap(({ place }) => place.oceans);
  // Of an ocean first the general accounts, then the longest ways across it.
  const acrossOceans = ROUTES.filter(
    ({ id, region }) => oceans.includes(region) && id !== COASTAL_ACCOUNT,
  ).sort((a, b) => Number(a.areas !== null) - Number(b.areas !== null) || distanceNm(b) - distanceNm(a));
  const accounts = ROUTES.filter(({ id }) => mentions.some(({ place }) => place.account === id));
  return [...new Set([...accounts, ...touchingAreas, ...acrossOceans])].slice(0, limit);
}
