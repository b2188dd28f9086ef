import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { stubCaches } from '../../../common/cachesForTests';
import { DAY_MS, HOUR_MS } from '../../../common/utcTime';
import { openPageForEachTest } from '../../../tools/standins/testPage';
import { forecastsAlong } from '../../weather/at/forecastForTests';
import { biscayPassage, RUN } from './biscayForTests';
import { judgingForTests } from './judgingForTests';

const standins = openPageForEachTest();
beforeEach(() => {
  stubCaches();
  vi.useFakeTimers({ toFake: ['Date'], now: RUN });
});
afterEach(() => vi.useRealTimers());

const wayTo = (lat: number, lng: number) => [
  { lat: lat - 0.2, lng },
  { lat, lng },
];
const NEW_JERSEY = wayTo(40.2, -73.9);

/** The verdicts on a way in fair weather, as drawn and as a routing run tells it, after its streams were asked for. */
async function verdictsOn(way: typeof NEW_JERSEY, departureMs = RUN + HOUR_MS) {
  const { fetchStreamsAlong, streamsAlongWays, usePredictedStreams } = await import(
    '../../ocean/streams/streamsAlongWays'
  );
  const { simulatePassage } = await import('./simulatePassage');
  const { judgedPassage } = await import('./judgedPassage');
  const { judgedDeparture } = await import('../departures/judgedDeparture');
  const { toldRoute } = await import('../toldRoute');
  const { lookUpsIn } = await import('./weatherOfPassage');
  const points = forecastsAlong(way, RUN, () => ({ windKn: 10, wavesM: 0.5 }));
  const onHand = { file: null, areas: [], points };
  const passage = () => {
    const { series: predictedStreams } = usePredictedStreams.getState();
    return simulatePassage(biscayPassage(null, { legs: [way], departureMs, onHand, predictedStreams }));
  };
  const judging = judgingForTests(RUN);
  const { optimizedRoute } = passage().outcome; // before any stream is known
  await fetchStreamsAlong(way, { ...passage(), nowMs: departureMs });
  const drawn = judgedPassage(passage(), judging);
  const { table: streams } = await streamsAlongWays([way], departureMs, 6, new AbortController().signal);
  const route = toldRoute(optimizedRoute, lookUpsIn(onHand, null), { streams });
  const computed = judgedDeparture({ optimizedRoute: route }, departureMs, judging);
  return [drawn, computed].map(({ verdict, reason }) => reason ?? verdict);
}

test.each([
  { where: 'along a coast with stations', way: NEW_JERSEY, told: 'streamsMissing' },
  { where: 'along a coast without any', way: wayTo(44.3, -63.4), told: 'GO' },
  { where: 'in the open ocean', way: wayTo(36, -68), told: 'GO' },
])('while the American service fails, a passage $where is told as $told', async ({ way, told }) => {
  standins().setFaults({ noaaTides: { status: 503 } });
  expect(await verdictsOn(way)).toEqual([told, told]);
});

test('streams that were fetched hold for the next days, also after a restart without a network', async () => {
  expect(await verdictsOn(NEW_JERSEY)).toEqual(['GO', 'GO']);
  vi.resetModules();
  await (await import('../../core/net/services')).loadServices();
  standins().setFaults({ all: { status: 503 } });
  vi.setSystemTime(RUN + 2 * DAY_MS);
  expect(await verdictsOn(NEW_JERSEY, RUN + 2 * DAY_MS)).toEqual(['GO', 'GO']);
});
