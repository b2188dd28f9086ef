import { afterAll, beforeAll, expect, test } from 'vitest';
import { useBoat } from '../../core/session/useBoat';
import { ensureLandLoaded } from '../../geo/land/loadLand';
import { useUserRoutes } from '../../planning/routes/useUserRoutes';
import { followBoat } from './followBoat';
import { useWayAhead } from './useWayAhead';

let stop = () => {};
beforeAll(async () => {
  await ensureLandLoaded();
  stop = followBoat();
});
afterAll(() => stop());

const waypoint = (id: string, lat: number, lng: number) => ({ id, lat, lng });
const sail = (lat: number, lng: number, speed: number, course = 200) =>
  useBoat.setState({
    position: { lat, lng, at: Date.now(), source: 'instruments', accuracyM: null },
    course,
    speed,
  });
const isUnderWay = () => useWayAhead.getState().ahead !== null;

test('a boat is under way on a route from when she sails it until she arrives, or chooses another one in harbour', () => {
  const { importRoute, setActiveRouteId } = useUserRoutes.getState();
  const other = importRoute('Azores', [waypoint('x', 47, -12), waypoint('y', 38, -28)]);
  const route = importRoute('Biscay', [
    waypoint('a', 49.5, -5.8),
    waypoint('b', 48.4, -5.2),
    waypoint('c', 43.5, -8.4),
  ]);
  const stages: [stage: string, isUnderWay: boolean][] = [];
  const note = (stage: string) => stages.push([stage, isUnderWay()]);

  sail(48.45, -5.1, 0);
  note('moored at Ushant, which the route passes');
  sail(47, -6.1, 6);
  note('on the route');
  sail(46, -10, 6);
  note('125 miles beside it');
  setActiveRouteId(other);
  note('looking at another route');
  setActiveRouteId(route);
  note('back to her own');
  sail(43.37, -8.39, 0);
  setActiveRouteId(other);
  setActiveRouteId(route);
  sail(48.38, -4.49, 0);
  note('another route was chosen in harbour, and she lies in Brest');

  expect(stages).toEqual([
    ['moored at Ushant, which the route passes', false],
    ['on the route', true],
    ['125 miles beside it', true],
    ['looking at another route', false],
    ['back to her own', true],
    ['another route was chosen in harbour, and she lies in Brest', false],
  ]);
});

test.each([
  { boat: 'on the trade wind route, 400 miles beside the line', lat: 18.5, lng: -28, course: 270, isUnderWay: true },
  { boat: 'bound for the Canaries from the Azores', lat: 34.5, lng: -22, course: 140, isUnderWay: false },
  { boat: 'bound for the Canaries from Brittany', lat: 41, lng: -13, course: 200, isUnderWay: false },
  { boat: 'bound for the Azores from Brittany', lat: 43, lng: -18, course: 240, isUnderWay: false },
])('a boat first seen in mid-ocean $boat: under way to Martinique is $isUnderWay', ({ lat, lng, course, isUnderWay: expected }) => {
  const { importRoute, setActiveRouteId } = useUserRoutes.getState();
  const crossing = [waypoint('palmas', 28, -15.3), waypoint('marin', 14.35, -60.85)];
  sail(lat, lng, 6, course);
  setActiveRouteId(importRoute('Atlantic', crossing));
  expect(isUnderWay()).toBe(expected);
}); // biome-ignore format: a table
