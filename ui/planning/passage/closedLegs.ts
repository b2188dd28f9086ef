import type { ClosedStretch, Leg } from '../../../common/land/closedStretches';
import { haversineNm, type LatLng, placeOnLeg } from '../../../common/sphere';
import { findClosedStretches } from '../../geo/ways/routeAroundLand';

/** A leg that is closed to a yacht, by land or a danger such as a reef or a dam, from waypoint `legIndex` to the next. */
export interface ClosedLeg {
  legIndex: number;
  from: LatLng;
  to: LatLng;
  stretches: readonly ClosedStretch[];
}

/** "WPT 1 → 2" */
export const legName = ({ legIndex }: Pick<ClosedLeg, 'legIndex'>) => `WPT ${legIndex + 1} → ${legIndex + 2}`;

/** A closed place on a leg. */
export interface ClosedSample {
  legIndex: number;
  sampleLat: number;
  sampleLng: number;
}

const SAMPLE_NM = 3;
const MIN_SAMPLES = 5;

/** Returns `count` evenly spaced places along a leg, without its ends. */
export function legSamplePoints(from: LatLng, to: LatLng, count: number): LatLng[] {
  return Array.from({ length: count }, (_, i) => placeOnLeg(from, to, (i + 1) / (count + 1)));
}

/** Returns the point where a leg's first closed stretch begins, followed by its closed points, about every three miles. */
export function closedSamples({ legIndex, from, to, stretches }: ClosedLeg): ClosedSample[] {
  const count = Math.max(MIN_SAMPLES, Math.ceil(haversineNm(from.lat, from.lng, to.lat, to.lng) / SAMPLE_NM));
  const closedPoints = legSamplePoints(from, to, count).filter((_, i) => {
    const part = (i + 1) / (count + 1);
    return stretches.some((stretch) => part > stretch.from && part < stretch.to);
  });
  return [placeOnLeg(from, to, stretches[0]?.from ?? 0), ...closedPoints].map(({ lat, lng }) => ({
    legIndex,
    sampleLat: lat,
    sampleLng: lng,
  }));
}

export const legsOf = (waypoints: readonly LatLng[]): Leg[] =>
  waypoints.slice(1).map((to, i) => [waypoints[i] as LatLng, to]);

/** Finds the closed legs of a route. */
export async function detectLandCrossings(waypoints: readonly LatLng[]): Promise<ClosedLeg[]> {
  const legs = legsOf(waypoints);
  const stretchesOfLegs = await findClosedStretches(legs);
  return legs.flatMap(([from, to], legIndex) => {
    const stretches = stretchesOfLegs[legIndex] ?? [];
    return stretches.length > 0 ? [{ legIndex, from, to, stretches }] : [];
  });
}
