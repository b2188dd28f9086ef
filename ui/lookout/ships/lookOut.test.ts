/*
 * Runs the whole lookout, from the detection program's replies to the stores, the problems and the
 * logbook, with the clock, storage, database and network replaced. Each test starts from freshly
 * loaded modules, a configured camera and working AIS. It then changes `health`, `receivingSince`,
 * `turnDegPerS` or `sightings`, which the helpers read at each call, so a change also takes effect
 * while the lookout runs. `lookOut` moves the time forward; `loggedShips` must come last, because
 * it gives up the fake clock.
 */
import 'fake-indexeddb/auto';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { RAD } from '../../../common/angles';
import { destinationPointNm } from '../../../common/sphere';
import { stubStorage } from '../../core/store/storageForTests';
import { emptySignalKSnapshot } from '../../onboard/signalk/instrumentSnapshot';

const MINUTE_MS = 60_000;
const BOAT = { lat: 48, lng: -5 };

/**
 * Body of the reply to `/health`. A reason in `blind` also makes `/detections` fail.
 */
let health: Record<string, unknown>;
/** Start of the reception of AIS in ms; null for a broken receiver. */
let receivingSince: number | null;
let turnDegPerS: number;
/** Prefix of the ships' ids. It is increased to simulate that ships were hidden, after which they get new ids. */
let sightings: number;
let app: Awaited<ReturnType<typeof load>>;
let close: () => void;

/**
 * The imports are dynamic so that they run after `vi.resetModules` and the stubs. A static import
 * of a store would share its state between tests.
 */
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
  const [lookout, detections, program, boat, problems, logbook, instruments, signalK, vessels] = modules;
  return {
    ...lookout,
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

/** The detection program. Its camera sees one ship at 60° and one at 120°. */
function respond(address: string): Response {
  const { pathname } = new URL(address);
  if (pathname === '/health') return Response.json(health);
  if (pathname !== '/detections') return Response.json({});
  if (health.blind) return Response.json({ error: 'blind' }, { status: 503 });
  // Nine frames exceed the five that a ship needs before it can count as one without AIS.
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
  // Must be stored before `load`, because `useShipDetections` reads the camera when it is
  // imported. Without its angle of view no ship would be compared with AIS.
  stubStorage().set('brivanta-ship-detection-config', JSON.stringify(camera));
  vi.stubGlobal('indexedDB', new IDBFactory());
  vi.stubGlobal('fetch', async (address: string) => respond(address));
  health = { modelLoaded: true, panoConnected: true, ptzConnected: false, enabled: true, blind: null };
  app = await load();
  close = app.openLookout();
  app.useSignalK.setState({ configured: true, status: 'connected' });
  // Ten minutes of reception exceed the three that must pass before a missing match means
  // anything.
  receivingSince = Date.now() - 10 * MINUTE_MS;
  turnDegPerS = 0;
  sightings = 1;
  publishAisTarget();
});
afterEach(() => {
  close();
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

/** Publishes an AIS target at 61°, the first of the two ships. */
function publishAisTarget() {
  const [lat, lng] = destinationPointNm(BOAT.lat, BOAT.lng, 61, 2);
  const ship = { mmsi: 1, name: 'A', lat, lng, cog: 0, sog: 0, heading: 0, vesselType: 0, state: null };
  const now = Date.now();
  app.useAisVessels.setState({
    targets: [{ ...ship, timestamp: now }],
    heardAt: now,
    heardSince: receivingSince,
  });
}

/** Lets the lookout run for 16 seconds: a ship counts as one without AIS after ten. Returns what it sees then. */
async function lookOut(boat: object = {}) {
  const newest = { ...BOAT, at: Date.now(), source: 'instruments' as const, accuracyM: null };
  app.useBoat.setState({ newest, isSimulated: false, ...boat });
  const data = emptySignalKSnapshot();
  // AIS is heard again at every step, because a ship's time without a match counts only up to the
  // last reception. The last one comes at 14 seconds, past the ten that are needed.
  for (let seconds = 0; seconds < 16; seconds += 2) {
    // At 10° per second the heading is 40° off after four seconds. That exceeds the limit of 30°,
    // so the ten seconds start again and are never reached.
    const headingTrue = (90 + seconds * turnDegPerS) * RAD;
    const navigation = { ...data.navigation, headingTrue };
    app.useInstruments.setState({ data: { ...data, navigation, connected: true } });
    // With a broken receiver `heardAt` stays at the value from `beforeEach`, so no time without a
    // match adds up.
    if (receivingSince) publishAisTarget();
    // A second call within a test continues the same lookout. Starting again would change
    // `startedAt`, which is part of the ids of reported ships.
    if (!app.useShipDetections.getState().running) await app.startLookout();
    await vi.advanceTimersByTimeAsync(2000);
  }
  return app.useShipDetections.getState().sight;
}

const darkBearings = (sight: Awaited<ReturnType<typeof lookOut>>) =>
  sight?.ships.filter(({ isDark }) => isDark).map(({ bearing }) => bearing);
const loggedShips = async () => {
  // Gives pending log entries time to be written before the real timers return for reading the
  // database.
  await vi.advanceTimersByTimeAsync(100);
  vi.useRealTimers();
  return (await app.readLogbook()).map(({ lat, lng, note }) => [lat, lng, JSON.parse(note).bearing]);
};

test('a ship without AIS is logged once with the boat’s position, even if it was hidden for a moment', async () => {
  const sight = await lookOut();
  expect(sight?.ships.map(({ ais }) => ais?.target.name)).toEqual(['A', undefined]);
  expect(darkBearings(sight)).toEqual([120]);
  // The ship at 120° now has the id `2-120`. It is recognised by its bearing, within 20° of the
  // old one and less than five minutes later, so the log keeps a single entry.
  sightings++;
  expect(darkBearings(await lookOut())).toEqual([120]);
  expect(await loggedShips()).toEqual([[48, -5, 120]]);
});

// Each row breaks one condition for calling a ship dark and leaves the others as `beforeEach` set
// them. One minute of reception, for example, stays below the required three even after the 16
// seconds.
test.each([
  { when: 'without a source of AIS', prepare: () => app.useSignalK.setState({ status: 'error' }) },
  { when: 'when AIS was just switched on', prepare: () => (receivingSince = Date.now() - MINUTE_MS) },
  { when: 'when the AIS receiver is broken', prepare: () => (receivingSince = null) },
  { when: 'while the boat turns', prepare: () => (turnDegPerS = 10) },
  { when: 'when the boat’s position is unknown', boat: { newest: null } },
  { when: 'while the boat is simulated', boat: { isSimulated: true } },
  { when: 'when the camera is simulated', prepare: () => Object.assign(health, { isDemonstration: true }) },
])('no ship counts as one without AIS $when', async ({ prepare, boat }) => {
  prepare?.();
  // An empty list also proves that there was a sight: without one, `darkBearings` would return
  // undefined.
  expect(darkBearings(await lookOut(boat))).toEqual([]);
  expect(await loggedShips()).toEqual([]);
});

const problems = () => app.useProblems.getState().problems.map(({ id }) => id);

test('a lost camera is reported, and is not shown as an empty sea', async () => {
  Object.assign(health, { blind: 'lost' });
  // Null means that the camera can't see; an empty sea would be a sight without ships.
  expect(await lookOut()).toBeNull();
  expect(problems()).toEqual(['lookout']);
  Object.assign(health, { blind: null });
  expect((await lookOut())?.ships).toHaveLength(2);
  expect(problems()).toEqual([]);
});

test('when the detection program stops, the end of the lookout is reported once', async () => {
  await lookOut();
  const end = () => app.useDetectionProgram.setState({ status: { state: 'stopped', message: '' } });
  end();
  expect(app.useShipDetections.getState().running).toBe(false);
  expect(problems()).toEqual(['lookout']);
  // Clears the first report, so that a second one would show up. The first end has already reset
  // the stored note that the lookout was on, and without that note nothing is reported.
  app.useProblems.getState().putAway('lookout');
  end();
  expect(problems()).toEqual([]);
});
