import { haversineNm, type LatLng } from '../../common/sphere';
import countries from '../../data/countries.json';

/** The regions of the IALA buoyage system. Lateral marks are red to port in region A, and green to port in region B. */
export const BUOYAGE_REGIONS = ['A', 'B'] as const;
export type BuoyageRegion = (typeof BUOYAGE_REGIONS)[number];

/**
 * The table lacks countries, such as China, and a border runs somewhere between the ports of two regions. So the nearest port
 * decides only if those of other regions are this many times as far away.
 */
const CLEARLY_NEARER = 4;

/** Returns the region of the nearest port of entry, or both if that doesn't tell. */
export function buoyageRegionsAt({ lat, lng }: LatLng): readonly BuoyageRegion[] {
  const nearestNm = new Map<string, number>();
  for (const { buoyage, portsOfEntry } of countries) {
    const miles = portsOfEntry.map((port) => haversineNm(lat, lng, port.lat, port.lng));
    nearestNm.set(buoyage, Math.min(nearestNm.get(buoyage) ?? Number.POSITIVE_INFINITY, ...miles));
  }
  const [nearest, next] = [...nearestNm].sort(([, a], [, b]) => a - b);
  const isClear = nearest && next && next[1] >= CLEARLY_NEARER * nearest[1];
  const regions = BUOYAGE_REGIONS.filter((region) => isClear && nearest[0] === `IALA ${region}`);
  return regions.length > 0 ? regions : BUOYAGE_REGIONS;
}
