import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { stubStorage } from '../../core/store/storageForTests';

const T1 = '2026-06-12T10:00:00Z';
const T2 = '2026-06-12T10:00:10Z';
const ship = (mmsi: number) => `vessels.urn:mrn:imo:mmsi:${mmsi}`;
const place = { latitude: 43, longitude: 5 };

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
  close = vessels.keepAisVessels();
});
afterEach(() => {
  close();
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

const told = (
  context: string,
  values: object,
  { time = T1, sentence = 'VDM', ageMs = 0, isOwn = false } = {},
) =>
  ships.hearSignalKShip({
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

test('a ship that the server remembers value by value is put together; what it no longer tells is unknown', () => {
  told(ship(211000001), { 'navigation.courseOverGroundTrue': Math.PI }, { time: T1 });
  told(ship(211000001), { 'navigation.speedOverGround': 5.14444 }, { time: T2 });
  told(ship(211000001), { 'navigation.position': place }, { time: T2 });
  told(ship(211000001), { 'navigation.headingTrue': Math.PI / 2 }, { time: T2 });
  told(ship(211000001), { '': { name: 'TRADER ' } });
  told(ship(211000001), { 'design.aisShipType': { id: 71 }, 'navigation.state': 'motoring' });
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

test('neither the boat itself nor a station ashore is a ship, by whatever name its own transponder calls', () => {
  const position = { 'navigation.position': place };
  told('vessels.urn:mrn:signalk:uuid:1', { '': { mmsi: '227000002' } }, { isOwn: true });
  told(ship(227000001), position, { sentence: 'VDO' });
  told(ship(227000001), position);
  told(ship(227000002), position);
  told('atons.urn:mrn:imo:mmsi:002275000', position);
  expect(targets()).toEqual([]);
  expect(vessels.useAisVessels.getState().heardAt).not.toBeNull();
});

test('the newest report wins, and a ship is gone after ten minutes', () => {
  told(ship(211000001), { 'navigation.position': place });
  told(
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
