import { type Box, boxCovers } from '../../../common/sphere';
import { type Lattice, latticeOver, withinModels } from '../passage/lattice';

/** The weather service gives 10,000 points a day. */
export const MOST_POINTS = 250;
const WIDEST_DEG = 32;
/** The models' own nodes lie so far apart. */
const CLOSEST_DEG = 0.25;

/**
 * The nodes over what the chart shows, as close as they may be. Their distances halve, first from north to south, where a
 * degree is longer: so a chart that is zoomed or moved finds most of its nodes among those it had.
 */
export function viewLattice(view: Box, mostPoints = MOST_POINTS, closestDeg = CLOSEST_DEG): Lattice {
  const area = withinModels(view);
  area.south = Math.min(area.south, area.north); // north of all models their last row stands in
  let lattice: Lattice | null = null;
  let [latStep, lngStep] = [WIDEST_DEG, WIDEST_DEG];
  while (latStep >= closestDeg) {
    const finer = latticeOver(area, latStep, { lat: 0, lng: 0 }, lngStep);
    if (lattice && finer.rows * finer.columns > mostPoints) break;
    lattice = finer;
    if (latStep === lngStep) latStep /= 2;
    else lngStep = latStep;
  }
  return lattice as Lattice;
}

let latest: { zoom: number; lattice: Lattice } | null = null;

/**
 * The nodes that all layers of the forecast share. A chart that only gets smaller, beside a second one or above a timeline, keeps them:
 * there would be room for closer ones, but those cost as much as another part of the sea.
 */
export function latticeFor(view: Box & { zoom: number }): Lattice {
  if (latest?.zoom !== view.zoom || !boxCovers(latest.lattice.bounds, withinModels(view)))
    latest = { zoom: view.zoom, lattice: viewLattice(view) };
  return latest.lattice;
}
