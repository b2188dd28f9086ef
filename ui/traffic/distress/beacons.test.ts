/*
 * Checks when openBeaconWatch raises the distress alarm and with which words, using the program's
 * own stores. The tests put lists of beacons into the AIS store and read the alarm right after.
 * Each list is judged against the one before it, so the steps within a test can't be reordered.
 * The stores outlive a test: each one sets the boat's position itself and calls stop at the end,
 * which forgets the beacons and ends the alarm.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { silenceAlarm, soundingAlarm, useAlarms } from '../../core/alarm/alarms';
import { useBoat } from '../../core/session/useBoat';
import { useAisVessels } from '../ais/useAisVessels';
import { openBeaconWatch } from './beacons';

/**
 * A report from `north` miles north of the boat. An MMSI that begins with 970 is a search transmitter, 972 a person in the water,
 * 974 an EPIRB. The state "default" means a test.
 */
const beacon = (mmsi: number, north: number, state: string | null = null) => ({
  mmsi,
  name: '',
  vesselType: 0,
  state,
  cog: null,
  sog: null,
  heading: null,
  lat: north / 60,
  lng: 0,
  timestamp: Date.now(),
});
const sounds = () => soundingAlarm(useAlarms.getState())?.id;

afterEach(() => vi.unstubAllGlobals());

test('each new beacon within 40 miles sounds the alarm with bearing and distance; ships, beacon tests and more distant beacons do not', () => {
  vi.stubGlobal('localStorage', { setItem: vi.fn() });
  useBoat.setState({ position: { lat: 0, lng: 0, at: 0, source: 'instruments', accuracyM: null } });
  const stop = openBeaconWatch();
  // Each entry fails for one reason only: the first is near but has a ship's MMSI, the second is a
  // search transmitter but 50 miles off.
  useAisVessels.setState({ beacons: [beacon(227000001, 1), beacon(970000001, 50)] });
  expect(sounds()).toBeUndefined();
  useAisVessels.setState({ beacons: [beacon(972000001, -1.4, 'default')] });
  expect(sounds()).toBeUndefined();
  // The same MMSI has just been heard as a test. Tests aren't remembered among the alarmed
  // beacons, so the first real report still counts as new. It lies 1.4 minutes of latitude due
  // south, hence 1.4 NM and 180°.
  useAisVessels.setState({ beacons: [beacon(972000001, -1.4)] });
  expect(useAlarms.getState().raised[0]?.values).toEqual({
    what: 'Distress: person in the water',
    place: '1.4 NM off, bearing 180°',
  });
  silenceAlarm('distress-beacon');
  // The beacon has moved but its MMSI is known, so the silenced alarm stays silent.
  useAisVessels.setState({ beacons: [beacon(972000001, -1.5)] });
  expect(sounds()).toBeUndefined();
  // An MMSI that wasn't there before ends the silence, although the silenced beacon is still in
  // the list.
  useAisVessels.setState({ beacons: [beacon(972000001, -1.5), beacon(974000001, 3)] });
  expect(sounds()).toBe('distress-beacon');
  stop();
});

test('the alarm names the newest of several beacons, and counts as an active watch while any is heard', async () => {
  const { useActiveWatches, firstActiveWatch } = await import('../../core/session/activeWatches');
  vi.stubGlobal('localStorage', { setItem: vi.fn() });
  useBoat.setState({ position: { lat: 0, lng: 0, at: 0, source: 'instruments', accuracyM: null } });
  const stop = openBeaconWatch();
  useAisVessels.setState({ beacons: [beacon(972000001, 1)] });
  // The newcomer is named although it is 9 miles off and the other only 1: new beacons go before
  // known ones, whatever their range. The other one is only counted, as "+1 more".
  useAisVessels.setState({ beacons: [beacon(972000001, 1), beacon(970000002, 9)] });
  expect(useAlarms.getState().raised[0]?.values).toEqual({
    what: 'Distress: search transmitter (SART) (+1 more)',
    place: '9.0 NM off, bearing 000°',
  });
  expect(firstActiveWatch(useActiveWatches.getState())).not.toBeNull();
  // With no beacon left, the watch must no longer count as active, even before stop is called.
  useAisVessels.setState({ beacons: [] });
  expect(firstActiveWatch(useActiveWatches.getState())).toBeNull();
  stop();
});
