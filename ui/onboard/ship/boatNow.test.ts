/*
 * Checks how boatNow chooses between the instruments and this computer for position and movement.
 * The tables vary the age of the readings, the connection and the accuracy of the computer's fix.
 * Time is passed in as a number, so no clock has to be faked.
 */
import { expect, test } from 'vitest';
import { emptySignalKSnapshot, type InstrumentSnapshot } from '../signalk/instrumentSnapshot';
import { boatNow, type DeviceFix } from './boatNow';

const NOW = 1_000_000;

/** Instrument readings of the given age in seconds. Angles are in radians, speeds in metres a second. */
function readings(values: object, { agoS = 0, connected = true } = {}): InstrumentSnapshot {
  const empty = emptySignalKSnapshot();
  // The given values are spread last, so a test can replace the default position, even with null.
  const navigation = { ...empty.navigation, position: { latitude: 43, longitude: 5 }, ...values };
  const paths = ['position', 'headingTrue', 'speedOverGround'];
  // Only these three paths get a time; a test that needs another age for one of them overrides
  // seenAt itself.
  const seenAt = Object.fromEntries(paths.map((path) => [`navigation.${path}`, NOW - agoS * 1000]));
  return { ...empty, navigation, seenAt, connected };
}

/**
 * With an error of 20 m, this fix replaces instruments that aren't live once their position is
 * over 4 s old, as 5 m/s × 4 s = 20 m.
 */
const fix: DeviceFix = { lat: 44, lng: 6, timeMs: NOW, accuracyM: 20, course: 90, speed: 5 };
/** A position estimated from the network, without a GPS receiver. */
const estimate = { ...fix, accuracyM: 3000 };

// The two rough estimates lie on either side of the drift limit: after 60 s the boat may have
// sailed 300 m, less than the error of 3000 m, but after 900 s it is 4500 m.
test.each([
  { with: 'live instruments', data: readings({}), device: fix, source: 'instruments' },
  { with: 'no instruments', data: null, device: fix, source: 'device' },
  { with: 'no GPS receiver', data: readings({ position: null }), device: fix, source: 'device' },
  { with: 'a silent GPS receiver', data: readings({}, { agoS: 31 }), device: fix, source: 'device' },
  { with: 'a lost server', data: readings({}, { agoS: 6, connected: false }), device: fix, source: 'device' },
  { with: 'readings 1 minute old and a rough estimate', data: readings({}, { agoS: 60 }), device: estimate, source: 'instruments' }, // biome-ignore format: a row
  { with: 'readings 15 minutes old and a rough estimate', data: readings({}, { agoS: 900 }), device: estimate, source: 'device' }, // biome-ignore format: a row
  { with: 'only old readings', data: readings({}, { agoS: 9000 }), device: null, source: 'instruments' },
  { with: 'no source at all', data: null, device: null, source: undefined },
])('with $with the position comes from: $source', ({ data, device, source }) =>
  expect(boatNow(data, device, NOW).position?.source).toBe(source),
);

// Here newest is tested, not position. After 31 s the rough estimate becomes newest, though
// position still comes from the instruments, since 155 m of drift is less than 3000 m.
test.each([
  { agoS: 6, offer: 'no position', device: null, source: 'instruments' },
  { agoS: 6, offer: 'a rough estimate', device: estimate, source: 'instruments' },
  { agoS: 6, offer: 'a GPS fix', device: fix, source: 'device' },
  { agoS: 31, offer: 'a rough estimate', device: estimate, source: 'device' },
  { agoS: 31, offer: 'no position', device: null, source: undefined },
])(
  '$agoS s after the server was lost, on a computer with $offer, the current position comes from: $source',
  ({ agoS, device, source }) =>
    expect(boatNow(readings({}, { agoS, connected: false }), device, NOW).newest?.source).toBe(source),
);

// The second row also checks the wrap below north: 0.1 − 0.2 = −0.1 rad, or −5.7°, becomes 354.3°.
test.each([
  { which: 'the true one', headingTrue: 1, headingMagnetic: 2, magneticVariation: 0.1, heading: 57.3 },
  {
    which: 'the magnetic one with the variation',
    headingMagnetic: 0.1,
    magneticVariation: -0.2,
    heading: 354.3,
  },
  { which: 'the magnetic one if the variation is unknown', headingMagnetic: 1, heading: 57.3 },
])('the heading is $which', ({ which: _, heading, ...values }) =>
  expect(boatNow(readings(values), null, NOW).heading).toBeCloseTo(heading, 1),
);

test('an old heading or speed is null, while an old position is kept', () => {
  const boat = readings({ headingTrue: 1, speedOverGround: 3 });
  const withOldHeading = { ...boat, seenAt: { ...boat.seenAt, 'navigation.headingTrue': NOW - 45_000 } };
  // Each value ages by its own time: the heading is dropped while the speed remains, 3 m/s being
  // 5.83 knots.
  expect(boatNow(withOldHeading, null, NOW)).toMatchObject({ heading: null, speed: expect.closeTo(5.83, 2) });
  expect(boatNow(boat, null, NOW + 45_000)).toMatchObject({
    position: { lat: 43 },
    heading: null,
    speed: null,
  });
  const later = { ...fix, timeMs: NOW + 45_000 };
  // Course and speed now come from the fresh fix, but heading stays null, because a DeviceFix has
  // none.
  expect(boatNow(boat, later, NOW + 45_000)).toMatchObject({ heading: null, course: 90, speed: 5 });
  // The fix is now 45 s old itself: its position is kept, its movement is not.
  expect(boatNow(boat, later, NOW + 90_000)).toMatchObject({
    position: { lat: 44 },
    course: null,
    speed: null,
  });
});
