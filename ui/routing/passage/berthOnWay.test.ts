import { expect, test } from 'vitest';
import { destinationPoint, METRES_PER_NM } from '../../../common/sphere';
import { HOUR_MS } from '../../../common/utcTime';
import type { Berth } from '../../planning/routes/userRoute';
import { isAtBerth, nextBerth, type Stay } from './berthOnWay';

const CAMARET = { lat: 48.28, lng: -4.59 };
const off = (nm: number) => {
  const { lat, lng } = destinationPoint(CAMARET.lat, CAMARET.lng, 270, nm * METRES_PER_NM);
  return { lat, lng };
};
const NOW = Date.UTC(2027, 5, 2, 9);
const moored: Berth = { ...CAMARET, seenMs: NOW - 12 * HOUR_MS };
const sighted = (nm: number) => ({ ...off(nm), atMs: NOW, errorNm: 0 });
const here = { isInshore: true, isAnchorWatched: false };

interface Row {
  boat: string;
  before?: Berth;
  /** Miles from Camaret; null without a fix. */
  nm: number | null;
  stay?: Partial<Stay> & { minutes: number };
  /** Minutes for which she has been away from the berth. */
  away?: number;
  lies: boolean;
}
test.each<Row>([
  { boat: 'waits for a bridge', nm: 0, stay: { minutes: 3 }, lies: false },
  { boat: 'has made fast', nm: 0, stay: { minutes: 5 }, lies: true },
  { boat: 'has made fast and switched off the instruments', nm: null, stay: { minutes: 5 }, lies: true },
  { boat: 'anchors on a bank far out, with the anchor watch', nm: 9, stay: { minutes: 5, isInshore: false, isAnchorWatched: true }, lies: true },
  { boat: 'has cast off and forgotten the anchor watch', before: moored, nm: 3, away: 3, stay: { minutes: 1, isAnchorWatched: true }, lies: false },
  { boat: 'is hove to or becalmed far out', nm: 9, stay: { minutes: 600, isInshore: false }, lies: false },
  { boat: 'is started anew without instruments', before: moored, nm: null, lies: true },
  { boat: 'is started anew in another harbour', before: moored, nm: 30, away: 2, stay: { minutes: 0 }, lies: true },
  { boat: 'gets a wrong fix', before: moored, nm: 5, away: 0, lies: true },
  { boat: 'has cast off', before: moored, nm: 1.1, away: 2, lies: false },
  { boat: 'is becalmed off the harbour that she left', before: moored, nm: 3, away: 30, stay: { minutes: 9, isInshore: false }, lies: false },
])('a boat that $boat lies at a berth: $lies', ({ before, nm, away, stay, lies }) => {
  const berth = nextBerth(before, {
    sighting: nm === null ? null : sighted(nm),
    awaySinceMs: away === undefined ? null : NOW - away * 60_000,
    stay: stay ? { ...here, ...off(nm ?? 0), ...stay } : null,
    departureMs: null,
    nowMs: NOW,
  });
  expect(berth !== undefined).toBe(lies);
}); // biome-ignore format: a table

test('a boat that is still there after her planned departure can leave now, but unseen she may have left, and who shifts berth lies there', () => {
  const atBerth = { awaySinceMs: null, stay: null, departureMs: NOW - 2 * HOUR_MS, nowMs: NOW };
  expect(nextBerth(moored, { sighting: sighted(0), ...atBerth })).toEqual({ ...moored, seenMs: NOW });
  expect(nextBerth(moored, { sighting: null, ...atBerth })).toBe(moored);
  const stay = { ...off(0.8), ...here, minutes: 5 }; // the next harbour of her route can be so near
  expect(nextBerth(moored, { sighting: sighted(0.8), ...atBerth, departureMs: null, stay })).toEqual({
    ...moored,
    ...off(0.8),
  });
  const clockSetBack = { sighting: null, ...atBerth, nowMs: moored.seenMs - HOUR_MS };
  expect(nextBerth(moored, clockSetBack)?.seenMs).toBe(clockSetBack.nowMs); // tomorrow's departure counts again
});

test('a boat that ghosts along the shore at half a knot doesn’t begin to sail again and again', () => {
  let berth: Berth | undefined;
  let changes = 0;
  for (let minute = 0; minute <= 12 * 60; minute++) {
    const sighting = sighted((0.5 * minute) / 60);
    // After every 0.15 miles she counts as being at another place.
    const stay = { ...here, ...off(0.15 * Math.floor((0.5 * minute) / 60 / 0.15)), minutes: minute % 18 };
    const awaySinceMs = berth && !isAtBerth(berth, sighting) ? NOW - 2 * 60_000 : null;
    const next = nextBerth(berth, { sighting, awaySinceMs, stay, departureMs: null, nowMs: NOW });
    if ((next === undefined) !== (berth === undefined)) changes++;
    berth = next;
  }
  expect(changes).toBe(1);
});
