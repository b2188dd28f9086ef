import { isInSeason, type Season, seasonWhere } from '../core/i18n/seasons';
import type { AreaName } from './areas';
import { type CruisingRoute, type DavivuPlan, findRouteById, routesOf } from './passages';

const LEG_ESTIMATE_SPEED_KN = 6;

/** What the catalogue knows of one leg of a voyage. */
export interface DavivuLegAnalysis {
  areas: readonly [from: AreaName, to: AreaName];
  months: Season;
  /** Null where the catalogue has none. */
  route: CruisingRoute | null;
  /** Whole miles, the mean of all its ways. */
  distanceNm: number | null;
  /** Whole days at 6 knots. */
  estimatedDays: number | null;
  /** The part of its season in which tropical storms pass; null where that isn't known. */
  storms: Season | null;
}

function legOf(route: CruisingRoute): DavivuLegAnalysis[] {
  const { areas, bestTime, tropicalStorms, variants } = route;
  if (!areas) return [];
  const sum = variants.reduce((nm, variant) => nm + variant.distanceNm, 0);
  const distanceNm = Math.round(sum / variants.length);
  return [
    {
      areas,
      months: bestTime,
      route,
      distanceNm,
      estimatedDays: Math.round(distanceNm / (24 * LEG_ESTIMATE_SPEED_KN)),
      storms:
        tropicalStorms &&
        seasonWhere((month) => isInSeason(bestTime, month) && isInSeason(tropicalStorms, month)),
    },
  ];
}

/** The legs of a voyage in the order in which they are sailed. */
export const analyzeDavivuLegs = ({ legs }: DavivuPlan): DavivuLegAnalysis[] =>
  legs.flatMap((leg) => {
    if (typeof leg === 'string') return legOf(findRouteById(leg) as CruisingRoute);
    const { areas, months } = leg;
    const unknown = { route: null, distanceNm: null, estimatedDays: null, storms: null };
    return [{ areas, months, ...unknown }];
  });

/** The places that a voyage calls at, one after the other. */
export function placesOf(plan: DavivuPlan): AreaName[] {
  const legs = analyzeDavivuLegs(plan).map(({ areas }) => areas);
  return [...legs.slice(0, 1).map(([from]) => from), ...legs.map(([, to]) => to)];
}

/** Miles of all its passages by their usual ways. A leg without a passage isn't in them. */
export const totalDistanceNm = (plan: DavivuPlan): number =>
  plan.legs.reduce(
    (nm, leg) => nm + ((typeof leg === 'string' && findRouteById(leg)?.variants[0]?.distanceNm) || 0),
    0,
  );

/** When the voyage begins. */
export const recommendedTime = (plan: DavivuPlan): Season => analyzeDavivuLegs(plan)[0]?.months ?? [];

/** All months in which tropical storms pass anywhere on its way. */
export function stormsOnTheWay(plan: DavivuPlan): Season {
  const storms = routesOf(plan).flatMap(({ tropicalStorms }) => tropicalStorms ?? []);
  return seasonWhere((month) => isInSeason(storms, month));
}
