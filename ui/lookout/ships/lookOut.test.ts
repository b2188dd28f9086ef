import { RAD } from '../../../common/angles';
import 'fake-indexeddb/auto';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { destinationPointNm } from '../../../common/sphere';
import { stubStorage } from '../../core/store/storageForTests';
import { emptySignalKSnapshot } from '../../onboard/signalk/instrumentSnapshot';

const MINUTE_MS = 60_000;
const BOAT = { lat: 48, lng: -5 };

let health: Record<string, unknown>;
/** Since when AIS listens; null once its receiver is dead. */
let listensSince: number | null;
let turnDegPerS: number;
/** The camera's name for a ship that comes back is a new one. */
let sightings: number;
let app: Awaited<ReturnType<typeof load>>;
let close: () => void;

async function load() {
  const modules = await Promise.all([
    import('./lookOut'),
    import('./useShipDetections'),
    import('../camera/detectionProgram'),
    import('../../core/session/useBoat'),
    import('../../core/store/problems'),
    import('../../logbook/automatic/logbook'),
    import('../../onboard/signalk/useInstruments'),
    import('../../onboard/signalk/useSignalK'),
    import('../../traffic/ais/useAisVessels'),
  ]);
  const [lookOut, detections, program, boat, problems, logbook, instruments, signalK, vessels] = modules;
  return {
    ...lookOut,
    ...detections,
    ...program,
    ...boat,
    ...problems,
    ...logbook,
    ...instruments,
    ...signalK,
    ...vessels,
  };
}

/** The camera sees one ship at 60° and one at 120°; the first has a transponder. */
function answer(address: string): Response {
  const { pathname } = new URL(address);
  if (pathname === '/health') return Response.json(health);
  if (pathname !== '/detections') return Response.json({});
  if (health.blind) return Response.json({ error: 'blind' }, { status: 503 });
  const ships = [60, 120].map((bearing) => ({
    detection: {
      id: `${sightings}-${bearing}`,
      confidence: 0.7,
      framesSeen: 9,
      relativeBearing: bearing - 90,
      bearing,
    },
  }));
  return Response.json(ships);
}

beforeEach(async () => {
  vi.useFakeTimers({ toFake: ['Date', 'setTimeout', 'clearTimeout'], now: Date.parse('2026-06-12T10:00Z') });
  vi.resetModules();
  const camera = { host: '10.0.0.5', port: 80, username: 'a', viewAngleDeg: 90, confidenceThreshold: 0.4 };
  stubStorage().set('brivanta-ship-detection-config', JSON.stringify(camera));
  vi.stubGlobal('indexedDB', new IDBFactory());
  vi.stubGlobal('fetch', async (address: string) => answer(address));
  health = { modelLoaded: true, panoConnected: true, ptzConnected: false, enabled: true, blind: null };
  app = await load();
  close = app.openLookout();
  app.useSignalK.setState({ configured: true, status: 'connected' });
  listensSince = Date.now() - 10 * MINUTE_MS;
  turnDegPerS = 0;
  sightings = 1;
  hearShips();
});
afterEach(() => {
  close();
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

function hearShips() {
  const [lat, lng] = destinationPointNm(BOAT.lat, BOAT.lng, 61, 2);
  const told = { mmsi: 1, name: 'A', lat, lng, cog: 0, sog: 0, heading: 0, vesselType: 0, state: null };
  const now = Date.now();
  app.useAisVessels.setState({
    targets: [{ ...told, timestamp: now }],
    heardAt: now,
    heardSince: listensSince,
  });
}

/** Looks out for a while. */
async function look(boat: object = {}) {
  const newest = { ...BOAT, at: Date.now(), source: 'instruments' as const, accuracyM: null };
  app.useBoat.setState({ newest, isSimulated: false, ...boat });
  const data = emptySignalKSnapshot();
  for (let seconds = 0; seconds < 16; seconds += 2) {
    const headingTrue = (90 + seconds * turnDegPerS) * RAD;
    const navigation = { ...data.navigation, headingTrue };
    app.useInstruments.setState({ data: { ...data, navigation, connected: true } });
    if (listensSince) hearShips();
    if (!app.useShipDetections.getState().running) await app.startLookout();
    await vi.advanceTimersByTimeAsync(2000);
  }
  return app.useShipDetections.getState().sight;
}

const dark = (sight: Awaited<ReturnType<typeof look>>) =>
  sight?.ships.filter(({ isDark }) => isDark).map(({ bearing }) => bearing);
const logged = async () => {
  await vi.advanceTimersByTimeAsync(100);
  vi.useRealTimers();
  return (await app.readLogbook()).map(({ lat, lng, note }) => [lat, lng, JSON.parse(note).bearing]);
};

test('a ship that no transponder tells of is logged once, where the boat is, also when it was hidden for a moment', async () => {
  const sight = await look();
  expect(sight?.ships.map(({ ais }) => ais?.target.name)).toEqual(['A', undefined]);
  expect(dark(sight)).toEqual([120]);
  sightings++;
  expect(dark(await look())).toEqual([120]);
  expect(await logged()).toEqual([[48, -5, 120]]);
});

test.each([
  { why: 'without a source of AIS', set: () => app.useSignalK.setState({ status: 'error' }) },
  { why: 'when AIS has just begun to listen', set: () => (listensSince = Date.now() - MINUTE_MS) },
  { why: 'when the AIS receiver has died', set: () => (listensSince = null) },
  { why: 'while the boat turns', set: () => (turnDegPerS = 10) },
  { why: 'when the boat’s position is unknown', boat: { newest: null } },
  { why: 'while a demonstration runs', boat: { isSimulated: true } },
  { why: 'in a drawn picture', set: () => Object.assign(health, { isDemonstration: true }) },
])('no ship is said to be without AIS $why', async ({ set, boat }) => {
  set?.();
  expect(dark(await look(boat))).toEqual([]);
  expect(await logged()).toEqual([]);
});

test('a lost camera is no empty sea, and the sailor hears of it', async () => {
  Object.assign(health, { blind: 'lost' });
  expect(await look()).toBeNull();
  const told = () => app.useProblems.getState().problems.map(({ id }) => id);
  expect(told()).toEqual(['lookout']);
  Object.assign(health, { blind: null });
  expect((await look())?.ships).toHaveLength(2);
  expect(told()).toEqual([]);
});

test('a sailor who counted on the lookout hears once that it ended with its program', async () => {
  await look();
  const told = () => app.useProblems.getState().problems.map(({ id }) => id);
  const end = () => app.useDetectionProgram.setState({ status: { state: 'stopped', message: '' } });
  end();
  expect(app.useShipDetections.getState().running).toBe(false);
  expect(told()).toEqual(['lookout']);
  app.useProblems.getState().putAway('lookout');
  end();
  expect(told()).toEqual([]);
});
