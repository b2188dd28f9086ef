import { destinationPoint, type LatLng } from '../../../common/sphere';

export const SHELTER_SECTOR_COUNT = 36;
export const SHELTER_SECTOR_WIDTH_DEG = 360 / SHELTER_SECTOR_COUNT;

/** Distances at which each sector is probed for land. Land farther off gives no shelter. */
export const SHELTER_PROBE_DISTANCES_M = [50, 100, 150, 250, 400, 600, 1000, 1500, 2000, 3000] as const;

/** One of 36 sectors around a place on the water. */
export interface ShelterSector {
  /** Its middle, in degrees true. */
  bearing: number;
  /** Land lies there within 3 km. */
  protected: boolean;
}

/** The places around a position to probe for land: sector by sector, each from the nearest outwards. */
export const shelterProbes = ({ lat, lng }: LatLng): LatLng[] =>
  Array.from({ length: SHELTER_SECTOR_COUNT }, (_, i) =>
    SHELTER_PROBE_DISTANCES_M.map((metres) =>
      destinationPoint(lat, lng, i * SHELTER_SECTOR_WIDTH_DEG, metres),
    ),
  ).flat();

/** Builds the sectors. `isLand` says of each of the `shelterProbes` whether it lies on land. */
export const sectorsOf = (isLand: readonly boolean[]): ShelterSector[] =>
  Array.from({ length: SHELTER_SECTOR_COUNT }, (_, i) => {
    const first = i * SHELTER_PROBE_DISTANCES_M.length;
    const probes = isLand.slice(first, first + SHELTER_PROBE_DISTANCES_M.length);
    return { bearing: i * SHELTER_SECTOR_WIDTH_DEG, protected: probes.includes(true) };
  });

/**
 * Wind and sea also count from up to this many sectors to either side of their direction in the forecast: that can be wrong by 20°,
 * gusts swing, and a swell bends into a mouth beside it.
 */
const SECTORS_OFF = 2;

/** Weights of the sector that wind or waves come from and of its neighbours, because wind and waves bend round headlands. */
const WEIGHTS: readonly [sectorsAside: number, weight: number][] = [
  [-2, 0.1],
  [-1, 0.2],
  [0, 0.4],
  [1, 0.2],
  [2, 0.1],
];

/**
 * Factors that reduce the score in strong wind or high waves. The strength is in knots of wind, or ten times the wave height in
 * metres.
 */
const STRENGTHS: readonly [above: number, factor: number][] = [
  [30, 0.7],
  [20, 0.85],
  [15, 0.92],
];

/** The weight of the land in the direction of a sector, from 0, open, to 1. */
const landTowards = (sectors: readonly ShelterSector[], index: number): number =>
  WEIGHTS.reduce((sum, [aside, weight]) => {
    const neighbour = sectors[(index + aside + SHELTER_SECTOR_COUNT) % SHELTER_SECTOR_COUNT];
    return neighbour?.protected ? sum + weight : sum;
  }, 0);

/**
 * How well a place is sheltered from wind or sea that is forecast to come from a direction, or from the most open one near it:
 * from 0, open, to 100. The strength is the wind in knots, or ten times the sea's height in metres.
 */
export function sectorProtectionScore(
  sectors: readonly ShelterSector[],
  fromDeg: number,
  strength: number,
): number {
  if (strength <= 0) return 100;
  const middle = Math.round(fromDeg / SHELTER_SECTOR_WIDTH_DEG);
  let sheltered = 1;
  for (let index = middle - SECTORS_OFF; index <= middle + SECTORS_OFF; index++)
    sheltered = Math.min(sheltered, landTowards(sectors, index));
  const factor = STRENGTHS.find(([above]) => strength > above)?.[1] ?? 1;
  return Math.round(Number((sheltered * factor * 100).toFixed(6)));
}

/** An arc of the horizon, clockwise from the middle of its first sector to that of its last. */
export interface Arc {
  fromDeg: number;
  toDeg: number;
}

/** The arcs without land, from which wind and sea come in. An arc from 0 to 350 is the whole horizon. */
export function openArcs(sectors: readonly ShelterSector[]): Arc[] {
  const firstProtected = sectors.findIndex((sector) => sector.protected);
  // Begins at a protected sector, so that no open arc is split at north.
  const rotated =
    firstProtected < 0 ? sectors : [...sectors.slice(firstProtected), ...sectors.slice(0, firstProtected)];
  const arcs: Arc[] = [];
  rotated.forEach((sector, i) => {
    if (sector.protected) return;
    const last = arcs.at(-1);
    if (last && i > 0 && !rotated[i - 1]?.protected) last.toDeg = sector.bearing;
    else arcs.push({ fromDeg: sector.bearing, toDeg: sector.bearing });
  });
  return arcs;
}
