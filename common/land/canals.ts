import { type LatLng, offLegNm } from '../sphere';

/** A canal that yachts use. The built-in coastline has it as land, because of its locks, bridges and traffic rules. */
export interface Canal {
  name: string;
  /** From one mouth to the other. */
  line: readonly LatLng[];
}

const canal = (name: string, line: string): Canal => ({
  name,
  line: line.split(', ').map((position) => {
    const [lat, lng] = position.split(' ').map(Number) as [number, number];
    return { lat, lng };
  }),
});

/** Made by hand from general knowledge. */
export const CANALS: readonly Canal[] = [
  canal('Corinth Canal', '37.951 22.954, 37.913 23.012'),
  canal('Kiel Canal', '53.885 9.14, 54.02 9.29, 54.13 9.33, 54.3 9.67, 54.37 9.85, 54.37 10.155'),
  canal('Cape Cod Canal', '41.735 -70.63, 41.745 -70.59, 41.78 -70.49'),
  canal('Panama Canal', '9.39 -79.92, 9.27 -79.92, 9.18 -79.85, 9.12 -79.71, 9.02 -79.61, 8.95 -79.57'),
  canal('Suez Canal', '31.28 32.32, 30.6 32.31, 30.3 32.38, 30.2 32.57, 29.91 32.57'),
];

/** How far from a canal's line a waypoint or a shore may lie for a leg along the canal. */
const BESIDE_CANAL_NM = 2;

/** Whether a stretch over land leads along a canal: both its ends lie at it. */
export const isAlongCanal = (...ends: [from: LatLng, to: LatLng]): boolean =>
  CANALS.some(({ line }) =>
    ends.every((end) =>
      line.some((to, i) => Math.abs(offLegNm(end, line[i - 1] ?? to, to)) <= BESIDE_CANAL_NM),
    ),
  );
