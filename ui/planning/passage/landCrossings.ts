import { haversineNm, type LatLng, placeOnLeg } from '../../../common/sphere';
import { landOnLeg } from '../../geo/land/landOnLeg';
import { ensureLandLoaded } from '../../geo/land/loadLand';

/** A place on land that a leg leads over. */
export interface LandCrossingSample {
  legIndex: number;
  sampleLat: number;
  sampleLng: number;
}

const SAMPLE_EVERY_NM = 3;
const MIN_SAMPLES = 5;

/** `count` evenly spaced places along a leg, without its ends. */
export function legSamplePoints(from: LatLng, to: LatLng, count: number): LatLng[] {
  return Array.from({ length: count }, (_, i) => placeOnLeg(from, to, (i + 1) / (count + 1)));
}

/**
 * The legs of a route that cross land, however little: for each, the place where it first meets the coast, and then
 * one place on land for about every three miles.
 */
export async function detectLandCrossings(waypoints: readonly LatLng[]): Promise<LandCrossingSample[]> {
  await ensureLandLoaded();
  return waypoints.slice(1).flatMap((to, legIndex) => {
    const from = waypoints[legIndex] as LatLng;
    const land = landOnLeg(from, to);
    const [first] = land;
    if (!first) return [];
    const count = Math.max(
      MIN_SAMPLES,
      Math.ceil(haversineNm(from.lat, from.lng, to.lat, to.lng) / SAMPLE_EVERY_NM),
    );
    const onLand = legSamplePoints(from, to, count).filter((_, i) => {
      const part = (i + 1) / (count + 1);
      return land.some((stretch) => part > stretch.from && part < stretch.to);
    });
    return [placeOnLeg(from, to, first.from), ...onLand].map(({ lat, lng }) => ({
      legIndex,
      sampleLat: lat,
      sampleLng: lng,
    }));
  });
}
