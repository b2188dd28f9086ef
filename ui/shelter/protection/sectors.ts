import { destinationPoint, type LatLng } from '../../../common/sphere';

export const SHELTER_SECTOR_COUNT = 36;
export const SHELTER_SECTOR_WIDTH_DEG = 360 / SHELTER_SECTOR_COUNT;

/** Land beyond the last of them gives no shelter worth counting. */
export const SHELTER_PROBE_DISTANCES_M = [50, 100, 150, 250, 400, 600, 1000, 1500, 2000, 3000] as const;

/** A direction as seen from a place on the water. */
export interface ShelterSector {
  /** Degrees true, of its middle. */
  bearing: number;
  /** Land lies there within 3 km. */
  protected: boolean;
}

/** Where land is looked for round a place: sector by sector, from the nearest outwards. */
export const shelterProbes = ({ lat, lng }: LatLng): LatLng[] =>
  Array.from({ length: SHELTER_SECTOR_COUNT }, (_, i) =>
    SHELTER_PROBE_DISTANCES_M.map((metres) =>
      destinationPoint(lat, lng, i * SHELTER_SECTOR_WIDTH_DEG, metres),
    ),
  ).flat();

/** The sectors, from whether each of those places is land. */
export const sectorsOf = (isLand: readonly boolean[]): ShelterSector[] =>
  Array.from({ length: SHELTER_SECTOR_COUNT }, (_, i) => {
    const first = i * SHELTER_PROBE_DISTANCES_M.length;
    const probes = isLand.slice(first, first + SHELTER_PROBE_DISTANCES_M.length);
    return { bearing: i * SHELTER_SECTOR_WIDTH_DEG, protected: probes.includes(true) };
  });

/** Wind and sea come round a headland: the neighbours of the direction count too. */
const WEIGHTS: readonly [sectorsAside: number, weight: number][] = [
  [-2, 0.1],
  [-1, 0.2],
  [0, 0.4],
  [1, 0.2],
  [2, 0.1],
];

/** What the best shelter is worth against a strength above each of these. */
const STRENGTHS: readonly [above: number, factor: number][] = [
  [30, 0.7],
  [20, 0.85],
  [15, 0.92],
];

/**
 * How well a place is sheltered from wind or sea that comes from a direction: from 0, open, to 100. The strength is the
 * wind in knots, or ten times the sea's height in metres.
 */
export function sectorProtectionScore(
  sectors: readonly ShelterSector[],
  fromDeg: number,
  strength: number,
): number {
  if (strength <= 0) return 100;
  const middle = Math.round(fromDeg / SHELTER_SECTOR_WIDTH_DEG);
  const sheltered = WEIGHTS.reduce((sum, [aside, weight]) => {
    const at = (middle + aside + 2 * SHELTER_SECTOR_COUNT) % SHELTER_SECTOR_COUNT;
    return sectors[at]?.protected ? sum + weight : sum;
  }, 0);
  const factor = STRENGTHS.find(([above]) => strength > above)?.[1] ?? 1;
  return Math.round(Number((sheltered * factor * 100).toFixed(6)));
}

/** An arc of the horizon, clockwise, by the middles of its first and last sector. */
export interface Arc {
  fromDeg: number;
  toDeg: number;
}

/** From which sides wind and sea come in. One arc from 0 to 350 is the whole horizon. */
export function openArcs(sectors: readonly ShelterSector[]): Arc[] {
  const shelter = sectors.findIndex((sector) => sector.protected);
  // Begun behind some land, no arc is cut in two at north.
  const turned = shelter < 0 ? sectors : [...sectors.slice(shelter), ...sectors.slice(0, shelter)];
  const arcs: Arc[] = [];
  turned.forEach((sector, i) => {
    if (sector.protected) return;
    const last = arcs.at(-1);
    if (last && i > 0 && !turned[i - 1]?.protected) last.toDeg = sector.bearing;
    else arcs.push({ fromDeg: sector.bearing, toDeg: sector.bearing });
  });
  return arcs;
}
