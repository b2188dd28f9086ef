import * as v from 'valibot';
import { haversineNm, type LatLng } from '../../common/sphere';
import type { ContentLanguage } from '../core/i18n/language';
import type { EnsembleBundle } from './ensemble/ensembleBundle';
import type { IsochroneConfig } from './isochroneConfig';
import type { RunInputs } from './runInputs';
import type { ObjectiveWeights } from './scores';
import type { DepartureVerdict } from './verdicts';

/** A place that the boat can have reached by the time of its front. */
export interface IsochroneNode extends LatLng {
  /** Epoch milliseconds. */
  time: number;
  /** Sailed from the departure. */
  cumulativeDistanceNm: number;
}

export interface IsochroneFront {
  time: number;
  /** In the order of their bearing from the departure. */
  nodes: IsochroneNode[];
}

/** A place on a passage, with what holds on the leg that begins there. Null is unknown. */
export interface RoutePoint extends LatLng {
  time: number;
  /** Knots through the water. */
  boatSpeed: number;
  /** 0 to 180 degrees. */
  twa: number;
  tws: number | null;
  windDir: number | null;
  waveHeight: number | null;
  comfortScore: number | null;
  motoring: boolean;
  /** Percent of speed that the waves cost. */
  kwonLossPct?: number;
  currentVelocity?: number;
  currentDirection?: number;
  crossSeaRisk?: 'moderate' | 'high';
}

/** A spell for which the boat stays where she is, until she can go on. */
export interface Wait extends LatLng {
  /** Its begin, in epoch milliseconds as its end. */
  time: number;
  endMs: number;
  hours: number;
  /** For a foul stream to turn, not for bad weather to pass. */
  isForStream: boolean;
}

export interface RoutedRoute {
  /** The corners of the course to steer. */
  points: RoutePoint[];
  /** What the router sailed, step by step; only the routes that it found have one. */
  track?: RoutePoint[];
  /** Kept where the track isn't; `waitsOf` knows them in any case. */
  waits?: readonly Wait[];
  totalTimeHours: number;
  totalDistanceNm: number;
  avgSpeed: number;
  maxWind: number;
  maxWave: number;
  maxGust: number;
  /** Where and when it blows hardest; unknown in routes of earlier versions. */
  windiest?: LatLng & { time: number };
  /** Hectopascals at sea level; absent where the weather tells no pressure. */
  lowestPressure?: number;
  /** Over the hours in which the wind is known. */
  meanWind?: number;
  motoringHours: number;
  sailingHours: number;
  /** Where the sea is unknown, both scores count the wind alone. */
  safetyScore: number;
  comfortScore: number;
  /** Only the direct way leads through unknown wind, at a guessed speed. */
  windUnknownHours?: number;
  seaUnknownHours?: number;
  /** There the usual gusts count. */
  gustUnknownHours?: number;
  /** Hours from the arrival until the weather there is beyond the sailor's limits. */
  roughAfterHours?: number;
  rawPointCount?: number;
  smoothedPointCount?: number;
  straitsCrossed?: string[];
  /** The stations whose tidal streams the boat meets. */
  tidalStreams?: string[];
  /** The stations whose streams the direct way meets and this one avoids, through water whose streams aren't known. */
  streamsGoneRound?: string[];
  fuelLiters?: number;
  /** The share of the time under way that is sailed, 0 to 100. */
  fuelScore?: number;
}

/** All that is known of the passage on its way. */
export const trackOf = ({ track, points }: RoutedRoute) => track ?? points;

/** One of the trade-offs between time and comfort. */
export interface ParetoEntry {
  route: RoutedRoute;
  /** Where in the route its legs begin and end. */
  waypointIndices?: number[];
  weights: ObjectiveWeights;
  timeHours: number;
  safetyScore: number;
  comfortScore: number;
  isKneePoint: boolean;
  /** The same track, sailed slower to arrive when the direct route would. */
  matchEtaRoute: RoutedRoute | null;
}

/** Something to know about a result, for as long as it is kept; the view puts it into words. */
export const RoutingNotice = v.object({
  text: v.picklist([
    'climate',
    'oldForecast',
    'oldFile',
    'gribLeftOut',
    'gribLeftOutClim',
    'startsLater',
    'gaps',
    'bridged',
    'noWaves',
    'noGusts',
    'noStreams',
    'seaEnds',
    'seaGaps',
    'roughEnd',
    'roughAfter',
    'race',
  ]),
  values: v.optional(v.record(v.string(), v.union([v.string(), v.number()]))),
});
export type RoutingNotice = v.InferOutput<typeof RoutingNotice>;

/** Why a departure is no GO, or has no figures. */
export const WINDOW_REASONS = [
  'deepLow',
  'failed',
  'noWeather',
  'noStart',
  'weatherEnds',
  'partial',
  'windUnknown',
  'seaUnknown',
  'gustUnknown',
  'roughAfter',
  'race',
  'waits',
  'streamUnknown',
  'climateRough',
  'climateOnly',
  'oldWeather',
  'unsure',
  'changed',
  'rough',
  'overLand',
  'landUnchecked',
] as const;
export type WindowReason = (typeof WINDOW_REASONS)[number];

/** A strong tidal stream with a sea running, in figures for a text. */
export interface Race {
  rate: string;
  wave: string;
}

/** The same passage, begun at another time. */
export interface IsochroneDepartureWindow {
  departureTime: Date;
  route: RoutedRoute | null;
  /** 0 to 100, for the run's objective; 0 where no passage was found. */
  score: number;
  /**
   * The forecast ends before the arrival: it covers this share of the way, from 0 to 1. The figures and the verdict tell
   * of that part only.
   */
  coveredShare?: number;
  /** 1 is the best. */
  rank: number;
  verdict: DepartureVerdict;
  reason?: WindowReason;
  /** The worst that the passage meets. Kept here, because a stored plan has no track that tells it. */
  race?: Race;
  /** "Sun 5 Jan 06:00 UTC" */
  label: string;
}

export type ExplainedPart = 'route' | 'pareto' | 'windows' | 'ensemble';
/** What a language model wrote, all in one language, and which departure was the best then. */
export type RunWords = Partial<Record<ExplainedPart, string>> & {
  language?: ContentLanguage;
  bestMs?: number;
};

/** Which forecast something was reckoned in; unknown in results of earlier versions. */
export interface ReckonedIn {
  source: 'grib' | 'climatology' | 'api';
  /** The name of the file. */
  filename?: string | undefined;
}

export interface IsochroneResult {
  directRoute: RoutedRoute;
  optimizedRoute: RoutedRoute;
  isochrones: IsochroneFront[];
  paretoFront: ParetoEntry[];
  /** -1 when none of the trade-offs is the optimised route. */
  selectedParetoIndex: number;
  /** The next departures, the best first. */
  departureWindows?: IsochroneDepartureWindow[];
  /** How many were to be searched. */
  windowsTotal?: number;
  /** The trade-off for which they were searched. */
  windowsParetoIndex?: number;
  /** The passage through each member of an ensemble, once the sailor has asked for it. */
  ensemble?: EnsembleBundle;
  /** An ensemble of low confidence was cleared that had sailed this trade-off: what it took away doesn't come back. */
  unsureParetoIndex?: number;
  /** What a language model wrote about it. */
  words?: RunWords;
  config: IsochroneConfig;
  made?: RunInputs;
  /** When its forecast came, or the oldest part of its file was made. */
  forecastAt?: number;
  reckonedIn?: ReckonedIn;
  computedAt: number;
  /** The waypoints that lead it: its ends, unless it needs those between them. */
  stops?: readonly LatLng[];
  /** Where in the optimised route its legs begin and end. */
  waypointIndices: number[];
  isPartialRoute?: boolean;
  partialShortfallNm?: number;
  weatherTruncated?: boolean;
  /** Bad weather barred the way until the forecast ended: a longer one alone takes nobody on. */
  isBarred?: boolean;
  weatherShortfallHours?: number;
  /** What the sailor should know of its weather. */
  notices?: RoutingNotice[];
}

export const isOfClimate = ({ notices = [] }: IsochroneResult) =>
  notices.some(({ text }) => text === 'climate' || text === 'gribLeftOutClim');

/** The result with one of its trade-offs as the optimised route; as it is when there is none at that place. */
export function withVariant(result: IsochroneResult, selectedParetoIndex: number): IsochroneResult {
  const entry = result.paretoFront[selectedParetoIndex];
  if (!entry) return { ...result, selectedParetoIndex };
  const { route: optimizedRoute, waypointIndices = [0, optimizedRoute.points.length - 1] } = entry;
  // Words about the route belong to the one that they were written for.
  const words = result.words && { ...result.words, route: undefined };
  return { ...result, optimizedRoute, waypointIndices, selectedParetoIndex, words };
}

/** A figure of a route that its unknown sea could only raise or lower; null where nothing of the sea is known. */
export function withUnknownSea(
  { seaUnknownHours = 0, totalTimeHours }: RoutedRoute,
  figure: string,
  sign: '≤' | '≥',
): string | null {
  if (seaUnknownHours === 0) return figure;
  return seaUnknownHours < 0.99 * totalTimeHours ? `${sign} ${figure}` : null;
}

/** A stream that turns within hours decides nothing on a passage of days. */
const SHORT_HOURS = 24;
export const isShort = ({ totalTimeHours }: RoutedRoute) => totalTimeHours < SHORT_HOURS;

/** Whether a route may owe its time to water that only counts as still because nobody tells its stream. */
export const owesTimeToUnknownStream = (route: RoutedRoute) =>
  route.streamsGoneRound !== undefined && isShort(route);

const isSamePlace = (a: LatLng | undefined, b: LatLng | undefined) =>
  a !== undefined && b !== undefined && haversineNm(a.lat, a.lng, b.lat, b.lng) < 0.1;

/** Whether a route is still the one that was asked for. Two stops are its ends: between them the weather leads. */
export function hasStops(waypoints: readonly LatLng[], stops: readonly (LatLng | undefined)[]): boolean {
  const led = stops.length === 2 ? [waypoints[0], waypoints.at(-1)] : waypoints;
  return led.length === stops.length && led.every((place, i) => isSamePlace(place, stops[i]));
}

export const isResultOf = ({ stops }: IsochroneResult, waypoints: readonly LatLng[]): boolean =>
  !stops || hasStops(waypoints, stops);
