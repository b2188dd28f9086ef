/*
 * Simulates a boat that sails north and other ships around her, and checks the collision advice
 * given for them. The tests mostly call `encountersOf` repeatedly with an advancing time and pass
 * the last result back in, because a judgement and its advice depend on the previous check. Tests
 * about turning or irregular reports first run the course through `smoothMovement`, which likewise
 * needs its own last result. Advice is compared as English text, so a change of wording in the
 * texts also breaks these tests.
 */
import { expect, test } from 'vitest';
import { textsIn } from '../../core/i18n/texts';
import { deadReckoned } from '../ais/aisTarget';
import { computeCpaTcpa } from './collision';
import { type Encounter, encountersOf } from './encounters';
import { type SmoothedMovement, smoothMovement } from './smoothMovement';

const t = textsIn('en');
const MINUTE_MS = 60_000;

// On the equator, where a degree has 60 miles to all sides. The boat sails north; a ship's position is given in miles east and
// north.
const boat = (sog: number) => ({ lat: 0, lng: 0, cog: 0, sog, timestamp: 0 });
/**
 * Type 70 without a state is neither less able nor of unknown kind, so the ordinary head-on and
 * crossing rules apply unless a test overrides these fields. All ships get `mmsi` 1; a second ship
 * in the same scene needs another.
 */
const ship = (east: number, north: number, cog: number, sog: number, state: string | null = null) => ({
  mmsi: 1,
  name: '',
  heading: null,
  vesselType: 70, // a cargo ship
  state,
  timestamp: 0,
  lat: north / 60,
  lng: east / 60,
  cog,
  sog,
});

const TURN = 'Alter course to starboard';
/**
 * Starts with `TURN`, so the check for harmful turns in the first test covers this advice too.
 */
const TURN_OR_SLOWER = `${TURN} or reduce speed — avoid crossing ahead`;
const STAND_ON = 'Maintain course and speed (stand-on vessel)';
const ACT = 'The other doesn’t give way: act yourself. It is';
const OVERTAKEN = 'Keep clear of the vessel being overtaken';

// The boat counts as under engine, so she keeps clear of fishing and sailing vessels.
test.each([
  { which: 'from ahead', target: ship(0, 6, 180, 12), advice: [TURN] },
  { which: 'from ahead that passes to port', target: ship(-0.3, 6, 180, 14), advice: [TURN] },
  { which: 'from ahead that passes to starboard', target: ship(0.3, 6, 180, 14), advice: [null] },
  { which: 'from ahead that fishes', target: ship(0, 6, 180, 12, 'fishing'), advice: ['Keep clear'] },
  { which: 'from starboard', target: ship(3, 3, 270, 6), advice: [TURN_OR_SLOWER] },
  { which: 'from starboard that passes astern', target: ship(3.4, 3, 270, 6), advice: [null] },
  { which: 'from port', target: ship(-3, 3, 90, 6), advice: [STAND_ON, `${ACT} to port`] },
  { which: 'from port under sail', target: ship(-3, 3, 90, 6, 'sailing'), advice: ['Keep clear'] },
  {
    which: 'from port of unknown type',
    target: { ...ship(-3, 3, 90, 6), vesselType: 0 },
    advice: ['Keep clear'],
  },
  { which: 'overtaken to port', target: ship(-0.2, 2, 0, 3), advice: [OVERTAKEN] },
  { which: 'overtaken to starboard', target: ship(0.2, 2, 0, 3), advice: [OVERTAKEN] },
  {
    which: 'overtaking to starboard',
    target: ship(0.2, -2, 0, 12),
    advice: ['Maintain course and speed', `${ACT} astern`, `${ACT} to starboard`],
  },
  { which: 'on the opposite course that has passed', target: ship(0.3, -1, 180, 14), advice: [] },
])(
  'the successive advice for a ship $which: $advice; no advised turn brings it nearer',
  ({ target, advice }) => {
    // A set keeps the order of first appearance, so it lists the successive advice. A return to
    // earlier advice would not show. Null is an entry of its own: an encounter without advice.
    const actions = new Set<string | null>();
    let encounters: Encounter[] = [];
    for (let now = 0; now < 60 * MINUTE_MS; now += 5000) {
      const ownShip = deadReckoned(boat(6), now);
      encounters = encountersOf(ownShip, [target], now, encounters);
      const [encounter] = encounters;
      // In the last minute before they pass, it is too late for a turn.
      if (!encounter || encounter.encounterType === 'safe' || encounter.tcpa < 1) continue;
      const action = encounter.ownAction && t(encounter.ownAction);
      actions.add(action);
      if (!action?.startsWith(TURN)) continue;
      // The boat's course is 0, so these turns are also the new courses.
      for (const turn of [30, 60, 90])
        expect(computeCpaTcpa({ ...ownShip, cog: turn }, encounter).cpa).toBeGreaterThanOrEqual(
          encounter.cpa,
        );
    }
    expect([...actions]).toEqual(advice);
  },
);

test.each([
  {
    which: 'ahead, first seen while the boat turns',
    target: ship(0, 5, 180, 12),
    courseAfter: (seconds: number) => (seconds < 16 ? 15 : 0),
  },
  {
    which: '10° to starboard, first seen while the boat turns',
    target: ship(0.92, 4.91, 195, 12),
    // The ship bears about 11°. On course 30 it therefore lies 19° to port, outside the 15° that
    // count as ahead; on course 0 it lies 11° to starboard, and the courses differ by 165°, just
    // enough to count as opposite.
    courseAfter: (seconds: number) => (seconds < 16 ? 30 : 0),
  },
  {
    which: 'ahead of a boat that yaws',
    target: ship(0, 5, 180, 12),
    // Swings 15° to either side, with a period of about 19 seconds.
    courseAfter: (seconds: number) => 15 * Math.sin(seconds / 3),
  },
])('for a ship $which the advice is always to turn, never to stand on', ({ target, courseAfter }) => {
  // Undefined stands for a check without any encounter, so losing the ship also fails the test.
  const actions: (string | null | undefined)[] = [];
  let encounters: Encounter[] = [];
  let smoothed: SmoothedMovement | null = null;
  for (let second = 0; second < 15 * 60; second += 2) {
    const now = 1000 * second;
    smoothed = smoothMovement(smoothed, { cog: courseAfter(second), sog: 5 }, now);
    // The position follows a straight track north; only the course passed on swings.
    const { lat, lng } = deadReckoned(boat(5), now);
    encounters = encountersOf({ lat, lng, cog: smoothed.cog, sog: smoothed.sog }, [target], now, encounters);
    const action = encounters[0]?.ownAction;
    if (second >= 60) actions.push(action && t(action));
  }
  expect([...new Set(actions)]).toEqual([TURN]);
});

// A turn must not endanger the third ship. The fast one from starboard would pass about 0.8 miles
// off, but after a turn of 60° it would almost hit the boat in some 10 minutes, within `NEXT_MIN`.
// The ship to port only falls farther away.
test.each([
  { where: 'beside the boat to starboard', third: ship(0.25, 0.05, 0, 6), advice: 'Keep clear' },
  {
    where: 'at anchor to starboard',
    third: { ...ship(0.4, 0.4, 0, 0), liesStill: true },
    advice: 'Keep clear',
  },
  { where: 'that comes fast from starboard', third: ship(3.4, 0.5, 270, 15), advice: 'Keep clear' },
  { where: 'beside the boat to port', third: ship(-0.25, 0.05, 0, 6), advice: TURN },
])('the advice for a ship ahead is "$advice" with a third one $where', ({ third, advice }) => {
  const encounters = encountersOf(boat(6), [ship(0, 4.5, 180, 12), { ...third, mmsi: 2 }], 0);
  const action = encounters.find(({ mmsi }) => mmsi === 1)?.ownAction;
  expect(action && t(action)).toBe(advice);
});

test('standing on is not advised while the boat must give way to another ship', () => {
  // The first ship meets the boat after 10 minutes, the second after 12. At 1.4 miles the first is
  // still outside `LATE_NM`, so it isn't yet time to act against it.
  const ships = [ship(-1, 1, 90, 6), { ...ship(1.2, 1.2, 270, 6), mmsi: 2 }];
  const advice = (targets: typeof ships) => {
    const encounters = encountersOf(boat(6), targets, 30_000, encountersOf(boat(6), targets, 0));
    return encounters.map(({ ownAction }) => ownAction && t(ownAction));
  };
  expect(advice(ships.slice(0, 1))).toEqual([STAND_ON]);
  // Null rather than undefined: the ship is still reported, only without advice.
  expect(advice(ships)[0]).toBeNull();
});

test('towards a ship that has stopped ahead the advice is to keep clear', () => {
  let encounters = encountersOf(boat(6), [ship(1, 1, 270, 6)], 0);
  const advice = () => encounters[0]?.ownAction && t(encounters[0].ownAction);
  expect(advice()).toBe(TURN_OR_SLOWER);
  // The boat stays at her starting position and each report is fresh, so the ship remains one mile
  // ahead throughout.
  for (let now = 2000; now <= 3 * MINUTE_MS; now += 2000)
    encounters = encountersOf(boat(6), [{ ...ship(0, 1, 270, 0), timestamp: now }], now, encounters);
  expect(advice()).toBe('Ship lying still ahead: keep clear');
});

// The ship gains 1.5 knots. From 0.4 miles it needs 16 minutes, more than `LATE_NEAR_MIN`; from
// 0.2 miles only 8, so the boat must act.
test('an overtaking ship that comes up slowly gets more time to keep clear before the boat must act', () => {
  const typeAt = (milesAstern: number) => {
    const targets = [ship(0, -milesAstern, 0, 7.5)];
    return encountersOf(boat(6), targets, 30_000, encountersOf(boat(6), targets, 0))[0]?.encounterType;
  };
  expect([typeAt(0.4), typeAt(0.2)]).toEqual(['being-overtaken', 'act-yourself']);
});

test('small craft that report every half minute are smoothed over several reports, but a turn counts from its second report on', () => {
  const courseAfter = (seconds: number) => {
    let smoothed: SmoothedMovement | null = null;
    for (let second = 0; second <= seconds; second += 2) {
      const report = Math.floor(second / 30);
      // Reports alternate between 80° and 100°. From the twentieth, at 600 seconds, they alternate
      // around 150°.
      const cog = 90 + (report >= 20 ? 60 : report % 2 ? 10 : -10);
      smoothed = smoothMovement(smoothed, { cog, sog: 6 }, 1000 * second, 30_000);
    }
    return smoothed?.cog ?? 0;
  };
  for (let second = 300; second < 600; second += 10)
    expect(Math.abs(courseAfter(second) - 90)).toBeLessThan(3);
  // Two seconds after the second report of the new course, which comes at 630 seconds.
  expect(Math.abs(courseAfter(632) - 150)).toBeLessThan(11);
});

test('ten seconds after a tack the old course no longer affects the smoothed one', () => {
  let smoothed: SmoothedMovement | null = null;
  // The tack from 45° to 315° goes through north, where a plain average of the two numbers would
  // point south.
  for (let second = 0; second <= 112; second += 2)
    smoothed = smoothMovement(smoothed, { cog: second < 100 ? 45 : 315, sog: 6 }, 1000 * second);
  expect(smoothed?.cog).toBeCloseTo(315, 5);
});

test('the advice does not flicker for a ship whose passing side is uncertain', () => {
  const actions: (string | null)[] = [];
  let encounters: Encounter[] = [];
  for (let now = 0; now < 20 * MINUTE_MS; now += 2000) {
    // Its course oscillates, and with it the side on which it seems to pass.
    const cog = 180 + 4 * Math.sin(now / 10_000);
    // Only the reported course swings; the position stays on the straight track 0.12 miles to the
    // east. From 6 miles, 4° shifts the predicted passing by about 0.3 miles, enough to change
    // sides.
    const target = { ...deadReckoned(ship(0.12, 6, 180, 12), now), cog, timestamp: now };
    encounters = encountersOf(deadReckoned(boat(3), now), [target], now, encounters);
    const [encounter] = encounters;
    const action = encounter?.ownAction ? t(encounter.ownAction) : null;
    // Records an advice only when it differs from the last one, so the length counts the first
    // advice plus each change.
    if (encounter && encounter.tcpa > 1 && actions.at(-1) !== action) actions.push(action);
  }
  expect(actions.length).toBeLessThanOrEqual(3);
});

test('a ship that alters course is classified again, but within 3 miles the boat keeps its duty to give way', () => {
  const typeAfter = (first: ReturnType<typeof ship>, second: ReturnType<typeof ship>) =>
    encountersOf(boat(6), [second], 0, encountersOf(boat(6), [first], 0))[0]?.encounterType;
  // Seen from port at first, the ship puts no duty on the boat, so the head-on rule can replace
  // the earlier one.
  expect(typeAfter(ship(-6, 6, 90, 6), ship(-0.2, 4, 180, 12))).toBe('head-on');
  // Judged afresh, the second position would be a crossing from port. At 1.4 miles, within
  // `NEAR_NM`, the earlier duty stays.
  expect(typeAfter(ship(2, 2, 270, 6), ship(-1, 1, 90, 6))).toBe('crossing-give-way');
});
