import { destinationPointNm, type LatLng } from '../../common/sphere';
import { HOUR_MS } from '../../common/utcTime';
import type { Place } from '../../ui/core/map/places/place';

// Fictitious data for the page of `test/chartKit`.

const KINDS = ['marina', 'anchorage', 'port'];

/** Pseudo-random numbers from 0 to 1, the same for each seed. */
function randomNumbers(seed: number) {
  let state = seed;
  return () => {
    state = (Math.imul(state, 1664525) + 1013904223) >>> 0;
    return state / 2 ** 32;
  };
}

/** Places scattered over the western Mediterranean. */
export function samplePlaces(count: number): Place[] {
  const next = randomNumbers(7);
  return Array.from({ length: count }, (_, i) => ({
    id: `place-${i}`,
    name: `Place ${i}`,
    kind: KINDS[i % KINDS.length] as string,
    lat: 35 + 9 * next(),
    lng: -5 + 25 * next(),
  }));
}

/** Some places around 180°: a danger between two harbours, an area, and two marks at one position. */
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

/** Ships in the western Mediterranean, each with its own course and speed. */
export function sampleShips(count: number): SampleShip[] {
  const next = randomNumbers(11);
  return Array.from({ length: count }, () => ({
    lat: 36 + 7 * next(),
    lng: -4 + 22 * next(),
    course: 360 * next(),
    speedKn: 5 + 15 * next(),
  }));
}

/** Moves a ship on along its course. */
export function afterSailing(ship: SampleShip, ms: number): SampleShip {
  const [lat, lng] = destinationPointNm(ship.lat, ship.lng, ship.course, (ship.speedKn * ms) / HOUR_MS);
  return { ...ship, lat, lng };
}

/** A wave pattern over the western Mediterranean, in cells of 0.1°. */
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
