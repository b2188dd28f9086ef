import { destinationPointNm, type LatLng } from '../../common/sphere';
import { HOUR_MS } from '../../common/utcTime';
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

export interface SampleShip extends LatLng {
  course: number;
  speedKn: number;
}

/** Made-up ships, each on its own course. */
export function sampleShips(count: number): SampleShip[] {
  const next = scattered(11);
  return Array.from({ length: count }, () => ({
    lat: 36 + 7 * next(),
    lng: -4 + 22 * next(),
    course: 360 * next(),
    speedKn: 5 + 15 * next(),
  }));
}

export function afterSailing(ship: SampleShip, ms: number): SampleShip {
  const [lat, lng] = destinationPointNm(ship.lat, ship.lng, ship.course, (ship.speedKn * ms) / HOUR_MS);
  return { ...ship, lat, lng };
}

/** A field over the whole western Mediterranean that is all made up, with cells of a tenth of a degree. */
export function sampleField(count: number) {
  const across = 200;
  return Array.from({ length: count }, (_, i) => {
    const [column, row] = [i % across, Math.floor(i / across)];
    const wave = Math.sin(column / 9) + Math.cos(row / 7);
    return {
      lat: 36 + row / 10,
      lng: -4 + column / 10,
      colour: `rgb(50 ${Math.round(128 + 60 * wave)} 220)`,
      wave,
    };
  });
}
