import { haversineNm, type LatLng, placeOnLeg } from '../sphere';
import { landAndDangers } from './landTest';
import { parsedLine } from './parsedLine';
import { landStretches } from './shoresNear';

/** A canal that yachts use. The built-in coastline has it as land, because of its locks, bridges and traffic rules. */
export interface Canal {
  id: CanalId;
  /** From one mouth to the other. */
  line: readonly LatLng[];
  /** Where the dredged channel to the first mouth begins, if it leads through a bay. */
  approach: readonly LatLng[];
}

export type CanalId = 'corinth' | 'kiel' | 'capeCod' | 'panama' | 'suez';

const canal = (id: CanalId, line: string, approach?: string): Canal => ({
  id,
  line: parsedLine(line),
  approach: approach ? parsedLine(approach) : [],
});

/** Made by hand from general knowledge. */
export const CANALS: readonly Canal[] = [
  canal('corinth', '37.951 22.954, 37.913 23.012'),
  canal('kiel', '53.885 9.14, 54.02 9.29, 54.13 9.33, 54.3 9.67, 54.37 9.85, 54.37 10.155'),
  canal('capeCod', '41.735 -70.63, 41.745 -70.59, 41.78 -70.49'),
  canal(
    'panama',
    '9.31 -79.92, 9.27 -79.92, 9.18 -79.85, 9.12 -79.71, 9.02 -79.61, 8.95 -79.57',
    '9.39 -79.92',
  ),
  canal('suez', '31.28 32.32, 30.6 32.31, 30.3 32.38, 30.2 32.57, 29.91 32.57'),
];

/** Spacing of the places at which the position along a canal is measured. */
const STEP_NM = 0.25;

const placesAlong = ({ approach, line }: Canal): LatLng[] =>
  [...approach, ...line].flatMap((to, i, places) => {
    const from = places[i - 1] ?? to;
    const steps = Math.max(1, Math.round(haversineNm(from.lat, from.lng, to.lat, to.lng) / STEP_NM));
    return Array.from({ length: steps }, (_, step) => placeOnLeg(from, to, (step + 1) / steps));
  });

/** How far from a canal a leg along it may begin and end. */
const BESIDE_CANAL_NM = 1.5;

const PLACES_ALONG_CANALS = CANALS.map(placesAlong);

/** Miles from the canal's first mouth to where it is nearest to a position; null if that isn't beside the canal. */
function milesAlong(places: readonly LatLng[], { lat, lng }: LatLng): number | null {
  let [nearest, nearestNm] = [-1, BESIDE_CANAL_NM];
  for (const [i, place] of places.entries()) {
    if (Math.abs(place.lat - lat) * 60 > BESIDE_CANAL_NM) continue;
    const nm = haversineNm(lat, lng, place.lat, place.lng);
    if (nm <= nearestNm) [nearest, nearestNm] = [i, nm];
  }
  return nearest < 0 ? null : nearest * STEP_NM;
}

/** Whether a stretch over land leads along a canal: both its ends lie at it, and at different places of it. */
function isAlongCanal(from: LatLng, to: LatLng): boolean {
  return PLACES_ALONG_CANALS.some((places) => {
    const start = milesAlong(places, from);
    const end = start === null ? null : milesAlong(places, to);
    return (
      start !== null &&
      end !== null &&
      Math.abs(end - start) > haversineNm(from.lat, from.lng, to.lat, to.lng) / 2
    );
  });
}

/** Whether a leg leads through a canal: all that it crosses of the land lies along one, however far off its ends are. */
export function isThroughCanal(
  start: LatLng,
  end: LatLng,
  stretches: readonly { from: number; to: number }[] = landStretches(landAndDangers(), start, end),
): boolean {
  const [first, last] = [stretches[0], stretches.at(-1)];
  return (
    first !== undefined &&
    last !== undefined &&
    isAlongCanal(placeOnLeg(start, end, first.from), placeOnLeg(start, end, last.to))
  );
}
