import {
  destinationPointNm,
  haversineNm,
  initialBearingDeg,
  type LatLng,
  longitudeDifference,
} from '../../common/sphere';
import { normalizeAngle180, normalizeAngle360 } from '../onboard/signalk/units';
import { bestVmcHeadings, type Polar } from '../routing/polar/polar';

/** Knots, and degrees that the wind comes from and the current sets towards. */
export interface MarkWind {
  speedKn: number;
  fromDeg: number;
  currentKn: number;
  currentDeg: number;
}

export interface Layline {
  tack: 'port' | 'starboard';
  /** Drawn from the mark, against the boat's heading on it. */
  bearing: number;
  twa: number;
  /** Speed made good towards the mark; null without a polar. */
  vmc: number | null;
  /** The boat sails it with the wind from abaft. */
  isGybe: boolean;
}

const LAYLINE_FALLBACK_UPWIND_TWA = 45;
const LAYLINE_FALLBACK_DOWNWIND_TWA = 150;

export const isUpwindLeg = (windFrom: number, legBearing: number) =>
  Math.abs(normalizeAngle180(windFrom - legBearing)) < 90;

export const fallbackLaylineTwa = (isUpwind: boolean) =>
  isUpwind ? LAYLINE_FALLBACK_UPWIND_TWA : LAYLINE_FALLBACK_DOWNWIND_TWA;

/** The lines on which the boat fetches a mark on either tack; none in a wind too light to sail. */
export function laylinesAt(polar: Polar | null, legBearing: number, wind: MarkWind): Layline[] {
  if (!polar?.tws.length) {
    const twa = fallbackLaylineTwa(isUpwindLeg(wind.fromDeg, legBearing));
    const line = (tack: Layline['tack'], side: number): Layline => ({
      ...{ tack, twa, vmc: null, isGybe: twa > 90 },
      bearing: normalizeAngle360(wind.fromDeg + side * twa + 180),
    });
    return [line('port', 1), line('starboard', -1)];
  }
  // The lines run from the mark towards the boat, so leg and current are turned round with them.
  const found = bestVmcHeadings(
    polar,
    wind.speedKn,
    wind.fromDeg,
    normalizeAngle360(legBearing + 180),
    wind.currentKn,
    normalizeAngle360(wind.currentDeg + 180),
  );
  const lines: Layline[] = [
    {
      tack: 'port',
      bearing: found.portBearing,
      twa: found.portTwa,
      vmc: found.portVmc,
      isGybe: found.portTwa > 90,
    },
    {
      tack: 'starboard',
      bearing: found.stbdBearing,
      twa: found.stbdTwa,
      vmc: found.stbdVmc,
      isGybe: found.stbdTwa > 90,
    },
  ];
  return lines.filter(({ vmc }) => Number.isFinite(vmc));
}

const SHORTEST_LEG_DEG = 1e-6;
/** A leg sailed so far counts as done. */
const DONE_PART = 0.95;

/** The mark that the boat is heading for, by how far it has come along each leg. */
export function nextWaypointIndex(waypoints: readonly LatLng[], boat: LatLng): number {
  for (let i = 0; i + 1 < waypoints.length; i++) {
    const [from, to] = [waypoints[i] as LatLng, waypoints[i + 1] as LatLng];
    const [dx, dy] = [longitudeDifference(from.lng, to.lng), to.lat - from.lat];
    const squared = dx * dx + dy * dy;
    if (Math.sqrt(squared) < SHORTEST_LEG_DEG) continue;
    const part = (longitudeDifference(from.lng, boat.lng) * dx + (boat.lat - from.lat) * dy) / squared;
    if (i === 0 && part < 0) return 0;
    if (part < DONE_PART) return i + 1;
  }
  return waypoints.length - 1;
}

/** Miles from the line to the boat; positive when it lies to the right of the line's direction. */
export function laylineCrossTrackNm(mark: LatLng, lineBearing: number, boat: LatLng): number {
  const bearing = initialBearingDeg(mark.lat, mark.lng, boat.lat, boat.lng);
  return (
    haversineNm(mark.lat, mark.lng, boat.lat, boat.lng) * Math.sin(((bearing - lineBearing) * Math.PI) / 180)
  );
}

export interface LaylineApproach {
  /** The nearest place on the line. */
  foot: LatLng;
  awayNm: number;
  /** The boat has gone past the line, and could have tacked before. */
  hasOverstood: boolean;
}

/** Where the boat stands to a layline; null when it is far from it, or on it. */
export function approachTo(
  mark: LatLng,
  { bearing, isGybe }: Layline,
  windFrom: number,
  boat: LatLng,
): LaylineApproach | null {
  const cross = laylineCrossTrackNm(mark, bearing, boat);
  const awayNm = Math.abs(cross);
  if (awayNm > 10 || awayNm < 0.02) return null;
  const distance = haversineNm(mark.lat, mark.lng, boat.lat, boat.lng);
  const fromMark = initialBearingDeg(mark.lat, mark.lng, boat.lat, boat.lng);
  const along = distance * Math.cos(((fromMark - bearing) * Math.PI) / 180);
  const [lat, lng] = destinationPointNm(mark.lat, mark.lng, bearing, Math.max(0, along));
  // Between the two lines a boat still has to sail to one of them.
  const between = normalizeAngle180((isGybe ? windFrom : windFrom + 180) - bearing);
  return { foot: { lat, lng }, awayNm, hasOverstood: along > 0 && cross * between < 0 };
}

/** "30s", "5min", "1h 30min", "5h" */
export function formatLaylineEta(minutes: number): string {
  if (minutes < 1) return `${Math.round(minutes * 60)}s`;
  const whole = Math.round(minutes);
  if (whole < 60) return `${whole}min`;
  return whole % 60 ? `${Math.floor(whole / 60)}h ${whole % 60}min` : `${whole / 60}h`;
}
