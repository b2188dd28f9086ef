import { expect, test } from 'vitest';
import { emptySignalKSnapshot, type InstrumentSnapshot } from '../signalk/instrumentSnapshot';
import { boatNow, type DeviceFix } from './boatNow';

const NOW = 1_000_000;

/** A boat whose instruments fell silent so many seconds ago. */
function told(values: object, { agoS = 0, connected = true } = {}): InstrumentSnapshot {
  const empty = emptySignalKSnapshot();
  const navigation = { ...empty.navigation, position: { latitude: 43, longitude: 5 }, ...values };
  const paths = ['position', 'headingTrue', 'speedOverGround'];
  const seenAt = Object.fromEntries(paths.map((path) => [`navigation.${path}`, NOW - agoS * 1000]));
  return { ...empty, navigation, seenAt, connected };
}

const fix: DeviceFix = { lat: 44, lng: 6, at: NOW, accuracyM: 20, course: 90, speed: 5 };
const guess = { ...fix, accuracyM: 3000 };

test.each([
  { why: 'live instruments', data: told({}), device: fix, source: 'instruments' },
  { why: 'a boat without instruments', data: null, device: fix, source: 'device' },
  { why: 'instruments without a receiver', data: told({ position: null }), device: fix, source: 'device' },
  { why: 'a receiver that died', data: told({}, { agoS: 31 }), device: fix, source: 'device' },
  { why: 'a lost server', data: told({}, { agoS: 6, connected: false }), device: fix, source: 'device' },
  { why: 'a rough guess soon after', data: told({}, { agoS: 60 }), device: guess, source: 'instruments' },
  { why: 'a rough guess much later', data: told({}, { agoS: 900 }), device: guess, source: 'device' },
  { why: 'nobody else who knows', data: told({}, { agoS: 9000 }), device: null, source: 'instruments' },
  { why: 'nobody who knows', data: null, device: null, source: undefined },
])('with $why the position is that of: $source', ({ data, device, source }) =>
  expect(boatNow(data, device, NOW).position?.source).toBe(source),
);

test.each([
  { agoS: 6, device: null, source: 'instruments' },
  { agoS: 6, device: guess, source: 'instruments' },
  { agoS: 6, device: fix, source: 'device' },
  { agoS: 31, device: guess, source: 'device' },
  { agoS: 31, device: null, source: undefined },
])('$agoS s after the server was lost the present position is that of: $source', ({ agoS, device, source }) =>
  expect(boatNow(told({}, { agoS, connected: false }), device, NOW).newest?.source).toBe(source),
);

test.each([
  { headingTrue: 1, headingMagnetic: 2, magneticVariation: 0.1, heading: 57.3 },
  { headingMagnetic: 0.1, magneticVariation: -0.2, heading: 354.3 },
  { headingMagnetic: 1, heading: 57.3 },
])('the bow points to $heading°', ({ heading, ...values }) =>
  expect(boatNow(told(values), null, NOW).heading).toBeCloseTo(heading, 1),
);

test('heading and speed are told only while they are new, whatever the position is', () => {
  const boat = told({ headingTrue: 1, speedOverGround: 3 });
  const died = { ...boat, seenAt: { ...boat.seenAt, 'navigation.headingTrue': NOW - 45_000 } };
  expect(boatNow(died, null, NOW)).toMatchObject({ heading: null, speed: expect.closeTo(5.83, 2) });
  expect(boatNow(boat, null, NOW + 45_000)).toMatchObject({
    position: { lat: 43 },
    heading: null,
    speed: null,
  });
  const later = { ...fix, at: NOW + 45_000 };
  expect(boatNow(boat, later, NOW + 45_000)).toMatchObject({ heading: null, course: 90, speed: 5 });
  expect(boatNow(boat, later, NOW + 90_000)).toMatchObject({
    position: { lat: 44 },
    course: null,
    speed: null,
  });
});
