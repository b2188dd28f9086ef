import { expect, test, vi } from 'vitest';
import { stubStorage } from '../../core/store/storageForTests';
import { useUserRoutes } from '../routes/useUserRoutes';
import { landOnRoute } from './useLandLegs';
import { leadOtherRoutesRoundLand, useWaysOfRoutes, waysOfInactive } from './useWaysOfRoutes';

test('a route that is led round land keeps its way and its length when another route becomes active', async () => {
  stubStorage();
  const acrossPointeDuRaz = () => [
    { id: 'a', lat: 48.15, lng: -4.63 },
    { id: 'b', lat: 47.95, lng: -4.55 },
  ];
  const { importRoute, setActiveRouteId, planPassage } = useUserRoutes.getState();
  importRoute('Not led round', acrossPointeDuRaz());
  setActiveRouteId(importRoute('Led round', acrossPointeDuRaz()));
  planPassage({ isLedRoundLand: true });
  const stop = leadOtherRoutesRoundLand();
  setActiveRouteId(importRoute('Another', acrossPointeDuRaz()));

  const waysOf = (index: number) => {
    const route = useUserRoutes.getState().routes[index];
    return route && waysOfInactive(route, useWaysOfRoutes.getState().waysOf);
  };
  expect(waysOf(1)).toBeNull(); // not known yet: nothing is said about land
  await vi.waitFor(() => expect(waysOf(1)).toHaveLength(1), 20_000);
  const land = () => [{ from: 0.4, to: 0.6 }];
  const legsOverLand = (index: number) =>
    landOnRoute(acrossPointeDuRaz(), land, waysOf(index) ?? []).affected.length;
  expect([legsOverLand(0), legsOverLand(1)]).toEqual([1, 0]);
  const [way] = waysOf(1) ?? [];
  expect(way?.safeDistanceNm).toBeGreaterThan((way?.directDistanceNm ?? 0) + 1);
  stop();
});
