import type { StandIn } from '../standin';

// Stand-ins for Overpass, from which harbours of OpenStreetMap are loaded, and for its mirrors.

/** Some real harbours with a few of their tags. */
const HARBOURS: [type: string, lat: number, lng: number, tags: Record<string, string>][] = [
  ['way', 48.2796, -4.5905, { leisure: 'marina', name: 'Port Vauban' }],
  ['way', 48.3925, -4.4337, { leisure: 'marina', name: 'Marina du Moulin Blanc', fuel: 'yes', crane: 'yes' }],
  ['way', 48.3795, -4.4905, { leisure: 'marina', name: 'Marina du Château' }],
  ['node', 48.2233, -4.4967, { 'seamark:type': 'harbour', name: 'Morgat' }],
  ['node', 48.3569, -4.5656, { harbour: 'yes', name: 'Sainte-Anne-du-Portzic' }],
];

export const overpass: StandIn = {
  refusesUnnamed: 406, // clients that don't identify themselves
  answer({ query, body }) {
    const overpassQuery = query.get('data') ?? new URLSearchParams(body).get('data') ?? '';
    const [south = 90, west = 0, north = -90, east = 0] = (/\(([-\d.,]+)\)/.exec(overpassQuery)?.[1] ?? '')
      .split(',')
      .map(Number);
    const elements = HARBOURS.flatMap(([type, lat, lon, tags], i) => {
      if (lat < south || lat > north || lon < west || lon > east) return [];
      const position = type === 'node' ? { lat, lon } : { center: { lat, lon } };
      return [{ type, id: i + 1, ...position, tags }];
    });
    return { body: { version: 0.6, elements } };
  },
};

export const overpassKumi = overpass;
export const overpassMailRu = overpass;
export const overpassCoffee = overpass;
