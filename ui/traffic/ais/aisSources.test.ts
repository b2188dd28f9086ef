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

/** The ships that are known after something was heard. */
async function heard(hear: () => Promise<void>) {
  const { keepAisVessels, useAisVessels } = await import('./useAisVessels');
  const close = keepAisVessels();
  await hear();
  vi.advanceTimersByTime(2000);
  close();
  return useAisVessels.getState().targets;
}

test.each([
  { why: 'round 180°', west: 179.6, east: 181, boxes: [[179.5, 180], [-180, -179]] }, // biome-ignore format: a row
  { why: 'of the whole world', west: -200, east: 200, boxes: [[-180, 180]] },
  { why: 'that lies a turn away', west: 361.1, east: 362, boxes: [[1, 2]] },
])('the ships of an area $why are asked for in $boxes.length boxes', ({ west, east, boxes }) =>
  expect(aisBoxes({ south: 0, north: 1, west, east }).map((box) => [box.west, box.east])).toEqual(boxes),
);

test('the sea round the boat reaches 40 miles to all sides', () => {
  const box = boxRoundBoat({ lat: 60, lng: 5 });
  expect(box.north - 60).toBeCloseTo(40 / 60, 5);
  expect((box.east - 5) * Math.cos(60 * RAD)).toBeGreaterThanOrEqual(40 / 60);
});

const stream = (type: string, MMSI: number, body: object) => ({
  MessageType: type,
  MetaData: { MMSI, ShipName: 'FICTIVE      ' },
  Message: { [type]: body },
});
const unknown = { Latitude: 47.5, Longitude: -3.1, Cog: 360, Sog: 102.3, TrueHeading: 511 };

test('the public stream tells of ships and yachts, and what it does not know stays unknown', async () => {
  const targets = await heard(async () => {
    const { handleAisMessage } = await import('./aisMessage');
    handleAisMessage(stream('PositionReport', 227000001, { ...unknown, Cog: 0, NavigationalStatus: 7 }));
    handleAisMessage(stream('ShipStaticData', 227000001, { Type: 30, Name: 'MARIE@@@' }));
    handleAisMessage(stream('StandardClassBPositionReport', 227000002, unknown));
    handleAisMessage(stream('StaticDataReport', 227000002, { ReportB: { ShipType: 36 } }));
    handleAisMessage(stream('PositionReport', 227000003, { ...unknown, Latitude: 91, Longitude: 181 }));
    handleAisMessage({ MessageType: 'PositionReport' });
  });
  expect(targets).toMatchObject([
    { mmsi: 227000001, name: 'MARIE', vesselType: 30, cog: 0, sog: null, heading: null, state: 'fishing' },
    { mmsi: 227000002, name: 'FICTIVE', vesselType: 36, cog: null },
  ]);
});

test('a polled service may name its fields in several ways; its own query stays', async () => {
  const asked = vi.fn(async () =>
    Response.json({
      data: [
        { MMSI: '1', LAT: '50', lon: 0, course: 90, timestamp: Math.floor(Date.now() / 1000) - 60 },
        { mmsi: 2 },
        null,
      ],
    }),
  );
  vi.stubGlobal('fetch', asked);
  const targets = await heard(async () => {
    const { pollAis } = await import('./pollAis');
    await pollAis('https://ships.example/vessels?fleet=a', { south: 1, west: 2, north: 3, east: 4 });
  });
  expect(String(asked.mock.calls[0]?.at(0))).toBe(
    'https://ships.example/vessels?fleet=a&north=3&south=1&east=4&west=2',
  );
  expect(targets).toMatchObject([{ mmsi: 1, lat: 50, lng: 0, cog: 90, sog: null }]);
});

test.each([
  { what: 'a login page', answer: () => new Response('<html>Welcome</html>'), says: 'no usable answer' },
  { what: 'nothing', answer: () => Response.json({ data: null }), says: 'no usable answer' },
  { what: 'no connection', answer: () => Promise.reject(new TypeError('Failed')), says: 'No connection to' },
])('a polled service that gives $what says so in plain words', async ({ answer, says }) => {
  vi.stubGlobal('fetch', async () => answer());
  const { pollAis } = await import('./pollAis');
  const box = { south: 1, west: 2, north: 3, east: 4 };
  await expect(pollAis('https://ships.example/vessels', box)).rejects.toThrow(says);
});
