import { directionOf } from '../../../common/angles';
import { currentAt } from './oceanCurrents';
import { cycloneBasinAt } from './stormSeasons';
import { type MeanWind, type WindRoseSector, windStatistics } from './windClimate';

/** The climate of one month at a place. Speeds are in knots, percentages are of the time. */
export interface ZoneMonth {
  /** 1 to 12. */
  month: number;
  /** Degrees that the wind comes from. */
  windDirection: number;
  windSpeed: number;
  calmsPercent: number;
  /** Beaufort 7 and more. */
  galesPercent: number;
  /** Estimated from the wind, in metres. */
  waveHeight: number;
  /** Degrees that the water flows to. */
  currentDirection: number;
  currentSpeed: number;
  /** Eight sectors, clockwise from north. */
  windRose: WindRoseSector[];
}

const KN_IN_MS = 1852 / 3600;
const GRAVITY = 9.81;

/** Estimates the wave height: a fully developed sea for the wind, plus a metre of swell from elsewhere. */
function waveHeightM({ eastKn, northKn, spreadKn }: MeanWind): number {
  const meanSquare = (eastKn ** 2 + northKn ** 2 + 2 * spreadKn ** 2) * KN_IN_MS ** 2;
  return (0.21 * meanSquare) / GRAVITY + 1;
}

/** Calculates the climate of a month at a position from its mean wind. */
export function zoneMonthOf(lat: number, lng: number, month: number, wind: MeanWind): ZoneMonth {
  const statistics = windStatistics(wind);
  const current = currentAt(lat, lng, month, wind);
  return {
    month,
    windDirection: directionDeg(-wind.eastKn, -wind.northKn),
    windSpeed: oneDecimal(statistics.meanKn),
    calmsPercent: oneDecimal(statistics.calmsPercent),
    galesPercent: oneDecimal(statistics.galesPercent),
    waveHeight: oneDecimal(waveHeightM(wind)),
    currentDirection: directionDeg(current.eastKn, current.northKn),
    currentSpeed: oneDecimal(Math.hypot(current.eastKn, current.northKn)),
    windRose: statistics.windRose.map(({ direction, percent, avgSpeed }) => ({
      direction,
      percent: oneDecimal(percent),
      avgSpeed: oneDecimal(avgSpeed),
    })),
  };
}

/** Returns the direction of a vector in whole degrees, from 0 to 359. */
function directionDeg(east: number, north: number): number {
  return Math.round(directionOf(east, north)) % 360;
}

function oneDecimal(value: number): number {
  return Math.round(value * 10) / 10;
}

/** Rates how good a month is for a passage, from 0 to 100. */
export function zoneMonthScore(month: ZoneMonth): number {
  let score = 100 - 3 * month.galesPercent - 0.5 * month.calmsPercent;
  if (month.waveHeight > 1.5) score -= 15 * (month.waveHeight - 1.5);
  if (month.windSpeed < 5) score -= 10;
  if (month.windSpeed > 25) score -= 20;
  return Math.max(0, Math.round(score));
}

export interface MonthScore {
  month: number;
  score: number;
}

/** Returns a place's months, the best first. Months of the cyclone season score 0, whatever their mean wind. */
export function rankMonthsByScore(zone: {
  lat: number;
  lng: number;
  monthlyData: ZoneMonth[];
}): MonthScore[] {
  return zone.monthlyData
    .map((data) => ({
      month: data.month,
      score: cycloneBasinAt(zone.lat, zone.lng, data.month) ? 0 : zoneMonthScore(data),
    }))
    .sort((a, b) => b.score - a.score);
}

/** Months within this many points of the best score also count as best months. */
const SCORE_MARGIN = 10;

/** Returns the best months, in the order of the season, which can run from November to March. */
export function bestMonthsOf(zone: { lat: number; lng: number; monthlyData: ZoneMonth[] }): number[] {
  const ranked = rankMonthsByScore(zone);
  const best = ranked[0]?.score ?? 0;
  const good = ranked.filter(({ score }) => score > 0 && score >= best - SCORE_MARGIN).map((m) => m.month);
  return inSeasonOrder(good);
}

/** Sorts months so that the list begins after the longest gap in the year. */
function inSeasonOrder(months: readonly number[]): number[] {
  const sorted = [...months].sort((a, b) => a - b);
  let start = 0;
  let longest = 0;
  sorted.forEach((month, i) => {
    const previous = sorted.at(i - 1) ?? month;
    const gap = (month - previous + 12) % 12;
    if (gap > longest) {
      start = i;
      longest = gap;
    }
  });
  return [...sorted.slice(start), ...sorted.slice(0, start)];
}
