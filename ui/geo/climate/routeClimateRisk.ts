import { type LatLng, legLengthNm, placeOnLeg, unwrapLongitude } from '../../../common/sphere';
import { DAY_MS } from '../../../common/utcTime';
import { defineTexts, type Text } from '../../core/i18n/texts';
import { nearestZoneId, zoneMonthData } from './oceanZones';
import { cycloneBasinAt, cycloneSeason, isInItcz } from './stormSeasons';

export type RiskLevel = 'low' | 'medium' | 'high';

export interface LegAlert {
  type: 'cyclone' | 'itcz';
  label: Text;
}

/** The climate risk of one leg of a passage. */
export interface LegRisk {
  legIndex: number;
  /** The month, 1 to 12, in which the boat is half-way along the leg. */
  fromMonth: number;
  distanceNm: number;
  /** Days from the departure to the start of the leg. */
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
  'ZCIT / pot au noir — grains et calmes à prévoir',
];

const DAYS_PER_MONTH = 30;

function middleOf(from: LatLng, to: LatLng): LatLng {
  return { lat: (from.lat + to.lat) / 2, lng: (from.lng + unwrapLongitude(to.lng, from.lng)) / 2 };
}

/** Rates a leg by the climate of the ocean zone nearest to its middle. */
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

function seasonalAlerts(places: readonly (LatLng & { month: number })[]): LegAlert[] {
  const basins = new Set(places.flatMap(({ lat, lng, month }) => cycloneBasinAt(lat, lng, month) ?? []));
  const meetsDoldrums = places.some(({ lat, month }) => isInItcz(lat, month));
  return [
    ...Array.from(basins, (basin) => ({ type: 'cyclone', label: cycloneSeason(basin) }) as const),
    ...(meetsDoldrums ? [{ type: 'itcz', label: DOLDRUMS } as const] : []),
  ];
}

const RISKS: readonly RiskLevel[] = ['low', 'medium', 'high'];

/** Longer legs are divided, and have the risk of their worst part: a leg to the Antilles can begin with gales in Biscay. */
const PART_NM = 300;

/**
 * Rates each leg by the climate of the month in which it will be sailed. `departureMonth` can have a fraction: 6.5 is the middle
 * of June. `legs` are the distances and times of a calculated passage, if there is one; otherwise the times follow from `speedKn`.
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
    const calculated = legs[legIndex];
    const distanceNm = calculated?.distanceNm ?? legLengthNm(from, to);
    const legDays = calculated
      ? (calculated.endMs - calculated.startMs) / DAY_MS
      : distanceNm / (speedKn * 24);
    const daysFromDeparture = days;
    /** The month when this share of the leg, from 0 to 1, has been sailed. */
    const monthAt = (share: number) =>
      (Math.floor(departureMonth - 1 + (daysFromDeparture + share * legDays) / DAYS_PER_MONTH) % 12) + 1;
    days += legDays;
    const partCount = Math.max(1, Math.ceil(distanceNm / PART_NM));
    const parts = Array.from({ length: partCount }, (_, i) => ({
      from: placeOnLeg(from, to, i / partCount),
      to: placeOnLeg(from, to, (i + 1) / partCount),
      month: monthAt((i + 0.5) / partCount),
    }));
    const risks = parts.map((part) =>
      legClimateRisk(part.from.lat, part.from.lng, part.to.lat, part.to.lng, part.month),
    );
    return {
      legIndex,
      fromMonth: monthAt(0.5),
      distanceNm,
      daysFromDeparture,
      risk: RISKS.findLast((risk) => risks.includes(risk)) ?? 'low',
      alerts: seasonalAlerts(parts.map(({ from, to, month }) => ({ ...middleOf(from, to), month }))),
    };
  });
}
