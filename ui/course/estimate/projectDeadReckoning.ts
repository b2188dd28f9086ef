import { destinationPointNm, haversineNm, initialBearingDeg, type LatLng } from '../../../common/sphere';
import { HOUR_MS } from '../../../common/utcTime';
import { angleDiff } from '../../routing/polar/breakpoints';
import type { Polar } from '../../routing/polar/polar';
import { boatSpeeds } from '../../routing/router/boatSpeeds';
import type { WeatherHere } from '../../weather/at/weatherAt';

/** A point of the estimated track, with the wind and the boat's speed there. */
export interface DrTrackPoint extends LatLng {
  timeMs: number;
  hoursFromStart: number;
  heading: number;
  /** True wind speed in knots. */
  tws: number;
  /** Direction that the true wind comes from. */
  twd: number;
  /** Angle between the true wind and the boat's heading. */
  twa: number;
  boatSpeed: number;
  /** The engine is faster than the sails. */
  motoring: boolean;
  /** Distance sailed since the start. */
  cumDistNm: number;
}

/** The estimated track of the boat. */
export interface DrEstimate {
  points: DrTrackPoint[];
  arrived: boolean;
  /** Distance from the last point to the destination; null on a fixed heading. */
  remainingNm: number | null;
  /** The track ends early, because the wind beyond the last point is unknown. */
  endsWithoutWind: boolean;
}

interface Voyage {
  start: LatLng;
  startMs: number;
  hours: number;
  polar: Polar;
  /** A fixed heading, or the destination that is always steered for. */
  towards: number | LatLng;
  weatherAt: (position: LatLng, timeMs: number) => Pick<WeatherHere, 'wind' | 'current'>;
}

export const DR_ESTIMATE_STEP_MINUTES = 30;
const DR_ARRIVAL_THRESHOLD_NM = 2;
const MIN_CURRENT_KN = 0.05;

/** Estimates the boat's track in steps of half an hour, by its polar and the forecast wind and current. */
export function projectDeadReckoning({
  start,
  startMs,
  hours,
  polar,
  towards,
  weatherAt,
}: Voyage): DrEstimate {
  const target = typeof towards === 'number' ? null : towards;
  const distanceToTargetNm = ({ lat, lng }: LatLng) =>
    target ? haversineNm(lat, lng, target.lat, target.lng) : null;
  const speeds = boatSpeeds(polar);
  const stepHours = DR_ESTIMATE_STEP_MINUTES / 60;
  const steps = Math.max(1, Math.round(hours / stepHours));
  const points: DrTrackPoint[] = [];
  let position: LatLng = start;
  let cumDistNm = 0;
  const estimate = (arrived: boolean, endsWithoutWind: boolean): DrEstimate => ({
    points,
    arrived,
    endsWithoutWind,
    remainingNm: distanceToTargetNm(points.at(-1) ?? start),
  });
  for (let step = 0; step <= steps; step++) {
    const timeMs = startMs + step * stepHours * HOUR_MS;
    const { wind, current } = weatherAt(position, timeMs);
    if (!wind) return estimate(false, true);
    const { speed: tws, direction: twd } = wind.value;
    const heading =
      typeof towards === 'number'
        ? towards
        : initialBearingDeg(position.lat, position.lng, towards.lat, towards.lng);
    const twa = angleDiff(heading, twd);
    const sailingKn = speeds.sailing(twa, tws);
    const engineKn = speeds.underEngine(tws);
    const boatSpeed = Math.max(sailingKn, engineKn);
    const motoring = sailingKn < engineKn;
    const hoursFromStart = step * stepHours;
    points.push({
      ...position,
      timeMs,
      hoursFromStart,
      heading,
      tws,
      twd,
      twa,
      boatSpeed,
      motoring,
      cumDistNm,
    });
    const remainingNm = distanceToTargetNm(position);
    if (remainingNm !== null && remainingNm <= DR_ARRIVAL_THRESHOLD_NM) return estimate(true, false);
    if (step === steps) break;
    const runNm = Math.min(boatSpeed * stepHours, remainingNm ?? Number.POSITIVE_INFINITY);
    let [lat, lng] = destinationPointNm(position.lat, position.lng, heading, runNm);
    if (current && current.value.velocity > MIN_CURRENT_KN)
      [lat, lng] = destinationPointNm(lat, lng, current.value.direction, current.value.velocity * stepHours);
    cumDistNm += haversineNm(position.lat, position.lng, lat, lng);
    position = { lat, lng };
  }
  return estimate(false, false);
}
