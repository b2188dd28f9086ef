import { type Box, foldLongitude, type LatLng, unwrapLongitude } from '../../../common/sphere';
import { breather } from '../../core/breather';
import type { Text, Values } from '../../core/i18n/texts';
import { hourShown, hoursIn, type Moment, momentOfHour } from '../../core/session/useShown';
import { resampleRouteEveryNm } from '../../planning/routes/alongRoute';
import { type AlertThresholds, limitsAt } from '../alertThresholds';
import { assessWeather, PARTS_TO_JUDGE, unknownParts, type WeatherPart } from '../assessWeather';
import type { WeatherHere } from '../at/weatherAt';
import { momentStamp } from '../momentText';
import { nodesOf } from '../passage/lattice';
import type { WeatherGrid, Wind } from '../passage/weatherGrid';
import { detectFronts, type FrontMarker, type FrontType } from './fronts';
import { detectPressureCenters, type PressureCenter } from './pressureCenters';
import { type PressureGrid, pressureGridOf } from './pressureGrid';

/** The active route, as far as the summary needs it. */
export interface RouteContext {
  name: string;
  waypoints: readonly (LatLng & { name?: string })[];
}

/** The figures of a pressure chart from which a summary is written. */
export interface SynopticSnapshot {
  bounds: Box;
  /** Whole hectopascals. */
  pressureRange: { min: number; max: number };
  centers: PressureCenter[];
  /** Number of points found on fronts of each kind; null if fronts can't be detected. */
  fronts: Record<FrontType, number> | null;
  /** The first points found on fronts. */
  frontPositions: FrontMarker[];
  /** Hectopascals per degree. */
  avgGradient: number;
  gridPointCount: number;
  /** Degrees of latitude between two points. */
  stepDeg: number;
  /** The valid time: "2026-12-21 12:00 UTC", or a day. */
  timestamp: string;
  source: 'forecast' | 'grib';
  /**
   * True if `strongestWind` and `beyondLimits` are about the route only. False if no route is on the chart: then they are about
   * all the sea there.
   */
  isAlongRoute: boolean;
  strongestWind: (Wind & LatLng) | null;
  /** Reasons why the weather is beyond the sailor's limits. */
  beyondLimits: { text: Text; values: Values }[];
  /** Parts of the weather that aren't known everywhere. If there are any, conditions can't be called favourable. */
  unknown: WeatherPart[];
}

export interface SnapshotSources {
  weather: WeatherGrid;
  moment: Moment;
  source: SynopticSnapshot['source'];
  isAtSea(lat: number, lng: number): boolean;
  /** For what `weather` lacks: the waves, and the parts of the route outside its area. */
  weatherAt(place: LatLng, timeMs: number): WeatherHere;
  limits: AlertThresholds;
  route: RouteContext | null;
}

const ROUTE_STEP_NM = 30;
const FEWEST_POINTS = 9;
const MAX_FRONTS = 20;

/** Collects the figures of a chart; null if too little of its pressure is known. */
export async function buildSynopticSnapshot(sources: SnapshotSources): Promise<SynopticSnapshot | null> {
  const { weather, moment, source } = sources;
  const isWholeDay = moment.span === 'day' && weather.times.length > 1;
  const timeMs = weather.times.length === 1 ? (weather.times[0] as number) : hourShown(moment);
  const field = pressureGridOf(weather, timeMs);
  const knownValues = field?.values.filter((hPa) => !Number.isNaN(hPa));
  if (!field || !knownValues || knownValues.length < FEWEST_POINTS) return null;

  const fronts = detectFronts(weather, timeMs);
  const count = (type: FrontType) => fronts?.filter((front) => front.type === type).length ?? 0;
  const judged = isWholeDay ? moment : momentOfHour(timeMs);
  return {
    bounds: field.bounds,
    pressureRange: {
      min: Math.round(knownValues.reduce((a, b) => Math.min(a, b))),
      max: Math.round(knownValues.reduce((a, b) => Math.max(a, b))),
    },
    centers: detectPressureCenters(field).map((centre) => ({
      ...centre,
      lng: foldLongitude(centre.lng),
      pressure: Math.round(centre.pressure),
    })),
    fronts: fronts && { cold: count('cold'), warm: count('warm'), occluded: count('occluded') },
    frontPositions: (fronts ?? [])
      .slice(0, MAX_FRONTS)
      .map((front) => ({ ...front, lng: foldLongitude(front.lng) })),
    avgGradient: meanGradient(field),
    gridPointCount: knownValues.length,
    stepDeg: field.latStep,
    timestamp: momentStamp(judged),
    source,
    ...(await judgeConditions(sources, hoursIn(judged))),
  };
}

/** Hectopascals per degree. */
function meanGradient({ rows, columns, latStep, lngStep, values }: PressureGrid): number {
  let sum = 0;
  let count = 0;
  for (let row = 1; row < rows - 1; row++) {
    for (let column = 1; column < columns - 1; column++) {
      const node = row * columns + column;
      const between = (a: number, b: number, step: number) =>
        ((values[a] as number) - (values[b] as number)) / (2 * step);
      const slope = Math.hypot(
        between(node + columns, node - columns, latStep),
        between(node + 1, node - 1, lngStep),
      );
      if (Number.isNaN(slope)) continue;
      sum += slope;
      count++;
    }
  }
  return count > 0 ? sum / count : 0;
}

/** Compares the weather along the route, or at sea, with the sailor's limits, and finds its strongest wind. */
async function judgeConditions(sources: SnapshotSources, hours: readonly number[]) {
  const { weather, route, isAtSea, weatherAt, limits } = sources;
  const { south, north, west, east } = weather.bounds;
  const isOnChart = ({ lat, lng }: LatLng) => {
    const lngOnChart = unwrapLongitude(lng, (west + east) / 2);
    return lat >= south && lat <= north && lngOnChart >= west && lngOnChart <= east;
  };
  const path = route ? resampleRouteEveryNm(route.waypoints, ROUTE_STEP_NM) : [];
  const isAlongRoute = path.some(isOnChart);
  const places = isAlongRoute ? path : nodesOf(weather).filter(({ lat, lng }) => isAtSea(lat, lng));

  const nearestToEquator = places.reduce((least, { lat }) => Math.min(least, Math.abs(lat)), 90);
  let strongestWind: SynopticSnapshot['strongestWind'] = null;
  const judged: WeatherHere[] = [];
  const breathe = breather();
  for (const place of places) {
    await breathe();
    for (const hour of hours) {
      const conditions = weatherAt(place, hour);
      const wind =
        weather.getWindAt(place.lat, place.lng, hour) ?? (isAlongRoute ? conditions.wind?.value : null);
      const pressure = weather.getAmountAt('pressure', place.lat, place.lng, hour);
      const asForecast = <T>(value: T | null | undefined) =>
        value == null ? null : { value, source: 'forecast' as const, fetchedAt: null };
      judged.push({
        ...conditions,
        wind: asForecast(wind),
        pressure: asForecast(pressure) ?? conditions.pressure,
      });
      if (wind && wind.speed > (strongestWind?.speed ?? -1))
        strongestWind = { ...wind, lat: place.lat, lng: foldLongitude(place.lng) };
    }
  }
  return {
    isAlongRoute,
    strongestWind,
    beyondLimits: assessWeather(judged, limitsAt(limits, nearestToEquator))?.reasons ?? [],
    unknown: judged.length > 0 ? unknownParts(judged) : [...PARTS_TO_JUDGE],
  };
}
