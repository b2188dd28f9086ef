import { afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { ensureLandLoaded } from '../../geo/land/loadLand';
import { useUserRoutes } from '../routes/useUserRoutes';
import { leadRouteRoundLand } from './leadRouteRoundLand';
import { sailedLegNm, useSafeLegs } from './useSafeLegs';

const at = (lat: number, lng: number) => ({ lat, lng });

/** Two miles along the coast, then round the Pointe du Raz, then over land that no water leads through. */
const route = [at(48.15, -4.6), at(48.15, -4.63), at(47.95, -4.55), at(45, 3)];

beforeAll(ensureLandLoaded);
beforeEach(() => {
  useSafeLegs.setState({ enabled: true });
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
});
afterEach(() => {
  useSafeLegs.getState().follow([]);
  vi.useRealTimers();
});

const legs = () => useSafeLegs.getState().safeLegs;
const statuses = () => legs().map(({ status }) => status);
const isDone = () => vi.waitFor(() => expect(useSafeLegs.getState().isComputing).toBe(false));

test('legs are routed half a second after the last change, and only a way by water is safe', async () => {
  const { follow } = useSafeLegs.getState();
  follow(route.slice(0, 2));
  vi.advanceTimersByTime(400);
  follow(route);
  vi.advanceTimersByTime(400);
  expect(legs()).toEqual([]);
  vi.advanceTimersByTime(100);
  expect(statuses()).toEqual(['fallback', 'computing', 'computing']);

  await isDone();
  expect(statuses()).toEqual(['fallback', 'success', 'error']);
  const [short, round, none] = legs();
  expect(short?.points).toEqual([]);
  expect(round?.safeDistanceNm).toBeGreaterThan(round?.directDistanceNm ?? 0);
  expect(round?.points[0]).toEqual(route[1]);
  expect(none?.safeDistanceNm).toBe(none?.directDistanceNm);

  expect(sailedLegNm(at(48.15, -4.63), at(47.95, -4.55), round)).toBe(round?.safeDistanceNm);
  const changed = sailedLegNm(at(48, -5), at(47, -5), round);
  expect(changed).toBeCloseTo(60, 0);
});

test('a run that a change has overtaken shows nothing', async () => {
  const { follow, recompute } = useSafeLegs.getState();
  follow(route);
  recompute();
  expect(statuses()).toHaveLength(3);
  follow(route.slice(1, 3));
  recompute();
  await isDone();
  expect(statuses()).toEqual(['success']);
});

test('each route keeps whether it is led round land', () => {
  const { createRoute, setActiveRouteId } = useUserRoutes.getState();
  const stop = leadRouteRoundLand();
  const [led, drawn] = ['Led', 'As drawn'].map((name) => createRoute(name)) as [string, string];
  const isLed = (id: string) => {
    setActiveRouteId(id);
    return useSafeLegs.getState().enabled;
  };
  expect(isLed(led)).toBe(false);
  useSafeLegs.getState().toggle();
  expect([isLed(drawn), isLed(led)]).toEqual([false, true]);
  stop();
});

test('switched off, there are no legs and nothing is worked out', async () => {
  const { follow, recompute, toggle } = useSafeLegs.getState();
  follow(route);
  recompute();
  toggle();
  expect(useSafeLegs.getState()).toMatchObject({ safeLegs: [], isComputing: false });
  recompute();
  vi.advanceTimersByTime(1000);
  expect(legs()).toEqual([]);
});
