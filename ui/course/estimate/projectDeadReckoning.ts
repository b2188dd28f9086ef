import { destinationPointNm, haversineNm, initialBearingDeg, type LatLng } from '../../../common/sphere';
import { HOUR_MS } from '../../../common/utcTime';
import { angleDiff } from '../../routing/polar/breakpoints';
import type { Polar } from '../../routing/polar/polar';
import { boatSpeeds } from '../../routing/router/boatSpeeds';
import type { WeatherHere } from '../../weather/at/weatherAt';

export interface DrTrackPoint extends LatLng {
  timeMs: number;
  hoursFromStart: number;
  heading: number;
  /** Knots, and degrees that the wind comes from. */
  tws: number;
  twd: number;
  twa: number;
  boatSpeed: number;
  /** Sails would bring her forward more slowly. */
  motoring: boolean;
  cumDistNm: number;
}

export interface DrEstimate {
  points: DrTrackPoint[];
  arrived: boolean;
  /** From the last point to the destination; null on a fixed heading. */
  remainingNm: number | null;
  /** Nobody knows the wind beyond the last point. */
  endsWithoutWind: boolean;
}

interface Voyage {
  start: LatLng;
  startMs: number;
  hours: number;
  polar: Polar;
  /** Steered all the way, or the place that is steered for. */
  towards: number | LatLng;
  weatherAt: (at: LatLng, timeMs: number) => Pick<WeatherHere, 'wind' | 'current'>;
}

export const DR_ESTIMATE_STEP_MINUTES = 30;
const DR_ARRIVAL_THRESHOLD_NM = 2;
const WEAKEST_CURRENT_KN = 0.05;

/** The track that the boat would sail in the wind that is known, as far as it is known. */
export function projectDeadReckoning({
  start,
  startMs,
  hours,
  polar,
  towards,
  weatherAt,
}: Voyage): DrEstimate {
  const target = typeof towards === 'number' ? null : towards;
  const toTarget = ({ lat, lng }: LatLng) => (target ? haversineNm(lat, lng, target.lat, target.lng) : null);
  const speeds = boatSpeeds(polar);
  const stepHours = DR_ESTIMATE_STEP_MINUTES / 60;
  const steps = Math.max(1, Math.round(hours / stepHours));
  const points: DrTrackPoint[] = [];
  let at: LatLng = start;
  let cumDistNm = 0;
  const end = (arrived: boolean, endsWithoutWind: boolean): DrEstimate => ({
    points,
    arrived,
    endsWithoutWind,
    remainingNm: toTarget(points.at(-1) ?? start),
  });
  for (let step = 0; step <= steps; step++) {
    const timeMs = startMs + step * stepHours * HOUR_MS;
    const { wind, current } = weatherAt(at, timeMs);
    if (!wind) return end(false, true);
    const { speed: tws, direction: twd } = wind.value;
    const heading =
      typeof towards === 'number' ? towards : initialBearingDeg(at.lat, at.lng, towards.lat, towards.lng);
    const twa = angleDiff(heading, twd);
    const [sailing, engine] = [speeds.sailing(twa, tws), speeds.underEngine(twa, tws)];
    const boatSpeed = Math.max(sailing, engine);
    const motoring = sailing < engine;
    const hoursFromStart = step * stepHours;
    points.push({ ...at, timeMs, hoursFromStart, heading, tws, twd, twa, boatSpeed, motoring, cumDistNm });
    const left = toTarget(at);
    if (left !== null && left <= DR_ARRIVAL_THRESHOLD_NM) return end(true, false);
    if (step === steps) break;
    const run = Math.min(boatSpeed * stepHours, left ?? Number.POSITIVE_INFINITY);
    let [lat, lng] = destinationPointNm(at.lat, at.lng, heading, run);
    if (current && current.value.velocity > WEAKEST_CURRENT_KN)
      [lat, lng] = destinationPointNm(lat, lng, current.value.direction, current.value.velocity * stepHours);
    cumDistNm += haversineNm(at.lat, at.lng, lat, lng);
    at = { lat, lng };
  }
  return end(false, false);
}
