import type { LatLng } from '../../common/sphere';
import file from '../../data/passages.json';
import type { Season } from '../core/i18n/seasons';
import type { RouteRegionId } from '../geo/climate/routeRegions';
import type { AreaName } from './areas';

export interface RouteWaypoint extends LatLng {
  /** Of a harbour or a sea mark; empty at sea. */
  name: string;
}

/** One way of sailing a passage, from harbour to harbour. */
export interface RouteVariant {
  /** The passage's, with a letter. */
  id: string;
  distanceNm: number;
  waypoints: readonly RouteWaypoint[];
}

export type PassageTag = 'eastbound' | 'ice-risk' | 'tropical-storms' | 'westbound';

/** A passage that yachts often make. Its name follows from its areas. */
export interface CruisingRoute {
  id: string;
  /** None in a general account of a sea, which has no variants either. */
  areas: readonly [from: AreaName, to: AreaName] | null;
  region: RouteRegionId;
  /** The months to set out. */
  bestTime: Season;
  /** Of tropical storms on the way: empty without any, null where it isn't told. */
  tropicalStorms: Season | null;
  tags: readonly PassageTag[];
  /** Numbers of paper charts, titles of books and of voyages: the catalogue has none yet. */
  charts: readonly string[];
  cruisingGuides: readonly string[];
  davivuRefs: readonly string[];
  /** The first one is the usual way. */
  variants: readonly RouteVariant[];
}

/** A leg that no passage of the catalogue covers. */
export interface OtherLeg {
  areas: readonly [from: AreaName, to: AreaName];
  months: Season;
}

export type PlanType = 'linear' | 'circular' | 'rtw';
export type OceanId = 'atlantic' | 'pacific' | 'indian-ocean' | 'circumnavigation';

/** A voyage of months or years, made of passages. */
export interface DavivuPlan {
  id: string;
  type: PlanType;
  ocean: OceanId;
  /** In the order in which they are sailed: a passage's id, or a leg without one. */
  legs: readonly (string | OtherLeg)[];
}

/** As `tools/passages.ts` writes it. A waypoint is its latitude, longitude and name. */
export interface PassagesFile {
  passages: (Omit<CruisingRoute, 'variants' | 'charts' | 'cruisingGuides' | 'davivuRefs'> & {
    variants: (Omit<RouteVariant, 'waypoints'> & {
      waypoints: [lat: number, lng: number, name?: string][];
    })[];
  })[];
  voyages: DavivuPlan[];
}

const { passages, voyages } = file as unknown as PassagesFile;

export const ROUTES: readonly CruisingRoute[] = passages.map((passage) => ({
  ...passage,
  charts: [],
  cruisingGuides: [],
  davivuRefs: [],
  variants: passage.variants.map((variant) => ({
    ...variant,
    waypoints: variant.waypoints.map(([lat, lng, name = '']) => ({ lat, lng, name })),
  })),
}));

export const DAVIVUS: readonly DavivuPlan[] = voyages;

const byId = new Map(ROUTES.map((route) => [route.id, route]));

export const findRouteById = (id: string | null): CruisingRoute | null => (id && byId.get(id)) || null;

export const findDavivuById = (id: string | null): DavivuPlan | null =>
  DAVIVUS.find((plan) => plan.id === id) ?? null;

export const routeRefs = ({ legs }: DavivuPlan): string[] => legs.filter((leg) => typeof leg === 'string');

/** Ships or yachts have been attacked on their way. */
const ATTACKED = new Set(['AN101', 'AN102', 'AN106', 'IN24', 'IN25', 'IN26', 'IN33']);

export type Danger = 'ice' | 'attacks';

/** Dangers that don't depend on the month, so that no season tells them. */
export const dangersOf = ({ id, tags }: Pick<CruisingRoute, 'id' | 'tags'>): Danger[] => [
  ...(tags.includes('ice-risk') ? ['ice' as const] : []),
  ...(ATTACKED.has(id) ? ['attacks' as const] : []),
];

/** The voyages that a passage is part of. */
export const davivusForRoute = (id: string): DavivuPlan[] =>
  DAVIVUS.filter((plan) => routeRefs(plan).includes(id));

/** The passages of a voyage, each once. */
export const routesOf = (plan: DavivuPlan): CruisingRoute[] =>
  [...new Set(routeRefs(plan))].flatMap((id) => findRouteById(id) ?? []);
