import { angleBetween } from '../../common/angles';
import { initialBearingDeg, type LatLng } from '../../common/sphere';
import { isInSeason } from '../core/i18n/seasons';
import { type Climatology, climateAt } from '../geo/climate/climatology';
import { cycloneBasinAt, isInItcz } from '../geo/climate/stormSeasons';
import type { ZoneMonth } from '../geo/climate/zoneMonth';
import { type Polar, polarSpeed } from '../routing/polar/polar';
import { type CruisingRoute, dangersOf, hasLocalGales } from './passages';

export type RouteScoreLevel = 'excellent' | 'good' | 'fair' | 'poor';

/** How well a month suits a passage. All scores are whole numbers from 0 to 100. */
export interface RouteScore {
  total: number;
  level: RouteScoreLevel;
  seasonScore: number;
  conditionsScore: number;
  /** Null without a polar. */
  polarScore: number | null;
  /** 0 to 60, for waypoints in the area of tropical storms or the doldrums. */
  hazardPenalty: number;
  /** Share of the time with gales, in whole percent, at the waypoint with the most. */
  galesPercent: number;
}

/** The lowest total of each level. */
const LEVELS: readonly (readonly [RouteScoreLevel, number])[] = [
  ['excellent', 80],
  ['good', 60],
  ['fair', 40],
  ['poor', 0],
];
/** The highest totals of the levels "poor" and "fair". */
const POOR_AT_MOST = 39;
const FAIR_AT_MOST = 59;

/** Whether there are more gales than almost any passage has in its recommended season. */
export const isGaleMonth = ({ galesPercent }: Pick<RouteScore, 'galesPercent'>) => galesPercent > 12;

/** Speed that gets the full score. */
const FULL_SCORE_KN = 7;

const meanOf = (values: readonly number[]) => values.reduce((sum, value) => sum + value, 0) / values.length;

/** Scores the gales, waves, calms and mean wind of a month, 0 to 100. */
export function pilotConditionsScore({
  galesPercent,
  waveHeight,
  calmsPercent,
  windSpeed,
}: ZoneMonth): number {
  const gales = Math.max(0, 100 - 6.67 * galesPercent);
  const waves = Math.max(0, 100 - 20 * waveHeight);
  const calms = calmsPercent > 30 ? 50 : 100 - 1.67 * calmsPercent;
  const strongWind = Math.max(0, 100 - 5 * (windSpeed - 20));
  const wind = windSpeed < 10 ? 50 + 5 * windSpeed : windSpeed > 20 ? strongWind : 100;
  return 0.35 * gales + 0.3 * waves + 0.1 * calms + 0.25 * wind;
}

/** Scores the boat's speed on a leg in the mean wind, 0 to 100. */
function legPolarScore(polar: Polar, from: LatLng, to: LatLng, wind: ZoneMonth): number {
  const course = initialBearingDeg(from.lat, from.lng, to.lat, to.lng);
  const speedKn = polarSpeed(polar, angleBetween(course, wind.windDirection), wind.windSpeed);
  return Math.min(100, (speedKn / FULL_SCORE_KN) * 100);
}

/**
 * Scores a passage in a month, 1 to 12, over all its variants. Null without climate data.
 *
 * The total is capped if the month has tropical storms or many gales, or if ice or attacks on ships threaten the passage: at
 * "fair" in the recommended months, otherwise at "poor".
 */
export function computeRouteScore(
  route: Pick<CruisingRoute, 'id' | 'variants' | 'bestTime' | 'tropicalStorms' | 'tags'>,
  month: number,
  polar: Polar | null,
  climatology: Climatology,
): RouteScore | null {
  const { variants, bestTime, tropicalStorms } = route;
  const conditions: number[] = [];
  const boatScores: number[] = [];
  let hazards = 0;
  let galesPercent = 0;
  for (const { waypoints } of variants) {
    for (const [i, waypoint] of waypoints.entries()) {
      const climate = climateAt(climatology, waypoint.lat, waypoint.lng, month);
      const nextWaypoint = waypoints[i + 1];
      if (climate) conditions.push(pilotConditionsScore(climate));
      galesPercent = Math.max(galesPercent, Math.round(climate?.galesPercent ?? 0));
      if (climate && polar && nextWaypoint)
        boatScores.push(legPolarScore(polar, waypoint, nextWaypoint, climate));
      if (cycloneBasinAt(waypoint.lat, waypoint.lng, month)) hazards++;
      if (isInItcz(waypoint.lat, month)) hazards++;
    }
  }
  if (conditions.length === 0) return null;
  const isBestTime = isInSeason(bestTime, month);
  const seasonScore = isBestTime ? 100 : 30;
  const conditionsScore = meanOf(conditions);
  const polarScore = boatScores.length > 0 ? meanOf(boatScores) : null;
  const hazardPenalty = Math.min(60, 15 * hazards);
  const sum =
    polarScore === null
      ? 0.35 * seasonScore + 0.5 * conditionsScore
      : 0.3 * seasonScore + 0.35 * conditionsScore + 0.2 * polarScore;
  const isStormy =
    isInSeason(tropicalStorms ?? [], month) || isGaleMonth({ galesPercent }) || hasLocalGales(route, month);
  const isDangerous = isStormy || dangersOf(route).length > 0;
  const maxTotal = isDangerous ? (isBestTime ? FAIR_AT_MOST : POOR_AT_MOST) : 100;
  const total = Math.max(0, Math.min(maxTotal, Math.round(sum - 0.15 * hazardPenalty)));
  return {
    total,
    level: LEVELS.find(([, minTotal]) => total >= minTotal)?.[0] ?? 'poor',
    seasonScore,
    conditionsScore: Math.round(conditionsScore),
    polarScore: polarScore === null ? null : Math.round(polarScore),
    hazardPenalty,
    galesPercent,
  };
}

/** Returns the scores by the passages' ids. */
export function computeRouteScores(
  routes: readonly CruisingRoute[],
  month: number,
  polar: Polar | null,
  climatology: Climatology,
): ReadonlyMap<string, RouteScore> {
  return new Map(
    routes.flatMap((route) => {
      const score = computeRouteScore(route, month, polar, climatology);
      return score ? [[route.id, score] as const] : [];
    }),
  );
}
