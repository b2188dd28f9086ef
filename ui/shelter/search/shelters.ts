import { haversineNm, initialBearingDeg, type LatLng, pathLengthNm } from '../../../common/sphere';
import { HOUR_MS } from '../../../common/utcTime';
import type { RouteForecastAlert } from '../../ahead/danger/routeDanger';
import type { KnownHarbour } from '../../harbours/nearWay/harboursNearWay';
import { distanceToSegmentNm } from '../../harbours/pilot/nearbyPois';
import type { WeatherHour } from '../../weather/at/weatherAt';
import { PROTECTION_ALERT_THRESHOLD } from '../protection/alertThreshold';
import { isNightKnown, leastSheltered, protectionHours, seaAgainst } from '../protection/protection';
import type { ShelterSector } from '../protection/sectors';

/** The danger for which shelter is searched. */
export interface DangerZone {
  alert: RouteForecastAlert;
  /** Along the route. */
  distanceFromBoatNm: number;
}

/** A place to which the boat can run, and the way there by water. */
export interface ReachedHarbour extends KnownHarbour {
  way: readonly LatLng[];
  distanceNm: number;
}

/** What the weather makes of the way to a place, and of the stay. */
export interface ShelterWeather {
  arrivalMs: number;
  /** Weather beyond the sailor's limits that she meets on the way there. */
  met: RouteForecastAlert | null;
  /** All of the weather on the way is known from a forecast of today. */
  isWayKnown: boolean;
  /** From the arrival on, whatever is known. */
  hours: readonly WeatherHour[];
}

export interface ShelterCandidate extends ReachedHarbour {
  /** Degrees true from the boat, straight. */
  bearingDeg: number;
  etaHours: number;
  arrivalMs: number;
  met: RouteForecastAlert | null;
  isWayKnown: boolean;
  /** The wind there is known through the next night, from a forecast of today. */
  isStayKnown: boolean;
  /** The strongest and the highest from the arrival on; null while unknown. */
  arrivalWind: { speed: number; gust: number | null; direction: number } | null;
  arrivalWaves: { height: number } | null;
  /** Of an anchorage, the least from the arrival on: 0 to 100. Null while unknown; a harbour's entrance isn't judged. */
  protectionScore: number | null;
  rank: number;
}

/** The harbours within a corridor along a line, the nearest to its beginning first. */
export function shelterCandidatesInCorridor(
  line: readonly LatLng[],
  harbours: readonly KnownHarbour[],
  corridorWidthNm: number,
): KnownHarbour[] {
  const [from] = line;
  if (!from) return [];
  const legs = line.slice(1).map((to, i) => [line[i] as LatLng, to] as const);
  const isNear = (harbour: LatLng) =>
    haversineNm(from.lat, from.lng, harbour.lat, harbour.lng) <= corridorWidthNm ||
    legs.some(([start, end]) => distanceToSegmentNm(harbour, start, end) <= corridorWidthNm);
  return harbours
    .filter(isNear)
    .map((harbour) => ({ harbour, nm: haversineNm(from.lat, from.lng, harbour.lat, harbour.lng) }))
    .sort((a, b) => a.nm - b.nm)
    .map(({ harbour }) => harbour);
}

const strongest = <T>(values: readonly T[], amount: (value: T) => number): T | null =>
  values.reduce<T | null>((most, next) => (most === null || amount(next) > amount(most) ? next : most), null);

/** What is known of a place to run to. */
export function evaluateShelterCandidate(
  harbour: ReachedHarbour,
  sectors: readonly ShelterSector[] | null,
  { arrivalMs, met, isWayKnown, hours }: ShelterWeather,
  departureMs: number,
  nowMs: number,
): ShelterCandidate {
  const from = harbour.way[0] ?? harbour;
  const wind = strongest(
    hours.flatMap(({ wind }) => wind?.value ?? []),
    ({ speed }) => speed,
  );
  const heights = hours.flatMap(({ sea }) =>
    sea ? [seaAgainst(sea.value)?.heightM ?? sea.value.height] : [],
  );
  const height = strongest(heights, (metres) => metres);
  const least = (sectors && leastSheltered(protectionHours(sectors, hours))?.scores?.overallScore) ?? null;
  const isStayKnown = isNightKnown(hours, nowMs);
  // What is known of a night in part can condemn a place, and never recommend it.
  const isJudged = isStayKnown || (least !== null && least < PROTECTION_ALERT_THRESHOLD);
  return {
    ...harbour,
    bearingDeg: initialBearingDeg(from.lat, from.lng, harbour.lat, harbour.lng),
    etaHours: (arrivalMs - departureMs) / HOUR_MS,
    arrivalMs,
    met,
    isWayKnown,
    isStayKnown,
    arrivalWind: wind,
    arrivalWaves: height === null ? null : { height },
    protectionScore: harbour.kind === 'anchorage' && isJudged ? least : null,
    rank: 0,
  };
}

const HARBOURS = { port: 1, marina: 0.95 };
/** An anchorage of which nothing is known stands between good and bad ones. */
const UNKNOWN = 0.5;
const LONG_HOURS = 12;

const leadsIntoDanger = ({ met }: ShelterCandidate) => met?.severity === 'danger';

/** The best first: shelter counts most, then how near it is, and how soon she is there. */
export function rankShelterCandidates(
  candidates: readonly ShelterCandidate[],
  minProtectionScore: number,
): ShelterCandidate[] {
  const fit = candidates.filter(({ protectionScore }) => (protectionScore ?? 100) >= minProtectionScore);
  const farthestNm = Math.max(1, ...fit.map(({ distanceNm }) => distanceNm));
  return fit
    .map((candidate) => {
      const { kind, protectionScore, distanceNm, etaHours } = candidate;
      const known = protectionScore === null ? UNKNOWN : protectionScore / 100;
      const protection = kind === 'anchorage' ? known : HARBOURS[kind];
      const closeness = 1 - distanceNm / farthestNm;
      const soonness = Math.max(0, 1 - etaHours / LONG_HOURS);
      return { ...candidate, rank: Math.round(protection * 40 + closeness * 30 + soonness * 30) };
    })
    .sort((a, b) => Number(leadsIntoDanger(a)) - Number(leadsIntoDanger(b)) || b.rank - a.rank);
}

/** From the boat along her passage as far as the danger. */
export function lineToDanger(
  from: LatLng,
  moments: readonly (LatLng & { timeMs: number })[],
  { timeMs }: Pick<RouteForecastAlert, 'timeMs'>,
  nowMs: number,
): LatLng[] {
  const ahead = moments.filter((moment) => moment.timeMs > nowMs && moment.timeMs <= timeMs);
  return [from, ...ahead].map(({ lat, lng }) => ({ lat, lng }));
}

export const dangerZone = (alert: RouteForecastAlert, line: readonly LatLng[]): DangerZone => ({
  alert,
  distanceFromBoatNm: pathLengthNm(line),
});

/** What the last search was for. */
export interface LastSearch {
  from: LatLng;
  alert: RouteForecastAlert;
  atMs: number;
}

const MOVED_NM = 0.5;

/** The same danger, as one forecast and the next tell it. */
const isSameDanger = (one: RouteForecastAlert, other: RouteForecastAlert) =>
  one.severity === other.severity &&
  one.waypointIndex === other.waypointIndex &&
  Math.abs(one.timeMs - other.timeMs) < 2 * HOUR_MS;

/** Whether a search would find something else than the last one: a boat's position moves each second. */
export const isSearchDue = (
  last: LastSearch | null,
  from: LatLng,
  alert: RouteForecastAlert,
  nowMs: number,
  everyMs: number,
): boolean =>
  !last ||
  !isSameDanger(last.alert, alert) ||
  haversineNm(last.from.lat, last.from.lng, from.lat, from.lng) >= MOVED_NM ||
  Math.abs(nowMs - last.atMs) >= everyMs;
