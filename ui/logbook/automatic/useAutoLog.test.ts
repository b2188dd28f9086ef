/*
 * Runs the automatic recorder against a fake clock, an in-memory database and no network. `start`
 * loads the program afresh and `quit` closes it, so a test can restart it while the log and the
 * stored recording survive. Time moves only when a test advances it, which makes the recorder's
 * polls run. Writing an entry is asynchronous, so results are awaited with `waitFor` rather than
 * read at once.
 */
import 'fake-indexeddb/auto';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { HOUR_MS } from '../../../common/utcTime';
import { stubStorage } from '../../core/store/storageForTests';
import { emptySignalKSnapshot } from '../../onboard/signalk/instrumentSnapshot';

const MINUTE_MS = 60_000;
const BEGIN = Date.parse('2026-06-12T10:00Z');

/** Geolocation of a computer without GPS: an inaccurate position in Paris, derived from the network. */
const reportNetworkLocation = (onPosition: PositionCallback) =>
  onPosition({ coords: { latitude: 48.9, longitude: 2.4, accuracy: 25_000 } } as GeolocationPosition);
/**
 * The accuracy of 25,000 m is far beyond the 500 m that `loggedPosition` accepts, so this source
 * never yields a logged position.
 */
const geolocation = {
  watchPosition: reportNetworkLocation,
  getCurrentPosition: reportNetworkLocation,
  clearWatch() {},
};

let close: (() => void)[] = [];

beforeEach(() => {
  // `setTimeout` stays real, so the timeout of the forecast doesn't follow the fake clock.
  vi.useFakeTimers({ toFake: ['Date', 'setInterval', 'clearInterval'], now: BEGIN });
  stubStorage();
  // A new factory gives each test an empty logbook. It is made here and not in `start`, because
  // the entries must outlast a restart.
  vi.stubGlobal('indexedDB', new IDBFactory());
  // Without `locks`, `openAutoLog` makes this window the leader at once, so it writes entries
  // itself.
  vi.stubGlobal('navigator', { geolocation });
  vi.stubGlobal('addEventListener', () => {});
  vi.stubGlobal('removeEventListener', () => {});
  vi.stubGlobal('fetch', () => Promise.reject(new Error('no network')));
});
afterEach(() => {
  // Must come before the real timers return: the poll was started with the fake `setInterval`, and
  // needs the fake `clearInterval`.
  quit();
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

function quit() {
  // `splice(0)` empties the list, so the call in `afterEach` does nothing after a test that has
  // already quit.
  for (const end of close.splice(0)) end();
}

/** Starts the program. `receivePosition` lets the boat's instruments report a position. */
async function start() {
  // Discards the state held in modules, such as the stores, `pendingEntry` and `fixLostAt`, as a
  // restart does. Modules must therefore be imported after this call, also in the tests: an
  // earlier import would be another instance than the recorder's.
  vi.resetModules();
  const { openBoat } = await import('../../onboard/ship/openBoat');
  const { useSignalK } = await import('../../onboard/signalk/useSignalK');
  const { useInstruments } = await import('../../onboard/signalk/useInstruments');
  const log = await import('./useAutoLog');
  const { readLogbook } = await import('./logbook');
  const receivePosition = (latitude: number) => {
    const empty = emptySignalKSnapshot();
    const { wind } = empty.environment;
    // The position is stamped with the present fake time, so it grows old as a test advances the
    // clock. The pressure of 101,300 Pa is logged as 1013 hPa.
    const data = {
      ...empty,
      navigation: { ...empty.navigation, position: { latitude, longitude: -5 }, headingMagnetic: 1 },
      environment: { ...empty.environment, wind: { ...wind, speedApparent: 10 }, outsidePressure: 101_300 },
      seenAt: { 'navigation.position': Date.now() },
      connected: true,
    };
    useSignalK.setState({ data });
    useInstruments.setState({ data });
  };
  close = [openBoat(), log.openAutoLog()];
  const entries = async () => (await readLogbook()).map(({ lat, sessionId }) => [lat, sessionId]);
  return { ...log, receivePosition, entries, readLogbook };
}

const advanceUntil = (check: () => void) =>
  vi.waitFor(() => {
    // Longer than the recorder's poll of 2 s, so at least one poll is started before each check.
    vi.advanceTimersByTime(3000);
    check();
  });

test('a crossing resumes after a restart within a day; without a fix the reckoned position is logged', async () => {
  const first = await start();
  first.startAutoLog(5);
  await advanceUntil(() => expect(first.useAutoLog.getState().lacking).toBe('position'));
  first.receivePosition(48);
  vi.advanceTimersByTime(3000);
  const session = first.getAutoLogSessionId();
  await vi.waitFor(async () => expect(await first.entries()).toEqual([[48, session]]));
  expect((await first.readLogbook())[0]).toMatchObject({
    windFrom: 'apparent',
    pressure: 1013,
    source: 'signalk',
  });
  // The instruments' position isn't renewed from here on.
  vi.advanceTimersByTime(MINUTE_MS); // the GPS is silent, which shows long before the next entry is due
  await advanceUntil(() => expect(first.useAutoLog.getState().lacking).toBe('position'));
  // Twelve intervals of 5 minutes pass, but nothing is logged while neither a fix nor a reckoned
  // position is known.
  vi.advanceTimersByTime(60 * MINUTE_MS);
  expect(await first.entries()).toHaveLength(1);
  quit();

  const second = await start();
  // The last entry is about an hour old, so the crossing goes on without a question.
  await vi.waitFor(() => expect(second.getAutoLogSessionId()).toBe(session));
  second.receivePosition(49);
  await advanceUntil(() => expect(second.useAutoLog.getState().last?.lat).toBe(49));
  expect(await second.entries()).toEqual([48, 49].map((lat) => [lat, session]));
  quit();

  // More than a day has passed, so now the place of the last entry decides whether the sailor is
  // asked.
  vi.setSystemTime(Date.now() + 25 * HOUR_MS); // the last entry is 30 miles off the coast
  const atSea = await start();
  await vi.waitFor(() => expect(atSea.getAutoLogSessionId()).toBe(session));
  const { useReckoning } = await import('../../core/session/useReckoning');
  const fix = { lat: 49, lng: -5, at: Date.now() - HOUR_MS };
  const reckoned = {
    ...fix,
    lat: 48,
    lng: -4.8,
    at: Date.now(),
    fix,
    steeredAt: Date.now(),
    speedKn: 5,
    blindNm: 1,
  };
  // The last fix is offshore and the speed is 5 kn, so she doesn't count as moored and dead
  // reckoning applies.
  useReckoning.setState({ reckoned });
  await advanceUntil(() => expect(atSea.useAutoLog.getState().lacking).toBe('fix'));
  expect(await atSea.entries()).toHaveLength(2); // a fix may still come
  await advanceUntil(() => expect(atSea.useAutoLog.getState().last?.lat).toBe(48));
  expect(atSea.useAutoLog.getState().last).toMatchObject({ source: 'reckoning' });
  // `isMoored` looks at the fix and the speed, not at the reckoned position. Both change here, so
  // the reckoned position is withheld.
  useReckoning.setState({ reckoned: { ...reckoned, fix: { ...fix, lat: 48.3, lng: -4.6 }, speedKn: 0 } });
  await advanceUntil(() => expect(atSea.useAutoLog.getState().lacking).toBe('position')); // at a berth
  quit();

  vi.setSystemTime(Date.now() + 25 * HOUR_MS); // the last entry is near the coast
  const third = await start();
  const { useProblems } = await import('../../core/store/problems');
  await vi.waitFor(() => expect(useProblems.getState().problems).toHaveLength(1));
  expect(third.getAutoLogSessionId()).toBeNull();
  // Answers the question with "continue", which stores the same session again and puts the
  // question away.
  useProblems.getState().problems[0]?.action?.run();
  expect(third.getAutoLogSessionId()).toBe(session);
  expect(useProblems.getState().problems).toHaveLength(0);
  const { useCrossingSummaries } = await import('../crossings/useCrossingSummaries');
  // `resume` saved the crossing before it asked. Its three entries are those at 48 and 49 and the
  // reckoned one.
  expect(useCrossingSummaries.getState().summaries).toMatchObject([
    { sessionId: session, stats: { entryCount: 3 } },
  ]);

  third.receivePosition(50);
  third.startAutoLog(60);
  await advanceUntil(() => expect(third.useAutoLog.getState().last?.lat).toBe(50));
  // The first entry is now older than a minute, so `stopAutoLog` adds another instead of taking it
  // as the last.
  vi.advanceTimersByTime(20 * MINUTE_MS);
  third.receivePosition(51);
  const saved = await third.stopAutoLog(); // adds an entry with the present position
  expect(saved?.entries.map(({ lat }) => lat)).toEqual([50, 51]);
  expect(useCrossingSummaries.getState().summaries).toHaveLength(2);

  third.startAutoLog(60);
  vi.advanceTimersByTime(3000); // the first entry is being written
  await third.stopAutoLog();
  // Five entries existed before: three of the first crossing and two of the second. `stopAutoLog`
  // waits for the pending one and, as it is less than a minute old, adds no other.
  expect(await third.entries()).toHaveLength(6);
});

// The first entry is written after about 40 minutes, still in interval 0. At 59 minutes nothing is
// due; at 60 interval 1 begins, though only 20 minutes have passed since that entry.
test('an entry that waited for a fix doesn’t delay the next ones: an hourly log has one for each hour', async () => {
  const log = await start();
  log.startAutoLog(60);
  vi.advanceTimersByTime(40 * MINUTE_MS);
  log.receivePosition(48);
  await advanceUntil(() => expect(log.useAutoLog.getState().last?.lat).toBe(48));
  vi.advanceTimersByTime(19 * MINUTE_MS);
  log.receivePosition(49);
  expect(await log.entries()).toHaveLength(1);
  vi.advanceTimersByTime(MINUTE_MS);
  log.receivePosition(49);
  await advanceUntil(() => expect(log.useAutoLog.getState().last?.lat).toBe(49));
});
