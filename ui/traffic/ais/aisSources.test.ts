import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { RAD } from '../../../common/angles';
import { stubStorage } from '../../core/store/storageForTests';
import { aisBoxes, boxRoundBoat } from './aisBoxes';

beforeEach(() => {
  vi.useFakeTimers();
  vi.resetModules();
  stubStorage();
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

/** The published ships after `receive` has delivered some reports. */
async function targetsAfter(receive: () => Promise<void>) {
  const { publishAisVessels, useAisVessels } = await import('./useAisVessels');
  const close = publishAisVessels();
  await receive();
  vi.advanceTimersByTime(2000);
  close();
  return useAisVessels.getState().targets;
}

// The boxes are rounded outwards to quarter degrees.
test.each([
  { area: 'across 180°', west: 179.6, east: 181, boxes: [[179.5, 180], [-180, -179]] }, // biome-ignore format: a row
  { area: 'of the whole world', west: -200, east: 200, boxes: [[-180, 180]] },
  { area: 'beyond 360°', west: 361.1, east: 362, boxes: [[1, 2]] },
])('an area $area is requested as the boxes $boxes (west, east)', ({ west, east, boxes }) =>
  expect(aisBoxes({ south: 0, north: 1, west, east }).map((box) => [box.west, box.east])).toEqual(boxes),
);

test('the box round the boat reaches 40 miles to all sides', () => {
  const box = boxRoundBoat({ lat: 60, lng: 5 });
  expect(box.north - 60).toBeCloseTo(40 / 60, 5);
  expect((box.east - 5) * Math.cos(60 * RAD)).toBeGreaterThanOrEqual(40 / 60);
});

const message = (type: string, MMSI: number, body: object) => ({
  MessageType: type,
  MetaData: { MMSI, ShipName: 'FICTIVE      ' },
  Message: { [type]: body },
});
/** Course, speed and heading have AIS's codes for "not available". */
const positionOnly = { Latitude: 47.5, Longitude: -3.1, Cog: 360, Sog: 102.3, TrueHeading: 511 };

test('the public stream delivers class A and B ships, with null for figures that are not available', async () => {
  const targets = await targetsAfter(async () => {
    const { handleAisMessage } = await import('./aisMessage');
    handleAisMessage(
      message('PositionReport', 227000001, { ...positionOnly, Cog: 0, NavigationalStatus: 7 }),
    );
    handleAisMessage(message('ShipStaticData', 227000001, { Type: 30, Name: 'MARIE@@@' }));
    handleAisMessage(message('StandardClassBPositionReport', 227000002, positionOnly));
    handleAisMessage(message('StaticDataReport', 227000002, { ReportB: { ShipType: 36 } }));
    handleAisMessage(message('PositionReport', 227000003, { ...positionOnly, Latitude: 91, Longitude: 181 }));
    handleAisMessage({ MessageType: 'PositionReport' });
  });
  // Types of ships: 30 is a fishing vessel, 36 a sailing vessel.
  expect(targets).toMatchObject([
    { mmsi: 227000001, name: 'MARIE', vesselType: 30, cog: 0, sog: null, heading: null, state: 'fishing' },
    { mmsi: 227000002, name: 'FICTIVE', vesselType: 36, cog: null },
  ]);
});

test('ships of a polled service are read from fields of several names, and the query in its address is kept', async () => {
  const fetched = vi.fn(async () =>
    Response.json({
      data: [
        { MMSI: '1', LAT: '50', lon: 0, course: 90, timestamp: Math.floor(Date.now() / 1000) - 60 },
        { mmsi: 2 },
        null,
      ],
    }),
  );
  vi.stubGlobal('fetch', fetched);
  const targets = await targetsAfter(async () => {
    const { pollAis } = await import('./pollAis');
    await pollAis('https://ships.example/vessels?fleet=a', { south: 1, west: 2, north: 3, east: 4 });
  });
  expect(String(fetched.mock.calls[0]?.at(0))).toBe(
    'https://ships.example/vessels?fleet=a&north=3&south=1&east=4&west=2',
  );
  expect(targets).toMatchObject([{ mmsi: 1, lat: 50, lng: 0, cog: 90, sog: null }]);
});

test('a time without a zone is in UTC, wherever the sailor is', async () => {
  vi.stubEnv('TZ', 'America/Martinique');
  const minutesAgo = (minutes: number) => new Date(Date.now() - minutes * 60_000).toISOString().slice(0, 19);
  const ship = { lat: 50, lon: 0 };
  const ships = [
    { ...ship, mmsi: 1, timestamp: minutesAgo(2) },
    { ...ship, mmsi: 2, timestamp: minutesAgo(2).replace('T', ' ') },
    { ...ship, mmsi: 3, timestamp: minutesAgo(70) },
  ];
  vi.stubGlobal('fetch', async () => Response.json(ships));
  const targets = await targetsAfter(async () => {
    const { pollAis } = await import('./pollAis');
    await pollAis('https://ships.example/vessels', { south: 1, west: 2, north: 3, east: 4 });
  });
  vi.unstubAllEnvs();
  const agesMin = targets.map(({ timestamp }) => Math.round((Date.now() - timestamp) / 60_000));
  expect(agesMin).toEqual([2, 2]);
});

test.each([
  {
    what: 'returns a login page',
    respond: () => new Response('<html>Welcome</html>'),
    error: 'no usable answer',
  },
  { what: 'returns no list', respond: () => Response.json({ data: null }), error: 'no usable answer' },
  {
    what: 'is out of reach',
    respond: () => Promise.reject(new TypeError('Failed')),
    error: 'No connection to',
  },
])('polling a service that $what fails with $error', async ({ respond, error }) => {
  vi.stubGlobal('fetch', async () => respond());
  const { pollAis } = await import('./pollAis');
  const box = { south: 1, west: 2, north: 3, east: 4 };
  await expect(pollAis('https://ships.example/vessels', box)).rejects.toThrow(error);
});

test('the public stream, which can be late, replaces the boat’s own receiver only after that has heard nothing for three minutes', async () => {
  const ships = await targetsAfter(async () => {
    const { updateAisMovement } = await import('./useAisVessels');
    const { handleAisMessage } = await import('./aisMessage');
    const received = { lat: 47.6, lng: -3.1, cog: 0, sog: 12, heading: null };
    for (const mmsi of [227000001, 227000002]) {
      updateAisMovement(mmsi, { ...received, timestamp: Date.now() });
      vi.advanceTimersByTime(100_000);
    }
    for (const mmsi of [227000001, 227000002])
      handleAisMessage(message('PositionReport', mmsi, { ...positionOnly, Cog: 0, Sog: 12 }));
  });
  expect(ships.map(({ lat }) => lat)).toEqual([47.5, 47.6]);
});
