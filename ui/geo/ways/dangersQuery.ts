/** Maximum number of dangers in a square degree, the largest first: among more, the search for a way takes seconds. */
export const MAX_DANGERS = 3000;

const PLACES = 'rock|obstruction|wreck|beacon_cardinal|beacon_isolated_danger|light_major|light_minor';

/** Returns the Overpass query for all that stops a yacht in a square degree, given by its southwest corner: "48,-5". */
export function dangersQuery(square: string): string {
  const [south = 0, west = 0] = square.split(',').map(Number);
  const box = [south, west, south + 1, west + 1].map((edge) => edge.toFixed(2)).join(',');
  const queries = [
    'way["man_made"~"^(breakwater|groyne)$"]',
    'way["natural"~"^(reef|shoal)$"]',
    'relation["natural"~"^(reef|shoal)$"]',
    `node["seamark:type"~"^(${PLACES})$"]`,
  ].map((tags) => `${tags}(${box});out geom ${MAX_DANGERS};`);
  return `?data=${encodeURIComponent(`[out:json][timeout:25];${queries.join('')}`)}`;
}
