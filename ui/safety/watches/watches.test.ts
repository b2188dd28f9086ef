import { beforeEach, expect, test, vi } from 'vitest';
import { stubStorage } from '../../core/store/storageForTests';
import { findRestViolations } from './restRules';
import { fitOf } from './watchSchedules';
import {
  areAllManned,
  assignWatch,
  doubleOnCallInHeavyWeather,
  forecastEnd,
  generateWatchSlots,
  latestWatch,
  momentsOfPlan,
  slotsInPresentWeather,
  type WatchedPassage,
  type WatchSlot,
} from './watchSlots';
import {
  buildRotations,
  validateWatchSystem,
  type WatchCrewMember,
  type WatchSystemType,
} from './watchSystem';

beforeEach(() => {
  vi.resetModules();
  stubStorage();
});

const HOUR = 3_600_000;
const START = Date.parse('2026-06-21T08:00Z');

const crewOf = (...names: string[]): WatchCrewMember[] =>
  names.map((name) => ({
    id: name,
    name,
    color: '#60a5fa',
    role: name.startsWith('on call') ? 'onCall' : 'crew',
    nightPref: { avoidNight: false, preferNight: false },
  }));

/** A passage along the equator, with a forecast for its first `knownHours`. */
function passageOf(hours: number, knownHours = hours, startMs = START): WatchedPassage {
  const times = Array.from({ length: hours + 1 }, (_, i) => startMs + i * HOUR);
  return {
    departureMs: startMs,
    arrivalMs: startMs + hours * HOUR,
    moments: times.map((timeMs, i) => ({ timeMs, lat: 0, lng: i / 10 })),
    parts: times.slice(1).map((toMs, i) => ({
      fromMs: toMs - HOUR,
      toMs,
      legIndex: 0,
      ...(i < knownHours
        ? { comfort: 8, mark: 'good' as const }
        : { comfort: null, mark: 'unknown' as const }),
    })),
  };
}

const slotsFor = (type: WatchSystemType, crew: WatchCrewMember[], passage: WatchedPassage) =>
  generateWatchSlots(buildRotations(type, crew), passage);
/** "4A+D 4B": four hours for A and D, then four for B. */
const summary = (slots: readonly WatchSlot[]) =>
  slots
    .map(({ crewIds, startTime, endTime }) => `${(endTime - startTime) / HOUR}${crewIds.join('+')}`)
    .join(' ');

// A name among the warnings means that this person stands watch alone.
test.each([
  { type: '4-4-6', names: 'ABCDEF', hours: 20, slots: '4A+D 4B+E 6C+F 4A+D 2B+E', warnings: [] },
  { type: 'swedish', names: 'AB', hours: 12, slots: '4A 4B 4A', warnings: ['A', 'B'] },
  { type: '4h', names: 'ABC', hours: 8, slots: '4A+C 4B', warnings: ['uneven-groups', 'B'] },
  { type: '4-4-6', names: 'AB', hours: 24, slots: '4A 4B 6A 4B 4A 2B', warnings: ['A', 'B'] },
  { type: '3h', names: 'A', hours: 6, slots: '3A 3A', warnings: ['too-few'] },
] as const)(
  'watches and warnings of the system $type with the crew $names',
  ({ type, names, hours, slots, warnings }) => {
    const crew = crewOf(...names);
    expect(summary(slotsFor(type, crew, passageOf(hours)))).toBe(slots);
    const warningsFound = validateWatchSystem(type, crew);
    expect(warningsFound.map((warning) => ('name' in warning ? warning.name : warning.type))).toEqual(
      warnings,
    );
  },
);

test.each([
  { hour: 6, slots: '2B 4A 4B 2A', why: 'B stays until the end of her watch' },
  { hour: 13, slots: '4B 4A 4B', why: 'A had the last watch, which ended at 12' },
  { hour: 30, slots: '4A 4B 4A', why: 'the old plan ended too long ago' },
])('under way a new plan continues the rota: $why', ({ hour, slots }) => {
  const crew = crewOf('A', 'B');
  const latest = latestWatch(slotsFor('4h', crew, passageOf(12)), START + hour * HOUR);
  const passage = passageOf(12, 12, START + hour * HOUR);
  expect(summary(generateWatchSlots(buildRotations('4h', crew), passage, latest))).toBe(slots);
});

test('watches are marked as night by the sun, and as unknown beyond the forecast', () => {
  const night = slotsFor('3h', crewOf('A', 'B'), passageOf(6, 6, Date.parse('2026-06-21T22:00Z')));
  expect(night.map(({ isNight }) => isNight)).toEqual([true, true]);
  const slots = slotsFor('4h', crewOf('A', 'B'), passageOf(21 * 24, 240)); // the forecast covers the first 60 watches
  expect(slots).toHaveLength(126);
  expect(slots[59]?.weatherSeverity).toBe('good');
  expect(slots[60]?.weatherSeverity).toBe('unknown');
  expect(forecastEnd(slots)).toBe(START + 240 * HOUR);
  expect(slots[1]?.place).toEqual({ lat: 0, lng: 0.4 });
});

test('in a gale the crew on call is added, and its rest is checked too', () => {
  const crew = crewOf('A', 'B', 'on call');
  const gale = passageOf(48);
  const slots = slotsFor('4h', crew, {
    ...gale,
    parts: gale.parts.map((part) => ({ ...part, comfort: 2, mark: 'rough' })),
  });
  const doubled = doubleOnCallInHeavyWeather(slots, crew);
  expect(summary(doubled.slice(0, 2))).toBe('4A+on call 4B+on call');
  // The crew on call stands all 12 watches. The 24 hours in which rest is counted reach beyond the arrival from the eighth watch on.
  expect(findRestViolations(doubled, crew).filter(({ crewId }) => crewId === 'on call')).toMatchObject([
    { type: 'consecutive', restHours: 0, count: 11 },
    { type: 'min-rest', restHours: 0, count: 7 },
    { type: 'min-rest', restHours: 4, count: 1 },
    { type: 'min-rest', restHours: 8, count: 1 },
  ]);
});

test('watches take their weather from the newest forecast; a plan that no longer fits is judged at its own places and hours', () => {
  const slots = slotsFor('4h', crewOf('A', 'B'), passageOf(12));
  const weather = (parts: WatchedPassage['parts'], fits = false) =>
    slotsInPresentWeather(slots, parts, fits).map(({ weatherSeverity }) => weatherSeverity);
  const gale = passageOf(8, 8, START + 4 * HOUR).parts.map((part) => ({ ...part, comfort: 2 }));
  expect(weather(gale, true)).toEqual(['good', 'dangerous', 'dangerous']);
  expect(weather(gale)).toEqual(['unsure', 'dangerous', 'dangerous']);
  expect(weather(passageOf(12, 8).parts)).toEqual(['unsure', 'unsure', 'unknown']);
  expect(weather([])).toEqual(['unsure', 'unsure', 'unsure']);
  const moments = momentsOfPlan(slots, { lat: 0, lng: 1.2 });
  expect(moments).toHaveLength(13);
  expect(moments[11]).toEqual({ timeMs: START + 11 * HOUR, lat: 0, lng: expect.closeTo(1.1) });
  expect(
    momentsOfPlan(
      slots.map((slot) => ({ ...slot, place: null })),
      null,
    ),
  ).toEqual([]);
});

test('rest in 24 hours is counted from the start of each watch, also beyond the arrival', () => {
  const crew = crewOf('A', 'B');
  const slot = (from: number, to: number): WatchSlot => ({
    crewIds: ['A'],
    startTime: START + from * HOUR,
    endTime: START + to * HOUR,
    isNight: false,
    weatherSeverity: 'good',
    legIndex: 0,
    place: null,
  });
  expect(findRestViolations([slot(0, 15)], crew)).toMatchObject([
    { type: 'min-rest', restHours: 9, count: 1 },
  ]);
  expect(findRestViolations([slot(0, 6), slot(12, 18)], crew)).toEqual([]);
  // Four hours on, four off: one record that counts both violations.
  expect(findRestViolations(slotsFor('4h', crew, passageOf(24)), crew.slice(0, 1))).toMatchObject([
    { type: 'consecutive', restHours: 4, requiredHours: 6, count: 2 },
  ]);
});

test('assigning a watch exchanges two crews, or replaces the leader by somebody who stands no watch yet', () => {
  const slots = slotsFor('4h', crewOf('A', 'B'), passageOf(12));
  expect(summary(assignWatch(slots, 0, 'B'))).toBe('4B 4A 4A');
  expect(summary(assignWatch(slots, 0, 'C'))).toBe('4C 4B 4A');
  const doubled = [
    { ...slots[0], crewIds: ['A'] },
    { ...slots[1], crewIds: ['B', 'C'] },
  ] as WatchSlot[];
  expect(assignWatch(doubled, 0, 'C').map(({ crewIds }) => crewIds)).toEqual([['C', 'B'], ['A']]);
  expect(areAllManned(slots)).toBe(true);
  expect(areAllManned(slotsFor('4h', crewOf('on call'), passageOf(12)))).toBe(false);
});

test.each([
  { situation: 'the schedule was just made', fit: 'fits', hour: 1, isUnderWay: false },
  { situation: 'the boat never left', fit: 'outdated', hour: 3, isUnderWay: false },
  { situation: 'the boat is under way', fit: 'fits', hour: 30, isUnderWay: true },
  { situation: 'the boat’s position is unknown', fit: 'unsure', hour: 30, isUnderWay: null },
  { situation: 'the last watch is over', fit: 'outdated', hour: 48, isUnderWay: true },
  { situation: 'the route was changed', fit: 'outdated', hour: 1, isUnderWay: true, way: '48,-6' },
  {
    situation: 'the planned departure was changed',
    fit: 'outdated',
    hour: 1,
    isUnderWay: false,
    plannedMs: START,
  },
] as const)(
  'when $situation, the schedule’s fit is "$fit"',
  ({ fit, hour, isUnderWay, situation, ...changed }) => {
    const madeFor = { routeId: 'r-1', way: '48,-5', plannedMs: null };
    const schedule = { ...madeFor, departureMs: START, arrivalMs: START + 48 * HOUR };
    const now = { madeFor: { ...madeFor, ...changed }, isUnderWay, nowMs: START + hour * HOUR };
    expect(fitOf(schedule, now)).toBe(fit);
  },
);

test('a saved schedule is restored with its edit, and doesn’t change the present crew and system', async () => {
  vi.stubEnv('TZ', 'Pacific/Honolulu'); // the schedule is named after the local day
  const watches = await import('./useWatches');
  const { useWatches } = watches;
  const shown = () => watches.shownSchedule(useWatches.getState());
  const madeFor = { routeId: 'r-1', routeName: 'Biscay', way: '48,-5', plannedMs: null };
  watches.setCrew(crewOf('A', 'B'));
  watches.generate(madeFor, passageOf(12));
  const first = shown();
  if (!first) throw new Error('nothing was generated');
  watches.editSlots(first, assignWatch(first.slots, 0, 'B'));
  expect(summary(shown()?.slots ?? [])).toBe('4B 4A 4A'); // the edit in progress is shown
  watches.cancelEdit();
  expect(summary(shown()?.slots ?? [])).toBe('4A 4B 4A');
  watches.editSlots(first, assignWatch(first.slots, 0, 'B'));
  watches.applyEdit();
  watches.chooseSystem('3h');
  expect(summary(shown()?.slots ?? [])).toBe('4B 4A 4A'); // the edit stays
  const edited = shown();
  if (edited) watches.saveSchedule(edited);
  watches.setCrew(crewOf('A', 'B', 'C'));
  const id = shown()?.savedId ?? '';
  watches.openSchedule(null);
  expect(shown()).toBeNull();

  vi.resetModules();
  const again = await import('./useWatches');
  again.openSchedule(id);
  const opened = again.shownSchedule(again.useWatches.getState());
  expect(opened).toMatchObject({
    name: 'Biscay — 20 Jun',
    systemType: '4h',
    crew: crewOf('A', 'B'),
    departureMs: START,
  });
  expect(summary(opened?.slots ?? [])).toBe('4B 4A 4A');
  expect(again.useWatches.getState()).toMatchObject({ systemType: '3h', crew: crewOf('A', 'B', 'C') });
  again.deleteWatchSchedule(id);
  expect(again.useWatches.getState().saved).toEqual([]);
  vi.unstubAllEnvs();
});

test('a schedule that isn’t saved yet outlives a restart, until its passage has ended', async () => {
  vi.stubGlobal('addEventListener', () => {});
  vi.useFakeTimers({ toFake: ['Date'], now: START + HOUR });
  const watches = await import('./useWatches');
  watches.followWatches();
  watches.setCrew(crewOf('A', 'B'));
  watches.generate({ routeId: 'r-1', routeName: 'Biscay', way: '48,-5', plannedMs: null }, passageOf(12));

  const planAfter = async (hours: number) => {
    vi.resetModules();
    vi.setSystemTime(START + hours * HOUR);
    const { openRunningSchedule, shownSchedule, useWatches } = await import('./useWatches');
    const slots = shownSchedule(useWatches.getState())?.slots ?? [];
    return [summary(slots), openRunningSchedule('r-1')];
  };
  expect(await planAfter(5)).toEqual(['4A 4B 4A', true]);
  expect(await planAfter(12)).toEqual(['', false]);
  vi.useRealTimers();
});
