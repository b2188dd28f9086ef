import { type Box, type LatLng, unwrapLongitude } from '../../../common/sphere';
import { DAY_MS, HOUR_MS, utcDate, utcText } from '../../../common/utcTime';
import { breather } from '../../core/breather';
import type { Text, Values } from '../../core/i18n/texts';
import { resampleRouteEveryNm } from '../../planning/routes/alongRoute';
import type { AlertThresholds } from '../alertThresholds';
import { assessWeather, PARTS_TO_JUDGE, unknownParts, type WeatherPart } from '../assessWeather';
import type { WeatherHere } from '../at/weatherAt';
import { nodesOf } from '../passage/lattice';
import type { WeatherGrid, Wind } from '../passage/weatherGrid';
import type { Moment } from '../view/moment';
import { detectFronts, type FrontMarker, type FrontType } from './fronts';
import { detectPressureCenters, type PressureCenter } from './pressureCenters';
import { type PressureGrid, pressureGridOf } from './pressureGrid';

export interface RouteContext {
  name: string;
  waypoints: readonly (LatLng & { name?: string })[];
}

/** A weather chart in a few figures, for words about it. */
export interface SynopticSnapshot {
  bounds: Box;
  /** Whole hectopascals. */
  pressureRange: { min: number; max: number };
  centers: PressureCenter[];
  /** How many marks of each kind; null where fronts can't be told. */
  fronts: Record<FrontType, number> | null;
  /** The first of them. */
  frontPositions: FrontMarker[];
  /** Hectopascals a degree. */
  avgGradient: number;
  gridPointCount: number;
  /** Degrees of latitude between two points. */
  stepDeg: number;
  /** The moment that it tells of: "2026-12-21 12:00 UTC", or a day. */
  timestamp: string;
  source: 'forecast' | 'grib';
  /** Along the route where one leads through the chart, else of the whole sea on it. */
  isAlongRoute: boolean;
  strongestWind: (Wind & LatLng) | null;
  /** What goes beyond the sailor's own limits. */
  beyondLimits: { text: Text; values: Values }[];
  /** What isn't known everywhere: nobody can call it favourable. */
  unknown: WeatherPart[];
}

export interface SnapshotSources {
  weather: WeatherGrid;
  moment: Moment;
  source: SynopticSnapshot['source'];
  isAtSea(lat: number, lng: number): boolean;
  /** What else is on hand: the view's own grid holds no waves. */
  weatherAt(at: LatLng, timeMs: number): WeatherHere;
  limits: AlertThresholds;
  route: RouteContext | null;
}

const ROUTE_STEP_NM = 30;
const FEWEST_POINTS = 9;
const MOST_FRONTS = 20;

/** Null without enough of a pressure field. */
export async function buildSynopticSnapshot(sources: SnapshotSources): Promise<SynopticSnapshot | null> {
  const { weather, moment, source } = sources;
  const field = pressureGridOf(weather, moment);
  const known = field?.values.filter((hPa) => !Number.isNaN(hPa));
  if (!field || !known || known.length < FEWEST_POINTS) return null;

  const isOneMoment = moment.span === 'hour' || weather.times.length === 1;
  const at = weather.times.length === 1 ? (weather.times[0] as number) : moment.at;
  const fronts = isOneMoment ? detectFronts(weather, at) : null;
  const count = (type: FrontType) => fronts?.filter((front) => front.type === type).length ?? 0;
  const hours = isOneMoment
    ? [at]
    : Array.from({ length: DAY_MS / HOUR_MS }, (_, hour) => at + hour * HOUR_MS);
  return {
    bounds: field.bounds,
    pressureRange: {
      min: Math.round(known.reduce((a, b) => Math.min(a, b))),
      max: Math.round(known.reduce((a, b) => Math.max(a, b))),
    },
    centers: detectPressureCenters(field).map((centre) => ({
      ...centre,
      pressure: Math.round(centre.pressure),
    })),
    fronts: fronts && { cold: count('cold'), warm: count('warm'), occluded: count('occluded') },
    frontPositions: fronts?.slice(0, MOST_FRONTS) ?? [],
    avgGradient: meanGradient(field),
    gridPointCount: known.length,
    stepDeg: field.latStep,
    timestamp: isOneMoment ? `${utcText(at).replace('T', ' ')} UTC` : utcDate(at),
    source,
    ...(await judge(sources, hours)),
  };
}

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

/** The forecast's own wind where the boat may go, and what of the weather there the sailor doesn't want. */
async function judge(sources: SnapshotSources, hours: readonly number[]) {
  const { weather, route, isAtSea, weatherAt, limits } = sources;
  const { south, north, west, east } = weather.bounds;
  const isOnChart = ({ lat, lng }: LatLng) => {
    const along = unwrapLongitude(lng, (west + east) / 2);
    return lat >= south && lat <= north && along >= west && along <= east;
  };
  const path = route ? resampleRouteEveryNm(route.waypoints, ROUTE_STEP_NM) : [];
  const isAlongRoute = path.some(isOnChart);
  const places = isAlongRoute ? path : nodesOf(weather).filter(({ lat, lng }) => isAtSea(lat, lng));

  let strongestWind: SynopticSnapshot['strongestWind'] = null;
  const judged: WeatherHere[] = [];
  const breathe = breather();
  for (const place of places) {
    await breathe();
    for (const hour of hours) {
      const onHand = weatherAt(place, hour);
      const wind =
        weather.getWindAt(place.lat, place.lng, hour) ?? (isAlongRoute ? onHand.wind?.value : null);
      const pressure = weather.getAmountAt('pressure', place.lat, place.lng, hour);
      const as = <T>(value: T | null | undefined) =>
        value == null ? null : { value, source: 'forecast' as const, fetchedAt: null };
      judged.push({ ...onHand, wind: as(wind), pressure: as(pressure) ?? onHand.pressure });
      if (wind && wind.speed > (strongestWind?.speed ?? -1)) strongestWind = { ...place, ...wind };
    }
  }
  return {
    isAlongRoute,
    strongestWind,
    beyondLimits: assessWeather(judged, limits)?.reasons ?? [],
    unknown: judged.length > 0 ? unknownParts(judged) : [...PARTS_TO_JUDGE],
  };
}
