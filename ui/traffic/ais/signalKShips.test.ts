import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { stubStorage } from '../../core/store/storageForTests';

const T1 = '2026-06-12T10:00:00Z';
const T2 = '2026-06-12T10:00:10Z';
const ship = (mmsi: number) => `vessels.urn:mrn:imo:mmsi:${mmsi}`;
const position = { latitude: 43, longitude: 5 };

let ships: typeof import('./signalKShips');
let vessels: typeof import('./useAisVessels');
let close: () => void;

beforeEach(async () => {
  vi.useFakeTimers();
  vi.resetModules();
  stubStorage();
  ships = await import('./signalKShips');
  vessels = await import('./useAisVessels');
  const { useBoat } = await import('../../core/session/useBoat');
  useBoat.setState({ position: { lat: 43, lng: 5, at: Date.now(), source: 'instruments', accuracyM: null } });
  close = vessels.publishAisVessels();
});
afterEach(() => {
  close();
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

/** Delivers a message of the Signal K server. Only the boat's own transponder sends VDO sentences. */
const receive = (
  context: string,
  values: object,
  { time = T1, sentence = 'VDM', ageMs = 0, isOwn = false } = {},
) =>
  ships.updateShipsFromSignalK({
    context,
    isOwn,
    updates: [
      {
        timestamp: time,
        source: { sentence },
        values: Object.entries(values).map(([path, value]) => ({ path, value })),
      },
    ],
    measuredAt: () => Date.now() - ageMs,
  });
const targets = () => {
  vi.advanceTimersByTime(2000);
  return vessels.useAisVessels.getState().targets;
};

test('values sent one by one with the same time are merged into one report, older ones are dropped', () => {
  receive(ship(211000001), { 'navigation.courseOverGroundTrue': Math.PI }, { time: T1 });
  receive(ship(211000001), { 'navigation.speedOverGround': 5.14444 }, { time: T2 });
  receive(ship(211000001), { 'navigation.position': position }, { time: T2 });
  receive(ship(211000001), { 'navigation.headingTrue': Math.PI / 2 }, { time: T2 });
  receive(ship(211000001), { '': { name: 'TRADER ' } });
  receive(ship(211000001), { 'design.aisShipType': { id: 71 }, 'navigation.state': 'motoring' });
  expect(targets()).toMatchObject([
    {
      mmsi: 211000001,
      name: 'TRADER',
      vesselType: 71,
      state: 'motoring',
      lat: 43,
      lng: 5,
      sog: expect.closeTo(10, 2),
      cog: null,
      heading: 90,
    },
  ]);
});

test('the boat itself and shore stations are not listed as ships, but a shore station shows that AIS works', () => {
  const values = { 'navigation.position': position };
  receive('vessels.urn:mrn:signalk:uuid:1', { '': { mmsi: '227000002' } }, { isOwn: true });
  receive(ship(227000001), values, { sentence: 'VDO' });
  receive(ship(227000001), values);
  receive(ship(227000002), values);
  receive('atons.urn:mrn:imo:mmsi:002275000', values);
  expect(targets()).toEqual([]);
  expect(vessels.useAisVessels.getState().heardAt).not.toBeNull();
});

test('the newest report wins, and a ship is dropped ten minutes after it', () => {
  receive(ship(211000001), { 'navigation.position': position });
  receive(
    ship(211000001),
    { 'navigation.position': { latitude: 9, longitude: 9 } },
    { time: T2, ageMs: 60_000 },
  );
  expect(targets()).toMatchObject([{ lat: 43 }]);
  vi.advanceTimersByTime(9 * 60_000);
  expect(targets()).toHaveLength(1);
  vi.advanceTimersByTime(61_000);
  expect(targets()).toEqual([]);
});
