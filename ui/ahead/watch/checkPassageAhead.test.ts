import { expect, test } from 'vitest';
import { HOUR_MS } from '../../../common/utcTime';
import { openPageForEachTest } from '../../../tools/standins/testPage';
import { biscayPassage, CORUNNA, RUN, USHANT } from '../../routing/passage/biscayForTests';
import { cycloneAt } from '../../routing/passage/judgingForTests';
import type { PassageInput } from '../../routing/passage/simulatePassage';
import { factsOf } from '../../routing/reasons';
import { forecastForTests } from '../../weather/at/forecastForTests';

const standins = openPageForEachTest();

const [cowes, cherbourg] = [
  { lat: 50.77, lng: -1.3 },
  { lat: 49.67, lng: -1.6 },
];
const northOf = ({ lat, lng }: typeof cowes, nm: number) => ({ lat: lat + nm / 60, lng });

test.each([
  { how: 'sails off the start of her route', boat: northOf(cowes, 3), expected: 'off harbour' },
  { how: 'does so the day before she leaves', boat: northOf(cowes, 3), inHours: 20, expected: 'elsewhere' },
  { how: 'is on another trip', boat: northOf(cowes, 30), expected: 'elsewhere' },
  { how: 'has lost her fix on it', boat: northOf(cowes, 30), fixHoursAgo: 5, expected: 'elsewhere' },
  { how: 'is under way', boat: northOf(cherbourg, 4), isUnderWay: true, expected: 'on passage' },
  { how: 'comes in', boat: northOf(cherbourg, 1), hasArrived: true, expected: 'on passage' },
  { how: 'goes out again', boat: northOf(cherbourg, 4), hasArrived: true, expected: 'off harbour' },
])('the watch takes a boat that $how as $expected', async (row) => {
  const { boat, inHours = 0, hasArrived = false, isUnderWay = hasArrived } = row;
  const { useUserRoutes } = await import('../../planning/routes/useUserRoutes');
  const { useBoat } = await import('../../core/session/useBoat');
  const { sailingElsewhere } = await import('./checkPassageAhead');
  const { importRoute, setActiveRouteId, setProgress } = useUserRoutes.getState();
  const id = importRoute('Channel', [
    { id: '1', ...cowes },
    { id: '2', ...cherbourg },
  ]);
  setActiveRouteId(id);
  setProgress(id, isUnderWay ? { nextId: '2', hasArrived } : undefined);
  const nowMs = Date.now();
  const at = nowMs - (row.fixHoursAgo ?? 0) * HOUR_MS;
  useBoat.setState({ position: { ...boat, at, source: 'instruments', accuracyM: null } });
  const legs = [[isUnderWay ? boat : cowes, cherbourg]];
  const planned = { legs, isUnderWay, departureMs: nowMs + inHours * HOUR_MS } as unknown as PassageInput;
  const elsewhere = sailingElsewhere(planned, nowMs);
  expect(elsewhere ? (elsewhere.isOffHarbour ? 'off harbour' : 'elsewhere') : 'on passage').toBe(
    row.expected,
  );
});

test.each([
  { where: 'far from her route', berth: { lat: 44, lng: -10 }, expected: ['unknown_here'] },
  { where: 'at its start, whose own gaps are told', berth: northOf(USHANT, 1), expected: [] },
])('a boat that lies $where learns that no wind is known there, but no alarm rings', async (row) => {
  const { checkPassageAhead } = await import('./checkPassageAhead');
  const planned = biscayPassage(null, { onHand: { file: null, areas: [], points: [] } });
  const before = { findings: null, onHand: planned.onHand, comparedRun: planned.onHand, comparedRunMs: RUN };
  const { signal } = new AbortController();
  const findings = await checkPassageAhead(planned, before, row.berth, RUN, signal);
  const here = findings?.predictiveAlerts.filter(({ type }) => type === 'unknown_here') ?? [];
  expect(here.map(({ type }) => type)).toEqual(row.expected);
  expect(here.every(({ isQuiet }) => isQuiet)).toBe(true);
});

test('a gale after her arrival is told where she arrived, also if her place isn’t known exactly', async () => {
  const { checkPassageAhead } = await import('./checkPassageAhead');
  const galeTomorrow = forecastForTests(CORUNNA, RUN, (hour) => (hour >= 30 ? { windKn: 40 } : {}));
  const onHand = { file: null, areas: [], points: [galeTomorrow] };
  const arrived = biscayPassage(null, {
    onHand,
    legs: [[CORUNNA, CORUNNA]],
    isFromBoat: true,
    isUnderWay: true,
  });
  const before = { findings: null, onHand, comparedRun: onHand, comparedRunMs: RUN };
  const { signal } = new AbortController();
  const findings = await checkPassageAhead(arrived, before, null, RUN, signal);
  expect(findings?.predictiveAlerts).toMatchObject([{ type: 'anchorage_exposure', severity: 'danger' }]);
});

test.each([
  { where: 'after her arrival', legs: [[CORUNNA, CORUNNA]], isUnderWay: true, berth: null },
  { where: 'at a berth that her passage leaves in time', legs: [[CORUNNA, USHANT]], berth: CORUNNA },
])('a cyclone that comes to the boat is told $where', async (row) => {
  const { berth, ...way } = row;
  const { checkPassageAhead } = await import('./checkPassageAhead');
  const { useCycloneAdvisories } = await import('../../weather/cyclones/cycloneAdvisories');
  const planned = biscayPassage(null, { ...way, isFromBoat: way.isUnderWay ?? false });
  const { onHand } = planned;
  const before = { findings: null, onHand, comparedRun: onHand, comparedRunMs: RUN };
  const cyclonesTold = async () => {
    const findings = await checkPassageAhead(planned, before, berth, RUN, new AbortController().signal);
    return findings?.predictiveAlerts.filter(({ danger }) => danger && factsOf(danger).kind === 'cyclone');
  };
  useCycloneAdvisories.setState(cycloneAt(CORUNNA, 46));
  expect(await cyclonesTold()).toMatchObject([
    { ...CORUNNA, severity: 'danger', danger: 'cyclone', cyclone: 'ANA' },
  ]);
});

test('a boat that lies on her way after a restart with her instruments off is at the berth that her route knows', async () => {
  const { useUserRoutes } = await import('../../planning/routes/useUserRoutes');
  const { berthNow } = await import('./checkPassageAhead');
  const { importRoute, setActiveRouteId, setProgress } = useUserRoutes.getState();
  const id = importRoute('Channel', [
    { id: '1', ...cowes },
    { id: '2', ...cherbourg },
  ]);
  setActiveRouteId(id);
  const berth = { ...northOf(cherbourg, 20), seenMs: 0 };
  setProgress(id, { nextId: '2', hasArrived: false, berth });
  expect(berthNow()).toMatchObject(berth);
});

test('just after the start the verdict on a passage waits for the check of its legs', async () => {
  const weather = [{ values: { windKn: 8, gustKn: 10, waveM: 0.5 } }];
  standins().setFaults({ openMeteo: { weather }, openMeteoMarine: { weather } });
  const { useUserRoutes } = await import('../../planning/routes/useUserRoutes');
  const { useClosedStretches } = await import('../../planning/passage/useClosedLegs');
  const { reasonsAgainst } = await import('../../routing/reasonsAgainst');
  const { passageNow } = await import('./checkPassageAhead');
  const route = useUserRoutes.getState().importRoute('Off Ushant', [
    { id: '1', lat: 48.2, lng: -5.8 },
    { id: '2', lat: 48.1, lng: -5.9 },
  ]);
  useUserRoutes.getState().setActiveRouteId(route);
  setTimeout(() => useClosedStretches.setState({ closedOn: () => [] }), 6000);
  const judged = (await passageNow())?.judged;
  expect(judged?.verdict).toMatch(/^(GO|CAUTION)$/);
  expect(judged && reasonsAgainst(judged)).not.toContain('legsUnchecked');
});
