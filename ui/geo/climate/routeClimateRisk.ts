import { haversineNm, type LatLng, unwrapLongitude } from '../../../common/sphere';
import { DAY_MS } from '../../../common/utcTime';
import { defineTexts, type Text } from '../../core/i18n/texts';
import { nearestZoneId, zoneMonthData } from './oceanZones';
import { cycloneBasinAt, cycloneSeason, isInItcz } from './stormSeasons';

export type RiskLevel = 'low' | 'medium' | 'high';

export interface LegAlert {
  type: 'cyclone' | 'itcz';
  label: Text;
}

/** What the climate holds for one leg of a passage. */
export interface LegRisk {
  legIndex: number;
  /** The month, 1 to 12, in which the boat is half-way along the leg. */
  fromMonth: number;
  distanceNm: number;
  /** When the leg begins. */
  daysFromDeparture: number;
  risk: RiskLevel;
  /** The cyclone alert first. */
  alerts: LegAlert[];
}

export const RISK_LABELS = defineTexts({
  low: ['Low', 'Faible'],
  medium: ['Moderate', 'Modéré'],
  high: ['High', 'Élevé'],
});

export const RISK_COLORS: Record<RiskLevel, string> = { low: '#4ade80', medium: '#fbbf24', high: '#f87171' };

const DOLDRUMS: Text = [
  'ITCZ / Doldrums — expect squalls & calms',
  'ZCIT / pot-au-noir — grains et calmes à prévoir',
];

const DAYS_PER_MONTH = 30;

function middleOf(from: LatLng, to: LatLng): LatLng {
  return { lat: (from.lat + to.lat) / 2, lng: (from.lng + unwrapLongitude(to.lng, from.lng)) / 2 };
}

export function legClimateRisk(
  lat1: number,
  lng1: number,
  lat2: number,
  lng2: number,
  month: number,
): RiskLevel {
  const middle = middleOf({ lat: lat1, lng: lng1 }, { lat: lat2, lng: lng2 });
  const zoneId = nearestZoneId(middle.lat, middle.lng);
  const climate = zoneId && zoneMonthData(zoneId, month);
  return climate ? monthRisk(climate) : 'low';
}

export function monthRisk(climate: { galesPercent: number; waveHeight: number }): RiskLevel {
  if (climate.galesPercent > 10 || climate.waveHeight > 4) return 'high';
  return climate.galesPercent > 5 || climate.waveHeight > 2.5 ? 'medium' : 'low';
}

function seasonalAlerts({ lat, lng }: LatLng, month: number): LegAlert[] {
  const alerts: LegAlert[] = [];
  const basin = cycloneBasinAt(lat, lng, month);
  if (basin) {
    alerts.push({ type: 'cyclone', label: cycloneSeason(basin) });
  }
  if (isInItcz(lat, month)) alerts.push({ type: 'itcz', label: DOLDRUMS });
  return alerts;
}

/**
 * Each leg in the month in which it will be sailed. A departure in the middle of June is in month 6.5. `legs` are those of
 * a reckoned passage, which takes other ways and times.
 */
export function analyzeRouteLegs(
  route: { waypoints: readonly LatLng[] },
  departureMonth: number,
  speedKn = 6,
  legs: readonly { distanceNm: number; startMs: number; endMs: number }[] = [],
): LegRisk[] {
  let days = 0;
  return route.waypoints.slice(1).map((to, legIndex) => {
    const from = route.waypoints[legIndex] as LatLng;
    const reckoned = legs[legIndex];
    const distanceNm = reckoned?.distanceNm ?? haversineNm(from.lat, from.lng, to.lat, to.lng);
    const legDays = reckoned ? (reckoned.endMs - reckoned.startMs) / DAY_MS : distanceNm / (speedKn * 24);
    const daysFromDeparture = days;
    const monthsOn = (days + legDays / 2) / DAYS_PER_MONTH;
    const month = (Math.floor(departureMonth - 1 + monthsOn) % 12) + 1;
    days += legDays;
    return {
      legIndex,
      fromMonth: month,
      distanceNm,
      daysFromDeparture,
      risk: legClimateRisk(from.lat, from.lng, to.lat, to.lng, month),
      alerts: seasonalAlerts(middleOf(from, to), month),
    };
  });
}
