import { expect, test } from 'vitest';
import { textsIn } from '../../core/i18n/texts';
import { reckonedOn } from '../ais/aisTarget';
import { computeCpaTcpa } from './collision';
import { type Encounter, encountersOf } from './encounters';
import { type Steadied, steadied } from './steadied';

const t = textsIn('en');
const MINUTE_MS = 60_000;

/** On the equator, where a degree has 60 miles to all sides. The boat goes north, a ship lies so many miles east and north. */
const boat = (sog: number) => ({ lat: 0, lng: 0, cog: 0, sog, timestamp: 0 });
const ship = (east: number, north: number, cog: number, sog: number, state: string | null = null) => ({
  mmsi: 1,
  name: '',
  heading: null,
  vesselType: 70,
  state,
  timestamp: 0,
  lat: north / 60,
  lng: east / 60,
  cog,
  sog,
});

const TURN = 'Alter course to starboard';
const TURN_OR_SLOWER = `${TURN} or reduce speed — avoid crossing ahead`;
const STAND_ON = 'Maintain course and speed (stand-on vessel)';
const ACT = 'The other doesn’t give way: act yourself. It is';
const OVERTAKEN = 'Keep clear of the vessel being overtaken';

test.each([
  { who: 'from ahead', target: ship(0, 6, 180, 12), says: [TURN] },
  { who: 'from ahead that passes to port', target: ship(-0.3, 6, 180, 14), says: [TURN] },
  { who: 'from ahead that passes to starboard', target: ship(0.3, 6, 180, 14), says: [null] },
  { who: 'from ahead that fishes', target: ship(0, 6, 180, 12, 'fishing'), says: ['Keep clear'] },
  { who: 'from starboard', target: ship(3, 3, 270, 6), says: [TURN_OR_SLOWER] },
  { who: 'from starboard that passes astern', target: ship(3.4, 3, 270, 6), says: [null] },
  { who: 'from port', target: ship(-3, 3, 90, 6), says: [STAND_ON, `${ACT} to port`] },
  { who: 'from port under sail', target: ship(-3, 3, 90, 6, 'sailing'), says: ['Keep clear'] },
  {
    who: 'from port of unknown kind',
    target: { ...ship(-3, 3, 90, 6), vesselType: 0 },
    says: ['Keep clear'],
  },
  { who: 'overtaken to port', target: ship(-0.2, 2, 0, 3), says: [OVERTAKEN] },
  { who: 'overtaken to starboard', target: ship(0.2, 2, 0, 3), says: [OVERTAKEN] },
  {
    who: 'overtaking to starboard',
    target: ship(0.2, -2, 0, 12),
    says: ['Maintain course and speed', `${ACT} astern`, `${ACT} to starboard`],
  },
  { who: 'on the opposite course that has passed', target: ship(0.3, -1, 180, 14), says: [] },
])(
  'a ship $who is told as that until it has passed, and no turn that is advised brings it nearer',
  ({ target, says }) => {
    const own = boat(6);
    const said = new Set<string | null>();
    let known: Encounter[] = [];
    for (let now = 0; now < 60 * MINUTE_MS; now += 5000) {
      const here = reckonedOn(own, now);
      known = encountersOf(here, [target], now, known);
      const [one] = known;
      // In the last minute before they pass, no turn helps any more.
      if (!one || one.encounterType === 'safe' || one.tcpa < 1) continue;
      const action = one.ownAction && t(one.ownAction);
      said.add(action);
      if (!action?.startsWith(TURN)) continue;
      for (const turn of [30, 60, 90])
        expect(computeCpaTcpa({ ...here, cog: turn }, one).cpa).toBeGreaterThanOrEqual(one.cpa);
    }
    expect([...said]).toEqual(says);
  },
);

test.each([
  {
    who: 'ahead, first seen while the boat turns',
    meets: ship(0, 5, 180, 12),
    yaws: (s: number) => (s < 16 ? 15 : 0),
  },
  {
    who: '10° to starboard, first seen while the boat turns',
    meets: ship(0.92, 4.91, 195, 12),
    yaws: (s: number) => (s < 16 ? 30 : 0),
  },
  { who: 'ahead of a boat that yaws', meets: ship(0, 5, 180, 12), yaws: (s: number) => 15 * Math.sin(s / 3) },
])('a ship $who gets a steady turn, never the right to stand on', ({ meets, yaws }) => {
  const said: (string | null | undefined)[] = [];
  let known: Encounter[] = [];
  let steady: Steadied | null = null;
  for (let second = 0; second < 15 * 60; second += 2) {
    const now = 1000 * second;
    steady = steadied(steady, { cog: yaws(second), sog: 5 }, now);
    const { lat, lng } = reckonedOn(boat(5), now);
    known = encountersOf({ lat, lng, cog: steady.cog, sog: steady.sog }, [meets], now, known);
    const action = known[0]?.ownAction;
    if (second >= 60) said.push(action && t(action));
  }
  expect([...new Set(said)]).toEqual([TURN]);
});

test.each([
  { where: 'beside the boat to starboard', other: ship(0.25, 0.05, 0, 6), says: 'Keep clear' },
  {
    where: 'at anchor to starboard',
    other: { ...ship(0.4, 0.4, 0, 0), liesStill: true },
    says: 'Keep clear',
  },
  { where: 'that comes fast from starboard', other: ship(3.4, 0.5, 270, 15), says: 'Keep clear' },
  { where: 'beside the boat to port', other: ship(-0.25, 0.05, 0, 6), says: TURN },
])('with a ship $where, one from ahead says "$says"', ({ other, says }) => {
  const found = encountersOf(boat(6), [ship(0, 4.5, 180, 12), { ...other, mmsi: 2 }], 0);
  const action = found.find(({ mmsi }) => mmsi === 1)?.ownAction;
  expect(action && t(action)).toBe(says);
});

test('whoever has to give way to one ship is not told to hold course for another', () => {
  const ships = [ship(-1, 1, 90, 6), { ...ship(1.2, 1.2, 270, 6), mmsi: 2 }];
  const says = (targets: typeof ships) => {
    const found = encountersOf(boat(6), targets, 30_000, encountersOf(boat(6), targets, 0));
    return found.map(({ ownAction }) => ownAction && t(ownAction));
  };
  expect(says(ships.slice(0, 1))).toEqual([STAND_ON]);
  expect(says(ships)[0]).toBeNull();
});

test('nobody is told to slow down towards a ship that has stopped ahead', () => {
  const crossing = encountersOf(boat(6), [ship(1, 1, 270, 6)], 0);
  expect(crossing[0]?.ownAction && t(crossing[0].ownAction)).toBe(TURN_OR_SLOWER);
  let known = crossing;
  for (let now = 2000; now <= 3 * MINUTE_MS; now += 2000)
    known = encountersOf(boat(6), [{ ...ship(0, 1, 270, 0), timestamp: now }], now, known);
  expect(known[0]?.ownAction && t(known[0].ownAction)).toBe(TURN);
});

test('an overtaker that comes up slowly is not late while it has time', () => {
  const late = (miles: number) => {
    const found = encountersOf(boat(6), [ship(0, -miles, 0, 7.5)], 0);
    return encountersOf(boat(6), [ship(0, -miles, 0, 7.5)], 30_000, found)[0]?.encounterType;
  };
  expect([late(0.4), late(0.2)]).toEqual(['being-overtaken', 'act-yourself']);
});

test('a small craft that reports every half minute is steadied over several reports, but its turn shows at once', () => {
  const courseAfter = (seconds: number) => {
    let steady: Steadied | null = null;
    for (let second = 0; second <= seconds; second += 2) {
      const report = Math.floor(second / 30);
      const cog = 90 + (report >= 20 ? 60 : report % 2 ? 10 : -10);
      steady = steadied(steady, { cog, sog: 6 }, 1000 * second, 30_000);
    }
    return steady?.cog ?? 0;
  };
  for (let second = 300; second < 600; second += 10)
    expect(Math.abs(courseAfter(second) - 90)).toBeLessThan(3);
  expect(Math.abs(courseAfter(632) - 150)).toBeLessThan(11);
});

test('ten seconds after a tack the old course is gone', () => {
  let steady: Steadied | null = null;
  for (let second = 0; second <= 112; second += 2)
    steady = steadied(steady, { cog: second < 100 ? 45 : 315, sog: 6 }, 1000 * second);
  expect(steady?.cog).toBeCloseTo(315, 5);
});

test('a ship of which nobody can tell on which side it will pass is told with steady words', () => {
  const said: (string | null)[] = [];
  let known: Encounter[] = [];
  for (let now = 0; now < 20 * MINUTE_MS; now += 2000) {
    // Its course trembles, and with it the side on which it seems to pass.
    const cog = 180 + 4 * Math.sin(now / 10_000);
    const target = { ...reckonedOn(ship(0.12, 6, 180, 12), now), cog, timestamp: now };
    known = encountersOf(reckonedOn(boat(3), now), [target], now, known);
    const [one] = known;
    const action = one?.ownAction ? t(one.ownAction) : null;
    if (one && one.tcpa > 1 && said.at(-1) !== action) said.push(action);
  }
  expect(said.length).toBeLessThanOrEqual(3);
});

test('a ship that alters course begins another encounter, but takes no duty to give way from a boat nearby', () => {
  const typeAfter = (first: ReturnType<typeof ship>, second: ReturnType<typeof ship>) =>
    encountersOf(boat(6), [second], 0, encountersOf(boat(6), [first], 0))[0]?.encounterType;
  expect(typeAfter(ship(-6, 6, 90, 6), ship(-0.2, 4, 180, 12))).toBe('head-on');
  expect(typeAfter(ship(2, 2, 270, 6), ship(-1, 1, 90, 6))).toBe('crossing-give-way');
});
