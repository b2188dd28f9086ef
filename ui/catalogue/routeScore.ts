import { angleBetween } from '../../common/angles';
import { initialBearingDeg, type LatLng } from '../../common/sphere';
import { isInSeason } from '../core/i18n/seasons';
import { type Climatology, climateAt } from '../geo/climate/climatology';
import { cycloneBasinAt, isInItcz } from '../geo/climate/stormSeasons';
import type { ZoneMonth } from '../geo/climate/zoneMonth';
import { type Polar, polarSpeed } from '../routing/polar/polar';
import { type CruisingRoute, dangersOf } from './passages';

export type RouteScoreLevel = 'excellent' | 'good' | 'fair' | 'poor';

/** How a passage does in a month. All scores are whole numbers from 0 to 100. */
export interface RouteScore {
  total: number;
  level: RouteScoreLevel;
  seasonScore: number;
  conditionsScore: number;
  /** Null without a polar. */
  polarScore: number | null;
  /** Up to 60, for waypoints among tropical storms or in the doldrums. */
  hazardPenalty: number;
  /** Whole percent of the time, where there are most on the way. */
  galesPercent: number;
}

/** The least total of each level. */
const LEVELS: readonly (readonly [RouteScoreLevel, number])[] = [
  ['excellent', 80],
  ['good', 60],
  ['fair', 40],
  ['poor', 0],
];
/** The highest totals that still are "poor" and "fair". */
const [POOR_AT_MOST, FAIR_AT_MOST] = [39, 59];

/** More gales than passages meet in their own seasons. */
export const isGaleMonth = ({ galesPercent }: Pick<RouteScore, 'galesPercent'>) => galesPercent > 12;

/** Knots at which the boat has the full score. */
const FAST_KN = 7;

const meanOf = (values: readonly number[]) => values.reduce((sum, value) => sum + value, 0) / values.length;

/** Gales, sea, calms and wind of a month, from 0 to 100. */
export function pilotConditionsScore({
  galesPercent,
  waveHeight,
  calmsPercent,
  windSpeed,
}: ZoneMonth): number {
  const gales = Math.max(0, 100 - 6.67 * galesPercent);
  const waves = Math.max(0, 100 - 20 * waveHeight);
  const calms = calmsPercent > 30 ? 50 : 100 - 1.67 * calmsPercent;
  const tooMuch = Math.max(0, 100 - 5 * (windSpeed - 20));
  const wind = windSpeed < 10 ? 50 + 5 * windSpeed : windSpeed > 20 ? tooMuch : 100;
  return 0.35 * gales + 0.3 * waves + 0.1 * calms + 0.25 * wind;
}

/** How fast the boat sails a leg in the mean wind, from 0 to 100. */
function legPolarScore(polar: Polar, from: LatLng, to: LatLng, wind: ZoneMonth): number {
  const course = initialBearingDeg(from.lat, from.lng, to.lat, to.lng);
  const speedKn = polarSpeed(polar, angleBetween(course, wind.windDirection), wind.windSpeed);
  return Math.min(100, (speedKn / FAST_KN) * 100);
}

/**
 * The score of a month, 1 to 12, over all ways of a passage; null where its climate isn't known. A month of tropical storms
 * or many gales is poor, whatever the rest; fair at best where yachts set out in it all the same. So is every month where
 * there is ice, or where ships have been attacked.
 */
export function computeRouteScore(
  route: Pick<CruisingRoute, 'id' | 'variants' | 'bestTime' | 'tropicalStorms' | 'tags'>,
  month: number,
  polar: Polar | null,
  climatology: Climatology,
): RouteScore | null {
  const { variants, bestTime, tropicalStorms } = route;
  const conditions: number[] = [];
  const speeds: number[] = [];
  let hazards = 0;
  let galesPercent = 0;
  for (const { waypoints } of variants) {
    for (const [i, at] of waypoints.entries()) {
      const climate = climateAt(climatology, at.lat, at.lng, month);
      const to = waypoints[i + 1];
      if (climate) conditions.push(pilotConditionsScore(climate));
      galesPercent = Math.max(galesPercent, Math.round(climate?.galesPercent ?? 0));
      if (climate && polar && to) speeds.push(legPolarScore(polar, at, to, climate));
      if (cycloneBasinAt(at.lat, at.lng, month)) hazards++;
      if (isInItcz(at.lat, month)) hazards++;
    }
  }
  if (conditions.length === 0) return null;
  const isBestTime = isInSeason(bestTime, month);
  const season = isBestTime ? 100 : 30;
  const sea = meanOf(conditions);
  const boat = speeds.length > 0 ? meanOf(speeds) : null;
  const hazardPenalty = Math.min(60, 15 * hazards);
  const sum = boat === null ? 0.35 * season + 0.5 * sea : 0.3 * season + 0.35 * sea + 0.2 * boat;
  const isStormy = isInSeason(tropicalStorms ?? [], month) || isGaleMonth({ galesPercent });
  const isDangerous = isStormy || dangersOf(route).length > 0;
  const most = isDangerous ? (isBestTime ? FAIR_AT_MOST : POOR_AT_MOST) : 100;
  const total = Math.max(0, Math.min(most, Math.round(sum - 0.15 * hazardPenalty)));
  return {
    total,
    level: LEVELS.find(([, least]) => total >= least)?.[0] ?? 'poor',
    seasonScore: season,
    conditionsScore: Math.round(sea),
    polarScore: boat === null ? null : Math.round(boat),
    hazardPenalty,
    galesPercent,
  };
}

/** By the passages' ids. */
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
