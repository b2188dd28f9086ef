import type { LatLng } from '../../common/sphere';
import file from '../../data/passages.json';
import { isInSeason, type Season } from '../core/i18n/seasons';
import type { RouteRegionId } from '../geo/climate/routeRegions';
import type { AreaName } from './areas';

export interface RouteWaypoint extends LatLng {
  /** Name of a harbour or sea mark, such as "Lizard S"; otherwise empty. */
  name: string;
}

/** One way to sail a passage, from harbour to harbour. */
export interface RouteVariant {
  /** Id of the passage and a letter: "AN121A". */
  id: string;
  distanceNm: number;
  waypoints: readonly RouteWaypoint[];
}

export type PassageTag = 'eastbound' | 'ice-risk' | 'tropical-storms' | 'westbound';

/** An ocean passage. */
export interface CruisingRoute {
  id: string;
  /** Null for an overview, which describes how to cross a sea in general and has no variants. */
  areas: readonly [from: AreaName, to: AreaName] | null;
  region: RouteRegionId;
  /** The months to leave. */
  bestTime: Season;
  /** The season of tropical storms on the way; empty if there are none, null if unknown. */
  tropicalStorms: Season | null;
  tags: readonly PassageTag[];
  /** Numbers of paper charts. This and the next two fields are reserved: the built-in data have none, and no view shows them. */
  charts: readonly string[];
  cruisingGuides: readonly string[];
  davivuRefs: readonly string[];
  /** The usual one first. */
  variants: readonly RouteVariant[];
}

/** A leg of a voyage for which the catalogue has no passage. */
export interface OtherLeg {
  areas: readonly [from: AreaName, to: AreaName];
  months: Season;
}

/** The shape of a voyage; "rtw" is round the world. */
export type PlanType = 'linear' | 'circular' | 'rtw';
export type OceanId = 'atlantic' | 'pacific' | 'indian-ocean' | 'circumnavigation';

/** A voyage of months or years, made of passages. The code calls it a "davivu". */
export interface DavivuPlan {
  id: string;
  type: PlanType;
  ocean: OceanId;
  /** In sailing order: the id of a passage, or a leg without one. */
  legs: readonly (string | OtherLeg)[];
}

/** The format of `data/passages.json`, which `tools/passages.ts` writes. */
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

/** Returns the ids of a voyage's passages, in sailing order. */
export const routeRefs = ({ legs }: DavivuPlan): string[] => legs.filter((leg) => typeof leg === 'string');

/** Passages on which ships or yachts have been attacked. */
const ATTACKED_ROUTES = new Set(['AN101', 'AN102', 'AN106', 'IN24', 'IN25', 'IN26', 'IN33']);

export type Danger = 'ice' | 'attacks';

/** Returns the dangers that exist in every month. */
export const dangersOf = ({ id, tags }: Pick<CruisingRoute, 'id' | 'tags'>): Danger[] => [
  ...(tags.includes('ice-risk') ? ['ice' as const] : []),
  ...(ATTACKED_ROUTES.has(id) ? ['attacks' as const] : []),
];

/** The months in which gales blow off the land on a passage, too local for the climate data: in the Gulfs of Tehuantepec and Papagayo. */
const LOCAL_GALES: Readonly<Record<string, Season>> = { PN16: [[10, 4]] };
export const hasLocalGales = ({ id }: Pick<CruisingRoute, 'id'>, month: number) =>
  isInSeason(LOCAL_GALES[id] ?? [], month);

/** Returns the voyages that include a passage. */
export const davivusForRoute = (id: string): DavivuPlan[] =>
  DAVIVUS.filter((plan) => routeRefs(plan).includes(id));

/** Returns the passages of a voyage, without repeats. */
export const routesOf = (plan: DavivuPlan): CruisingRoute[] =>
  [...new Set(routeRefs(plan))].flatMap((id) => findRouteById(id) ?? []);
