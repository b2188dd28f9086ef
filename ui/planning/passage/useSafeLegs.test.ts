import { afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { ensureLandLoaded } from '../../geo/land/loadLand';
import { useUserRoutes } from '../routes/useUserRoutes';
import { leadRouteRoundLand } from './leadRouteRoundLand';
import { sailedLegNm, useSafeLegs } from './useSafeLegs';

/** A short leg along the coast, one across the Pointe du Raz, and one to a place inland. */
const route = [
  { lat: 48.15, lng: -4.6 },
  { lat: 48.15, lng: -4.63 },
  { lat: 47.95, lng: -4.55 },
  { lat: 45, lng: 3 },
];

beforeAll(ensureLandLoaded);
beforeEach(() => {
  useSafeLegs.setState({ enabled: true });
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
});
afterEach(() => {
  useSafeLegs.getState().setRoute([]);
  vi.useRealTimers();
});

const legs = () => useSafeLegs.getState().safeLegs;
const statuses = () => legs().map(({ status }) => status);
const computed = () => vi.waitFor(() => expect(useSafeLegs.getState().isComputing).toBe(false));

test('legs are routed half a second after the last change, and only a way by water counts as success', async () => {
  const { setRoute } = useSafeLegs.getState();
  setRoute(route.slice(0, 2));
  vi.advanceTimersByTime(400);
  setRoute(route);
  vi.advanceTimersByTime(400);
  expect(legs()).toEqual([]);
  vi.advanceTimersByTime(100);
  expect(statuses()).toEqual(['fallback', 'computing', 'computing']); // the first leg is too short to be routed

  await computed();
  expect(statuses()).toEqual(['fallback', 'success', 'error']);
  const [shortLeg, ledRound, inland] = legs();
  expect(shortLeg?.points).toEqual([]);
  expect(ledRound?.safeDistanceNm).toBeGreaterThan(ledRound?.directDistanceNm ?? 0);
  expect(ledRound?.points[0]).toEqual(route[1]);
  expect(inland?.safeDistanceNm).toBe(inland?.directDistanceNm);

  const [, from, to] = route;
  if (from && to) expect(sailedLegNm(from, to, ledRound)).toBe(ledRound?.safeDistanceNm);
  // The way no longer fits a leg that was moved, so its direct distance counts.
  const changedLegNm = sailedLegNm({ lat: 48, lng: -5 }, { lat: 47, lng: -5 }, ledRound);
  expect(changedLegNm).toBeCloseTo(60, 0);
});

test('the result for an earlier route is dropped', async () => {
  const { setRoute, recompute } = useSafeLegs.getState();
  setRoute(route);
  recompute();
  expect(statuses()).toHaveLength(3);
  setRoute(route.slice(1, 3));
  recompute();
  await computed();
  expect(statuses()).toEqual(['success']);
});

test('each route remembers whether it is led round land', () => {
  const { createRoute, setActiveRouteId } = useUserRoutes.getState();
  const unsubscribe = leadRouteRoundLand();
  const first = createRoute('First');
  const second = createRoute('Second');
  const isLedRound = (id: string) => {
    setActiveRouteId(id);
    return useSafeLegs.getState().enabled;
  };
  expect(isLedRound(first)).toBe(false);
  useSafeLegs.getState().toggle();
  expect([isLedRound(second), isLedRound(first)]).toEqual([false, true]);
  unsubscribe();
});

test('when routing round land is switched off, the safe legs are removed and none are computed', async () => {
  const { setRoute, recompute, toggle } = useSafeLegs.getState();
  setRoute(route);
  recompute();
  toggle();
  expect(useSafeLegs.getState()).toMatchObject({ safeLegs: [], isComputing: false });
  recompute();
  vi.advanceTimersByTime(1000);
  expect(legs()).toEqual([]);
});
