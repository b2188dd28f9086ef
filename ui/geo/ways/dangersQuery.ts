import { squareQuery } from '../../core/net/squareQuery';

/** Maximum number of dangers in a square degree, the largest first: among more, the search for a way takes seconds. */
export const MAX_DANGERS = 3000;

const PLACES = 'rock|obstruction|wreck|beacon_cardinal|beacon_isolated_danger|light_major|light_minor';

const FILTERS = [
  'way["man_made"~"^(breakwater|groyne)$"]',
  'way["natural"~"^(reef|shoal)$"]',
  'relation["natural"~"^(reef|shoal)$"]',
  `node["seamark:type"~"^(${PLACES})$"]`,
];

/** Returns the Overpass query for what stops a yacht in a square degree. Stored answers are found by it: a boat at sea loses them if it changes. */
export const dangersQuery = (square: string): string =>
  squareQuery(square, 25, (box) => FILTERS.map((tags) => `${tags}${box};out geom ${MAX_DANGERS};`).join(''));

const TRAINING_WALL =
  'way["seamark:type"="shoreline_construction"]["seamark:shoreline_construction:category"="training_wall"]';

/** Returns the query for islets and training walls. Of islets it wants the bounds alone: an archipelago has thousands. */
export const isletsQuery = (square: string): string =>
  squareQuery(
    square,
    25,
    (box) =>
      `nwr["place"="islet"]${box};out tags bb ${MAX_DANGERS};${TRAINING_WALL}${box};out geom ${MAX_DANGERS};`,
  );
