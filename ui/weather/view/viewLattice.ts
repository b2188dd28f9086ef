import { type Box, boxCovers } from '../../../common/sphere';
import { type Lattice, latticeOver, withinModels } from '../passage/lattice';

/** Maximum number of points to fetch for a view. The weather service allows 10,000 a day. */
export const MAX_POINTS = 250;
const WIDEST_DEG = 32;
/** Resolution of the weather models. */
const CLOSEST_DEG = 0.25;

/**
 * The finest grid of nodes over a view that has at most `maxPoints`. The steps of latitude and longitude are halved in turn,
 * latitude first, since its degrees are longer. So a chart that is zoomed or moved reuses most of its nodes.
 */
export function viewLattice(view: Box, maxPoints = MAX_POINTS, closestDeg = CLOSEST_DEG): Lattice {
  const area = withinModels(view);
  // `withinModels` ends at 80°N. A view that lies wholly north of that gets the nodes at 80°N.
  area.south = Math.min(area.south, area.north);
  let lattice: Lattice | null = null;
  let latStep = WIDEST_DEG;
  let lngStep = WIDEST_DEG;
  while (latStep >= closestDeg) {
    const finer = latticeOver(area, latStep, { lat: 0, lng: 0 }, lngStep);
    if (lattice && finer.rows * finer.columns > maxPoints) break;
    lattice = finer;
    if (latStep === lngStep) latStep /= 2;
    else lngStep = latStep;
  }
  return lattice as Lattice;
}

/** The last lattice: one for the whole program, so that all layers fetch the same nodes. */
let latest: { zoom: number; lattice: Lattice } | null = null;

/**
 * The nodes that all layers draw. They stay when the chart only gets smaller, because a second chart or the timeline opens.
 * Finer nodes would then be possible, but would cost as many requests as a new part of the sea.
 */
export function latticeFor(view: Box & { zoom: number }): Lattice {
  if (latest?.zoom !== view.zoom || !boxCovers(latest.lattice.bounds, withinModels(view)))
    latest = { zoom: view.zoom, lattice: viewLattice(view) };
  return latest.lattice;
}
