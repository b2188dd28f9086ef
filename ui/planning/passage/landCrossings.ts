import type { ClosedStretch, Leg } from '../../../common/land/landOnLeg';
import { haversineNm, type LatLng, placeOnLeg } from '../../../common/sphere';
import { findLandOnLegs } from '../../geo/ways/routeAroundLand';

/** A leg that crosses land, or a danger such as a reef or a dam, from waypoint `legIndex` to the next. */
export interface LegOverLand {
  legIndex: number;
  from: LatLng;
  to: LatLng;
  /** The parts of the leg that lie on land or in a danger. */
  land: readonly ClosedStretch[];
}

/** "WPT 1 → 2" */
export const legName = ({ legIndex }: Pick<LegOverLand, 'legIndex'>) =>
  `WPT ${legIndex + 1} → ${legIndex + 2}`;

/** A place on land that a leg crosses. */
export interface LandCrossingSample {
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

/** Returns the point where a leg first meets the coast, followed by its points on land, about every three miles. */
export function landSamples({ legIndex, from, to, land }: LegOverLand): LandCrossingSample[] {
  const count = Math.max(MIN_SAMPLES, Math.ceil(haversineNm(from.lat, from.lng, to.lat, to.lng) / SAMPLE_NM));
  const pointsOnLand = legSamplePoints(from, to, count).filter((_, i) => {
    const part = (i + 1) / (count + 1);
    return land.some((stretch) => part > stretch.from && part < stretch.to);
  });
  return [placeOnLeg(from, to, land[0]?.from ?? 0), ...pointsOnLand].map(({ lat, lng }) => ({
    legIndex,
    sampleLat: lat,
    sampleLng: lng,
  }));
}

export const legsOf = (waypoints: readonly LatLng[]): Leg[] =>
  waypoints.slice(1).map((to, i) => [waypoints[i] as LatLng, to]);

/** Finds the legs of a route that cross land. */
export async function detectLandCrossings(waypoints: readonly LatLng[]): Promise<LegOverLand[]> {
  const legs = legsOf(waypoints);
  const landOnLegs = await findLandOnLegs(legs);
  return legs.flatMap(([from, to], legIndex) => {
    const land = landOnLegs[legIndex] ?? [];
    return land.length > 0 ? [{ legIndex, from, to, land }] : [];
  });
}
