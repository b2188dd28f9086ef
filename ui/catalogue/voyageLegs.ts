import { isInSeason, type Season, seasonWhere } from '../core/i18n/seasons';
import type { AreaName } from './areas';
import { type CruisingRoute, type DavivuPlan, findRouteById, routesOf } from './passages';

const LEG_ESTIMATE_SPEED_KN = 6;

/** A leg of a voyage (which the code calls a "davivu"), with the figures of its passage. */
export interface DavivuLegAnalysis {
  areas: readonly [from: AreaName, to: AreaName];
  months: Season;
  /** Null if the catalogue has no passage for it. */
  route: CruisingRoute | null;
  /** Mean distance of the variants, in whole miles. */
  distanceNm: number | null;
  /** Whole days at 6 knots. */
  estimatedDays: number | null;
  /** The part of `months` with tropical storms; null if no storm season is known there. */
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
      storms: tropicalStorms?.length
        ? seasonWhere((month) => isInSeason(bestTime, month) && isInSeason(tropicalStorms, month))
        : null,
    },
  ];
}

/** Returns the legs of a voyage in sailing order. */
export const analyzeDavivuLegs = ({ legs }: DavivuPlan): DavivuLegAnalysis[] =>
  legs.flatMap((leg) => {
    if (typeof leg === 'string') return legOf(findRouteById(leg) as CruisingRoute);
    const { areas, months } = leg;
    const noPassage = { route: null, distanceNm: null, estimatedDays: null, storms: null };
    return [{ areas, months, ...noPassage }];
  });

/** Returns the areas that a voyage calls at, in sailing order. */
export function placesOf(plan: DavivuPlan): AreaName[] {
  const legs = analyzeDavivuLegs(plan).map(({ areas }) => areas);
  return [...legs.slice(0, 1).map(([from]) => from), ...legs.map(([, to]) => to)];
}

/** Returns the distance of all passages by their usual variants. Excludes legs without a passage. */
export const totalDistanceNm = (plan: DavivuPlan): number =>
  plan.legs.reduce(
    (nm, leg) => nm + ((typeof leg === 'string' && findRouteById(leg)?.variants[0]?.distanceNm) || 0),
    0,
  );

/** Returns the months to begin a voyage: those of its first leg. */
export const recommendedTime = (plan: DavivuPlan): Season => analyzeDavivuLegs(plan)[0]?.months ?? [];

/** Returns the months with tropical storms anywhere on a voyage. */
export function stormsOnTheWay(plan: DavivuPlan): Season {
  const storms = routesOf(plan).flatMap(({ tropicalStorms }) => tropicalStorms ?? []);
  return seasonWhere((month) => isInSeason(storms, month));
}
