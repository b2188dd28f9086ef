import type { Place } from '../../ui/core/map/places/place';

const KINDS = ['marina', 'anchorage', 'port'];

/** Numbers without pattern from 0 to 1, the same each time. */
function scattered(seed: number) {
  let state = seed;
  return () => {
    state = (Math.imul(state, 1664525) + 1013904223) >>> 0;
    return state / 2 ** 32;
  };
}

/** Made-up places, spread over the western Mediterranean. */
export function samplePlaces(count: number): Place[] {
  const next = scattered(7);
  return Array.from({ length: count }, (_, i) => ({
    id: `place-${i}`,
    name: `Place ${i}`,
    kind: KINDS[i % KINDS.length] as string,
    lat: 35 + 9 * next(),
    lng: -5 + 25 * next(),
  }));
}

/** A few places by hand round 180°: a danger between harbours, an area, a line, two marks at one position. */
export const PACIFIC: readonly Place[] = [
  { id: 'east', name: 'East Harbour', kind: 'port', lat: 0, lng: -179.7 },
  { id: 'west', name: 'West Harbour', kind: 'port', lat: 0, lng: 179.7 },
  { id: 'rock', name: 'Middle Rock', kind: 'rock', lat: 0.02, lng: 179.72, isDanger: true },
  { id: 'light', name: 'West Light', kind: 'anchorage', lat: 1, lng: 179 },
  { id: 'light-2', name: 'West Light, lower', kind: 'anchorage', lat: 1, lng: 179 },
  {
    id: 'ban',
    name: 'No Anchoring',
    kind: 'ban',
    lat: -3,
    lng: 175,
    area: [
      [
        [-1, 179],
        [-1, -179],
        [-2, -179],
        [-2, 179],
      ],
    ],
  },
];
