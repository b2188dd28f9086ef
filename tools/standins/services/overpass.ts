/*
 * Answers Overpass queries without parsing their language: regular expressions pick the bounding
 * box and a few key words out of the query text. Those words decide between two tables, harbours
 * and dangers, and the entries that lie in the box come back as Overpass elements. Harbours are
 * filtered by position alone, dangers also by their tags.
 */
import type { StandIn } from '../standin';

// Stand-ins for Overpass, from which harbours and dangers of OpenStreetMap are loaded, and for its mirrors.

/** Some real harbours with a few of their tags. */
const HARBOURS: [type: string, lat: number, lng: number, tags: Record<string, string>][] = [
  ['way', 48.2796, -4.5905, { leisure: 'marina', name: 'Port Vauban' }],
  ['way', 48.3925, -4.4337, { leisure: 'marina', name: 'Marina du Moulin Blanc', fuel: 'yes', crane: 'yes' }],
  ['way', 48.3795, -4.4905, { leisure: 'marina', name: 'Marina du Château' }],
  ['node', 48.2233, -4.4967, { 'seamark:type': 'harbour', name: 'Morgat' }],
  ['node', 48.3569, -4.5656, { harbour: 'yes', name: 'Sainte-Anne-du-Portzic' }],
];

type Place = [lat: number, lon: number];

/** Lines, rocks and islets: Cherbourg's outer breakwater, a rock off Saint-Malo, and three that only this service knows. */
const DANGERS: [tags: Record<string, string>, ...line: Place[]][] = [
  [
    { man_made: 'breakwater', name: 'Digue Centrale' },
    [49.6742, -1.6478],
    [49.6785, -1.623],
    [49.6713, -1.5987],
  ],
  [{ 'seamark:type': 'rock', 'seamark:rock:water_level': 'dry', name: 'La Conchée' }, [48.6847, -2.0453]],
  [{ man_made: 'breakwater', name: 'Stand-in breakwater' }, [49.8, -1.68], [49.8, -1.52]],
  [{ 'seamark:type': 'rock', 'seamark:rock:water_level': 'covers', name: 'Stand-in rock' }, [50.2, -1.5488]],
  [{ place: 'islet', name: 'Stand-in islet' }, [-29.7, 159.3]],
];

/** Whether a query asks for a tag of an element. */
const isWanted = (overpassQuery: string, tags: Record<string, string>) =>
  Object.entries(tags).some(([key, value]) =>
    new RegExp(`"${key}"[=~]"[^"]*\\b${value}\\b`).test(overpassQuery),
  );

/**
 * An entry is returned when at least one of its points lies in the box, edges included, and the
 * query asks for one of its tags. A line is then returned whole, not cut at the box.
 */
function dangersIn(
  overpassQuery: string,
  [south, west, north, east]: [number, number, number, number],
): object[] {
  const isIn = ([lat, lon]: Place) => lat >= south && lat <= north && lon >= west && lon <= east;
  return DANGERS.flatMap(([tags, ...line], i): object[] => {
    if (!line.some(isIn) || !isWanted(overpassQuery, tags)) return [];
    const geometry = line.map(([lat, lon]) => ({ lat, lon }));
    // Ids come from the index in the table, so they don't change with the box. The breakwater at
    // index 2 is way 102 with nodes 2000 and 2001; the rock at index 1 is node 101, with its
    // position directly on the element.
    return line.length > 1
      ? [{ type: 'way', id: 100 + i, nodes: line.map((_, k) => 1000 * i + k), geometry, tags }]
      : [{ type: 'node', id: 100 + i, ...geometry[0], tags }];
  });
}

export const overpass: StandIn = {
  refusesUnnamed: 406, // clients that don't identify themselves
  answer({ query, body }) {
    const overpassQuery = query.get('data') ?? new URLSearchParams(body).get('data') ?? '';
    // Without a box the empty text splits into a single 0: south is 0 and north falls back to -90,
    // so no latitude fits and no element is returned.
    const [south = 90, west = 0, north = -90, east = 0] = (/\(([-\d.,]+)\)/.exec(overpassQuery)?.[1] ?? '')
      .split(',')
      .map(Number);
    if (/breakwater|islet/.test(overpassQuery))
      return { body: { version: 0.6, elements: dangersIn(overpassQuery, [south, west, north, east]) } };
    const elements = HARBOURS.flatMap(([type, lat, lon, tags], i) => {
      if (lat < south || lat > north || lon < west || lon > east) return [];
      const position = type === 'node' ? { lat, lon } : { center: { lat, lon } };
      return [{ type, id: i + 1, ...position, tags }];
    });
    return { body: { version: 0.6, elements } };
  },
};

/**
 * The mirrors share one object, so they also refuse unnamed clients with 406.
 */
export const overpassKumi = overpass;
export const overpassMailRu = overpass;
export const overpassCoffee = overpass;
