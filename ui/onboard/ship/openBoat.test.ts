/*
 * Runs `openBoat` on a fake clock, feeds it positions through `useInstruments` and a stubbed
 * `navigator`, and reads the outcome from `useBoat` and `useProblems`. These stores outlive a
 * single test, so a test that depends on a clean one resets it first. Each test calls `close`
 * before it returns to real timers, since the interval of `openBoat` belongs to the fake clock.
 */
import { expect, test, vi } from 'vitest';
import { lookUp } from '../../core/i18n/texts';
import { useBoat } from '../../core/session/useBoat';
import { useProblems } from '../../core/store/problems';
import { applySignalKDelta } from '../signalk/applySignalKDelta';
import { emptySignalKSnapshot } from '../signalk/instrumentSnapshot';
import { useInstruments } from '../signalk/useInstruments';
import { openBoat } from './openBoat';

/** Simulates a position report by the instruments. */
function report(latitude: number) {
  const empty = emptySignalKSnapshot();
  const navigation = { ...empty.navigation, position: { latitude, longitude: 5 } };
  // `Date.now()` is the fake clock here, so the position counts as measured at the moment of the
  // report.
  const seenAt = { 'navigation.position': Date.now() };
  useInstruments.setState({ data: { ...empty, navigation, seenAt, connected: true } });
}

test('this computer’s position is used only if the instruments have none, and a boat at rest is updated only every 5 s', () => {
  vi.useFakeTimers();
  const watches = new Map<number, PositionCallback>();
  // A browser gives the heading NaN for a device at rest. `watchDevice` turns it into null, hence
  // `course: null` below.
  const coords = { latitude: 44, longitude: 6, accuracy: 20, heading: Number.NaN, speed: null };
  const devicePosition = { coords } as unknown as GeolocationPosition;
  const geolocation = {
    // `set` returns the map, whose size is 1 after this entry, so the watch's id equals its key
    // and `clearWatch` deletes the right one.
    watchPosition: (onPosition: PositionCallback) => watches.set(1, onPosition).size,
    getCurrentPosition: (onPosition: PositionCallback) => onPosition(devicePosition),
    clearWatch: (id: number) => watches.delete(id),
  };
  vi.stubGlobal('navigator', { geolocation });
  const close = openBoat();
  expect(watches.size).toBe(1);

  report(43);
  expect(watches.size).toBe(0);
  const { position } = useBoat.getState();
  expect(position).toMatchObject({ lat: 43, source: 'instruments' });
  const changes = vi.fn();
  const stop = useBoat.subscribe(changes);
  // Only the time differs, by 200 ms, so `samePosition` keeps the old record and the store isn't
  // written. After 5200 ms the limit of 5 s is passed and the new time is published.
  vi.advanceTimersByTime(200);
  report(43);
  expect(changes).not.toHaveBeenCalled();
  vi.advanceTimersByTime(5000);
  report(43);
  expect(useBoat.getState().position?.at).toBe(Date.now());

  vi.advanceTimersByTime(32_000); // the instruments' position is now too old
  // The one-second check has started a new watch by now. Its callback only stores the fix; the
  // next check publishes it.
  watches.get(1)?.(devicePosition);
  vi.advanceTimersByTime(1000);
  expect(useBoat.getState()).toMatchObject({ position: { lat: 44, source: 'device' }, course: null });
  vi.advanceTimersByTime(60_000); // `watchPosition` reports nothing while the computer doesn't move
  // Polling every 15 s renews the fix and a check follows within a second, so 20 s leaves some
  // room.
  expect(Date.now() - (useBoat.getState().position?.at ?? 0)).toBeLessThan(20_000);
  stop();
  close();
  expect(watches.size).toBe(0);
  vi.useRealTimers();
});

test('a leap of the position is reported once, and the message stays until it is dismissed', () => {
  vi.useFakeTimers();
  vi.stubGlobal('navigator', {});
  useInstruments.setState({ data: null });
  const close = openBoat();
  let readings = emptySignalKSnapshot();
  const reportedMiles = () =>
    useProblems.getState().problems.map(({ values }) => lookUp(['{{miles}}', ''], 'en', values));
  // Sends one delta per simulated second. `readings` carries over from call to call, because a
  // leap shows only against earlier positions.
  const reportFor = (seconds: number, latitude: number) => {
    const values = [{ path: 'navigation.position', value: { latitude, longitude: 5 } }];
    for (let second = 0; second < seconds; second++) {
      readings = applySignalKDelta(readings, { updates: [{ $source: 'gps', values }] });
      useInstruments.setState({ data: { ...readings, connected: true } });
      vi.advanceTimersByTime(1000);
    }
    return reportedMiles();
  };
  expect(reportFor(300, 43)).toEqual([]);
  vi.advanceTimersByTime(8 * 3_600_000); // the instruments were off
  expect(reportFor(300, 43.5)).toEqual([]); // a boat can sail 30 miles in that time
  // 0.1° of latitude is 6 nautical miles, covered here within a second. At 170 s the three minutes
  // aren't over; the next 20 s make it 190 s.
  expect(reportFor(170, 43.6)).toEqual([]); // a leap is accepted only after three minutes
  expect(reportFor(20, 43.6)).toEqual(['6.0']);
  // The jump back has lasted only 20 s, so it adds no second message. Nor does it after 40 s, once
  // the first is dismissed.
  expect(reportFor(20, 43.5)).toEqual(['6.0']);
  useProblems.getState().putAway('position-leapt');
  expect(reportFor(20, 43.5)).toEqual([]);
  close();
  vi.useRealTimers();
});

test('receivers that differ for a minute are reported once', () => {
  vi.useFakeTimers();
  vi.stubGlobal('navigator', {});
  // The store is shared with the tests above, and the ids checked below must come from this test
  // alone.
  useProblems.setState({ problems: [] });
  const close = openBoat();
  let readings = emptySignalKSnapshot();
  const reportFor = (seconds: number, latitudes: Record<string, number>) => {
    for (let second = 0; second < seconds; second++) {
      // One delta holds an update from each receiver, so neither is older than the other.
      const updates = Object.entries(latitudes).map(([$source, latitude]) => ({
        $source,
        values: [{ path: 'navigation.position', value: { latitude, longitude: 5 } }],
      }));
      readings = applySignalKDelta(readings, { updates });
      useInstruments.setState({ data: { ...readings, connected: true } });
      vi.advanceTimersByTime(1000);
    }
    return useProblems.getState().problems.map(({ id }) => id);
  };
  // The receivers are 12 miles apart. 50 s are too short, 70 s exceed the minute. Once dismissed,
  // the lasting difference isn't reported again.
  expect(reportFor(50, { gps: 43, ais: 43.2 })).toEqual([]);
  expect(reportFor(20, { gps: 43, ais: 43.2 })).toEqual(['position-leapt']);
  useProblems.getState().putAway('position-leapt');
  expect(reportFor(100, { gps: 43, ais: 43.2 })).toEqual([]);
  close();
  vi.useRealTimers();
});
