import { expect, test } from 'vitest';
import { destinationPoint, METRES_PER_NM } from '../../../common/sphere';
import type { Berth } from '../../planning/routes/userRoute';
import { nextBerth, type Stay, waypointOfBerth } from './berthOnWay';

const CAMARET = { lat: 48.28, lng: -4.59 };
const off = (nm: number) => {
  const { lat, lng } = destinationPoint(CAMARET.lat, CAMARET.lng, 270, nm * METRES_PER_NM);
  return { lat, lng };
};
const planned: Berth = { ...CAMARET, isDeparturePlanned: true };
const here = { isInshore: true, isAnchorWatched: false };

interface Row {
  boat: string;
  before?: Berth;
  /** Miles from Camaret; null without a fix. */
  nm: number | null;
  stay?: Partial<Stay> & { minutes: number };
  lies: boolean;
}
test.each<Row>([
  { boat: 'waits for a bridge', nm: 0, stay: { minutes: 3 }, lies: false },
  { boat: 'has made fast', nm: 0, stay: { minutes: 5 }, lies: true },
  { boat: 'has made fast and switched off the instruments', nm: null, stay: { minutes: 5 }, lies: true },
  { boat: 'anchors on a bank far out, with the anchor watch', nm: 9, stay: { minutes: 5, isInshore: false, isAnchorWatched: true }, lies: true },
  { boat: 'has cast off and forgotten the anchor watch', before: planned, nm: 3, stay: { minutes: 1, isAnchorWatched: true }, lies: false },
  { boat: 'is hove to or becalmed far out', nm: 9, stay: { minutes: 600, isInshore: false }, lies: false },
  { boat: 'shifts her berth', before: planned, nm: 0.8, lies: true },
  { boat: 'is started anew without instruments', before: planned, nm: null, lies: true },
  { boat: 'is started anew in another harbour', before: planned, nm: 30, stay: { minutes: 0 }, lies: true },
  { boat: 'has cast off', before: planned, nm: 1.1, lies: false },
  { boat: 'is becalmed off the harbour that she left', before: planned, nm: 3, stay: { minutes: 9, isInshore: false }, lies: false },
])('a boat that $boat lies at a berth: $lies', ({ before, nm, stay, lies }) => {
  const fix = nm === null ? null : off(nm);
  const berth = nextBerth(before, { fix, stay: stay ? { ...here, ...off(nm ?? 0), ...stay } : null });
  expect(berth !== undefined).toBe(lies);
  // Where she has only just arrived, nothing has been planned yet.
  if (berth) expect(berth.isDeparturePlanned).toBe(before !== undefined && (nm ?? 0) <= 1);
}); // biome-ignore format: a table

test('a boat that is still there after her planned departure can leave now, but without a fix she may have left', () => {
  const atBerth = { stay: null, isDepartureOver: true };
  expect(nextBerth(planned, { fix: CAMARET, ...atBerth })).toEqual({ ...planned, isDeparturePlanned: false });
  expect(nextBerth(planned, { fix: null, ...atBerth })).toBe(planned);
});

test('a boat that ghosts along the shore at half a knot doesn’t begin to sail again and again', () => {
  let berth: Berth | undefined;
  let changes = 0;
  for (let minute = 0; minute <= 12 * 60; minute++) {
    const fix = off((0.5 * minute) / 60);
    // After every 0.15 miles she counts as being at another place.
    const stay = { ...here, ...off(0.15 * Math.floor((0.5 * minute) / 60 / 0.15)), minutes: minute % 18 };
    const next = nextBerth(berth, { fix, stay });
    if ((next === undefined) !== (berth === undefined)) changes++;
    berth = next;
  }
  expect(changes).toBe(1);
});

test.each([
  { boat: 'calls there on the way out', next: 1, index: 1 },
  { boat: 'has reached it on the way out', next: 2, index: 1 },
  { boat: 'calls there on the way back', next: 3, index: 3 },
  { boat: 'has passed the way out of the next harbour', next: 4, berth: off(40), index: 2 },
  { boat: 'lies in another place', next: 1, berth: off(20), index: -1 },
])('a boat that $boat lies at waypoint $index', ({ next, berth = off(0.3), index }) => {
  const route = [off(60), CAMARET, off(40), off(0.1), off(60)];
  expect(waypointOfBerth(berth, route, next)).toBe(index);
});
