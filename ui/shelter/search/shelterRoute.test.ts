import { afterEach, expect, test, vi } from 'vitest';
import { tellBreakwater } from '../../geo/ways/lateDangerForTests';
import { wayToHarbour } from '../../harbours/nearWay/wayToHarbour';
import { useClosedStretches, watchClosedStretches } from '../../planning/passage/useClosedLegs';
import { activeCalculatedRoute, activeRoute, useUserRoutes } from '../../planning/routes/useUserRoutes';
import { followShelters } from './followShelters';
import { goToShelter, isShelterRoute, leadShelterRouteAgain } from './shelterRoute';
import type { ShelterCandidate } from './shelters';

const BOAT = { lat: 49.86, lng: -1.6 };
const CHERBOURG = { id: 'cherbourg', name: 'Cherbourg', kind: 'port', lat: 49.6461, lng: -1.6206 };

const stops = [watchClosedStretches(), followShelters()];
afterEach(() => {
  for (const stop of stops) stop();
});

const activeWaypoints = () => activeRoute(useUserRoutes.getState())?.waypoints ?? [];
const activeNm = () => activeCalculatedRoute(useUserRoutes.getState())?.totalDistanceNm;

test('a route to a shelter is led round a breakwater that the map tells later, until the sailor changes it', async () => {
  const way = await wayToHarbour(CHERBOURG, BOAT);
  const candidate = { ...CHERBOURG, ...way } as ShelterCandidate;
  goToShelter(candidate);
  expect(activeNm()).toBeLessThan(14);
  tellBreakwater({ lat: 49.8, lng: -1.68 }, { lat: 49.8, lng: -1.52 });
  await useClosedStretches.getState().update();
  await vi.waitFor(() => expect(activeNm()).toBeGreaterThan(15));
  expect(isShelterRoute(activeRoute(useUserRoutes.getState()), candidate)).toBe(true);

  const [, corner] = activeWaypoints();
  const { activeRouteId, moveWaypoint } = useUserRoutes.getState();
  moveWaypoint(activeRouteId ?? '', corner?.id ?? '', 49.78, -1.45);
  const changed = activeWaypoints();
  tellBreakwater({ lat: 49.74, lng: -1.6 }, { lat: 49.74, lng: -1.4 });
  await useClosedStretches.getState().update();
  await leadShelterRouteAgain();
  expect(activeWaypoints()).toBe(changed);
});
