import type { LandTest } from '../../../common/land/landTest';
import type { Box } from '../../../common/sphere';
import { type Lattice, latticeOver, nodesOf, withinModels } from '../passage/lattice';

/** Possible distances between the points of a grid in degrees, widest first. */
const STEPS = [20, 15, 12, 10, 8, 6, 5, 4, 3, 2, 1, 0.5, 0.25, 0.15, 0.1];

/** Distances that `planArea` tries, shortest first, until the number of points is within the weather service's limits. */
const WIDER_STEPS = [...STEPS, 2.5, 1.5].sort((a, b) => a - b);

/**
 * Distance between the grid's points in degrees: the widest that fits eight times into the area's shorter side, but at least
 * 0.1.
 */
export function forecastGridStep({ south, west, north, east }: Box): number {
  const widest = Math.min(north - south, east - west) / 8;
  return STEPS.find((step) => step <= widest) ?? 0.1;
}

/** Maximum cost of an area in units. The service allows 600 a minute and 10,000 a day. */
const MAX_UNITS = 580;
/** A point costs one unit for up to ten variables of a service: one for the air's six, 1.2 for the sea's twelve. */
const UNITS_PER_POINT = 2.2;

/** The grid of an area that is to be fetched. */
export interface AreaPlan {
  lattice: Lattice;
  /** The nodes to fetch: those on land are left out. */
  atSea: readonly number[];
}

/**
 * The points of an area's forecast. The distance between them is that of `forecastGridStep`, or a wider one if the weather
 * service's limits require it.
 */
export function planArea(area: Box, isLand: LandTest): AreaPlan {
  const wanted = forecastGridStep(area);
  let plan: AreaPlan | null = null;
  for (const stepDeg of WIDER_STEPS.filter((step) => step >= wanted)) {
    const lattice = latticeOver(withinModels(area), stepDeg);
    const atSea = nodesOf(lattice).flatMap(({ lat, lng }, node) => (isLand(lat, lng) ? [] : [node]));
    plan = { lattice, atSea };
    if (atSea.length * UNITS_PER_POINT <= MAX_UNITS) break;
  }
  return plan as AreaPlan;
}
