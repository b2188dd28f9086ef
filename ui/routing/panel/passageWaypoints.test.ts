/*
 * Checks how a computed passage turns into the waypoints of a route. Each test builds a small
 * result by hand, with only the fields that the conversion reads, and passes it in with the
 * sailor's route and a fixed number in place of the clock, which makes new ids predictable. The
 * cases cover passages that arrive or end early, harbours on the way and waits.
 */
import { expect, test } from 'vitest';
import { HOUR_MS } from '../../../common/utcTime';
import type { UserWaypoint } from '../../planning/routes/userRoute';
import type { IsochroneResult, RoutePoint } from '../isochroneResult';
import { passageWaypoints } from './passageWaypoints';

/**
 * Times are hours from the start and rise along the way, because the conversion sorts the
 * waypoints by time.
 */
const BREST = { lat: 48, lng: -5, time: 0 };
const MIDWAY = { lat: 45, lng: -12, time: 100 * HOUR_MS };
const AT_SEA = { lat: 40, lng: -26, time: 160 * HOUR_MS };
const HORTA = { lat: 38.5, lng: -28.6, time: 190 * HOUR_MS };

/**
 * The first end has no name, so it gets the departure name from below, while Horta keeps its own.
 */
const ENDS = [
  { ...BREST, id: 'wp-1' },
  { ...HORTA, id: 'wp-3', name: 'Horta' },
] as const;
const names = { route: ENDS, departure: 'From', arrival: 'Arrival', end: 'Ends here' };

test.each([
  { passage: 'that arrives', isPartialRoute: false, last: HORTA, named: ['From', undefined, 'Horta'] },
  { passage: 'that ends at sea', isPartialRoute: true, last: AT_SEA, named: ['From', undefined, 'Ends here', 'Horta'] }, // biome-ignore format: a row of the table
])(
  'a passage $passage becomes the waypoints $named, and the last one is the destination',
  ({ isPartialRoute, last, named }) => {
    // There is no restOfWay here, so an incomplete passage goes straight from its last point to
    // the last stop.
    const result = {
      optimizedRoute: { points: [BREST, MIDWAY, last] },
      isPartialRoute,
      stops: [BREST, HORTA],
    } as unknown as IsochroneResult;
    const stops = passageWaypoints(result, names, 1).waypoints;
    expect(stops.map(({ name }) => name)).toEqual(named);
    expect(stops.at(-1)).toMatchObject({ lat: HORTA.lat, lng: HORTA.lng });
  },
);

test('a passage that ends at sea goes on round land, and calls at the harbours ahead', () => {
  const harbour = { id: 'wp-2', lat: 39, lng: -27.22, name: 'Angra' };
  // The second place lies 0.01 degrees from the harbour in both directions. It is the nearest to
  // it and therefore takes its name.
  const [corner, offHarbour] = [
    { lat: 39.5, lng: -26.5 },
    { lat: 38.99, lng: -27.21 },
  ];
  const result = {
    optimizedRoute: { points: [BREST, AT_SEA], restOfWay: [corner, offHarbour, HORTA] },
    isPartialRoute: true,
    stops: [BREST, harbour, HORTA],
  } as unknown as IsochroneResult;
  // The harbour's waypoint ends up at the place off it, not at the harbour's own position.
  const { waypoints } = passageWaypoints(result, { ...names, route: [ENDS[0], harbour, ENDS[1]] }, 1);
  expect(waypoints.map(({ lat, lng, name }) => [lat, lng, name])).toEqual([
    [BREST.lat, BREST.lng, 'From'],
    [AT_SEA.lat, AT_SEA.lng, 'Ends here'],
    [corner.lat, corner.lng, undefined],
    [offHarbour.lat, offHarbour.lng, 'Angra'],
    [HORTA.lat, HORTA.lng, 'Horta'],
  ]);
});

test('the harbours on the way stay the same waypoints, although the passage only comes to the water off it', () => {
  const harbour = { id: 'wp-2', lat: MIDWAY.lat, lng: MIDWAY.lng + 0.02, name: 'Port-Joinville' };
  // Index 2 marks the point off the harbour as a stop. The point at index 1 isn't listed, so it
  // becomes a turning point with a new id, made of the number passed in and its position: iso-1-1.
  const result = {
    optimizedRoute: { points: [BREST, { ...MIDWAY, lat: 46 }, MIDWAY, HORTA] },
    waypointIndices: [0, 2, 3],
    stops: [BREST, harbour, HORTA],
  } as unknown as IsochroneResult;
  const { waypoints } = passageWaypoints(result, { ...names, route: [ENDS[0], harbour, ENDS[1]] }, 1);
  expect(waypoints.map(({ id, name }) => [id, name])).toEqual([
    ['wp-1', 'From'],
    ['iso-1-1', undefined],
    ['wp-2', 'Port-Joinville'],
    ['wp-3', 'Horta'],
  ]);
});

test('where the boat waits in a harbour, the sailor’s name and note stay, also when another departure is taken over', () => {
  const harbour = {
    id: 'wp-2',
    lat: MIDWAY.lat,
    lng: MIDWAY.lng,
    name: 'Port-Joinville',
    note: 'Call VHF 9',
  };
  const untilMs = MIDWAY.time + 20 * HOUR_MS;
  // Start and end of the wait share a position, from hour 100 to hour 120. Both points fall within
  // the wait and merge into one waypoint, which takes over the harbour because index 1 is a stop.
  const waitEnd = { ...MIDWAY, time: untilMs };
  const result = {
    optimizedRoute: { points: [BREST, { ...MIDWAY, boatSpeed: 0 }, waitEnd, HORTA] },
    waypointIndices: [0, 1, 3],
    stops: [BREST, harbour, HORTA],
  } as unknown as IsochroneResult;
  let route: readonly UserWaypoint[] = [ENDS[0], harbour, ENDS[1]];
  // The second round starts from the waypoints of the first. With a different number passed in, a
  // harbour that wasn't recognised would get a new id and lose its note.
  for (const now of [1, 2]) {
    const { waypoints, waits } = passageWaypoints(result, { ...names, route }, now);
    expect(waypoints[1]).toEqual(harbour);
    expect(waits).toEqual([{ waypointId: 'wp-2', fromMs: MIDWAY.time, untilMs, isForStream: false }]);
    route = waypoints;
  }
});

test('a wait at sea becomes a waypoint without a name of its own', () => {
  const waitStart = { lat: 47, lng: -7.5, time: 20 * HOUR_MS, boatSpeed: 0 } as RoutePoint;
  const untilMs = 65.5 * HOUR_MS;
  // The wait is only in the track, not among the points. It begins at hour 20, before the midway
  // point at hour 100, and so becomes the second waypoint.
  const track = [BREST, waitStart, { ...waitStart, time: untilMs }, MIDWAY, HORTA];
  const result = { optimizedRoute: { points: [BREST, MIDWAY, HORTA], track } } as unknown as IsochroneResult;
  const { waypoints, waits } = passageWaypoints(result, names, 1);
  expect(waypoints[1]).toEqual({ id: 'iso-1-1', lat: 47, lng: -7.5 });
  expect(waits).toEqual([{ waypointId: 'iso-1-1', fromMs: 20 * HOUR_MS, untilMs, isForStream: false }]);
});
