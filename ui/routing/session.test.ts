import { expect, onTestFinished, test, vi } from 'vitest';
import { HOUR_MS } from '../../common/utcTime';
import { textsIn } from '../core/i18n/texts';
import { undoLast } from '../core/kit/undo';
import { routeName } from '../planning/routes/userRoute';
import { activeRoute, useUserRoutes } from '../planning/routes/useUserRoutes';
import type { IsochroneDepartureWindow, IsochroneResult } from './isochroneResult';
import { leaveThen } from './panel/takeOverPassage';
import { drawPlannedDepartures, syncRoutingWithActiveRoute } from './session';
import { useIsochroneRouting } from './useIsochroneRouting';

test('a compared departure becomes a route of its own with its stops, whose way the chart draws, and which another departure changes', async () => {
  const now = Date.UTC(2026, 11, 30, 6);
  vi.useFakeTimers({ toFake: ['Date'], now });
  onTestFinished(() => void vi.useRealTimers());
  const stops = [
    { id: 'wp-1', lat: 48.285, lng: -4.6, name: 'Camaret' },
    { id: 'wp-2', lat: 47.35, lng: -3.15, name: 'Belle-Île' },
    { id: 'wp-3', lat: 46.735, lng: -2.35, name: 'Yeu' },
  ];
  const departure = (hours: number) => {
    const time = now + hours * HOUR_MS;
    const places = [stops[0], { lat: 47.5, lng: -4 }, stops[1], stops[2]];
    const points = places.map((place, i) => ({
      lat: place?.lat,
      lng: place?.lng,
      time: time + 9 * i * HOUR_MS,
    }));
    const route = { points, waits: [] };
    return {
      departureTime: new Date(time),
      route,
      waypointIndices: [0, 2, 3],
    } as unknown as IsochroneDepartureWindow;
  };
  const [own, friday, saturday] = [departure(1 / 6), departure(60), departure(72)];
  const result = {
    config: own,
    optimizedRoute: own.route,
    departureWindows: [own, friday, saturday],
    computedAt: now,
    stops: stops.map(({ lat, lng }) => ({ lat, lng })),
  } as unknown as IsochroneResult;
  const unsubscribes = [syncRoutingWithActiveRoute(), drawPlannedDepartures()];
  const ownId = useUserRoutes.getState().importRoute('Camaret → Yeu', stops);
  useIsochroneRouting.getState().transferResult(ownId, result);
  const names = () => useUserRoutes.getState().routes.map((route) => routeName(route));
  const drawnWay = () => useIsochroneRouting.getState().lastResult?.optimizedRoute;

  await leaveThen(friday, result, textsIn('en'));
  expect(names()).toEqual(['Camaret → Yeu', 'Fri 18:00 · Camaret → Yeu']);
  const [start, corner, ...others] = activeRoute(useUserRoutes.getState())?.waypoints ?? [];
  expect([start, ...others]).toEqual(stops);
  expect(corner?.name).toBeUndefined();
  expect(drawnWay()).toBe(friday.route);

  const { planPassage, reverseRoute, activeRouteId: plannedId } = useUserRoutes.getState();
  planPassage({ departureMs: saturday.departureTime.getTime() });
  expect(drawnWay()).toBe(saturday.route);
  planPassage({ departureMs: friday.departureTime.getTime() + HOUR_MS });
  expect(drawnWay()).toBeUndefined();
  planPassage({ departureMs: friday.departureTime.getTime() });
  expect(drawnWay()).toBe(friday.route);

  await leaveThen(saturday, useIsochroneRouting.getState().result ?? result, textsIn('en'));
  expect(names()).toEqual(['Camaret → Yeu', 'Sat 06:00 · Camaret → Yeu']);
  expect(useUserRoutes.getState().activeRouteId).toBe(plannedId); // another window can have it open
  expect(activeRoute(useUserRoutes.getState())?.waypoints.at(-1)).toEqual(stops[2]);
  expect(drawnWay()).toBe(saturday.route);

  const { setProgress } = useUserRoutes.getState();
  const yeu = { lat: 46.735, lng: -2.35, seenMs: saturday.departureTime.getTime() + HOUR_MS };
  setProgress(plannedId ?? '', { nextId: 'wp-1', hasArrived: false, berth: yeu });
  expect(names()).toEqual(['Camaret → Yeu', 'Camaret → Yeu']); // she has come there with it
  setProgress(plannedId ?? '', undefined);

  undoLast();
  expect(activeRoute(useUserRoutes.getState())).toMatchObject({
    id: plannedId,
    plan: { departureMs: friday.departureTime.getTime() },
  });
  expect(drawnWay()).toBe(friday.route);
  undoLast();
  expect(names()).toEqual(['Camaret → Yeu']);
  expect(useUserRoutes.getState().activeRouteId).toBe(ownId);
  expect(drawnWay()).toBe(own.route);
  reverseRoute(ownId);
  expect(drawnWay()).toBeUndefined();
  reverseRoute(ownId);
  expect(drawnWay()).toBe(own.route);
  const endId = activeRoute(useUserRoutes.getState())?.waypoints.at(-1)?.id ?? '';
  setProgress(ownId, { nextId: endId, hasArrived: true });
  expect(drawnWay()).toBeUndefined();
  setProgress(ownId, undefined);
  const berth = { lat: 47.35, lng: -3.15, seenMs: 0 };
  setProgress(ownId, { nextId: endId, hasArrived: false, berth });
  expect(drawnWay()).toBe(own.route);
  planPassage({ departureMs: friday.departureTime.getTime() }); // from there, but this one leaves from Camaret
  expect(drawnWay()).toBeUndefined();
  for (const unsubscribe of unsubscribes) unsubscribe();
});

test.each([
  { berth: 'in a harbour of her route', start: 1, kept: ['Camaret', 'Audierne', undefined, 'Yeu'] },
  { berth: 'in a bay between two of them', start: { lat: 47.8, lng: -4.18 }, kept: ['Camaret', 'Audierne', 'Departure', undefined, 'Yeu'] },
])('a boat that lies $berth has the same route after "Leave then", with the harbours behind her', async ({ start, kept }) => {
  const waypoints = [
    { id: 'wp-1', lat: 48.285, lng: -4.6, name: 'Camaret' },
    { id: 'wp-2', lat: 48.01, lng: -4.54, name: 'Audierne' },
    { id: 'wp-3', lat: 47, lng: -4, name: 'Far out' },
    { id: 'wp-4', lat: 46.735, lng: -2.35, name: 'Yeu' },
  ];
  const { importRoute, setProgress } = useUserRoutes.getState();
  const id = importRoute('Cruise', waypoints);
  const { lat, lng } = (typeof start === 'number' ? waypoints[start] : start) ?? {};
  const berth = { lat: lat ?? 0, lng: lng ?? 0, seenMs: 0 };
  setProgress(id, { nextId: 'wp-3', hasArrived: false, berth });
  const places = [{ lat, lng }, { lat: 47.2, lng: -3.5 }, waypoints[3]];
  const points = places.map((place, i) => ({ lat: place?.lat, lng: place?.lng, time: HOUR_MS * (i + 1) }));
  const departure = { departureTime: new Date(HOUR_MS), route: { points, waits: [] }, waypointIndices: [0, 2] };
  const before = activeRoute(useUserRoutes.getState());
  const routeCount = useUserRoutes.getState().routes.length;

  await leaveThen(
    departure as unknown as IsochroneDepartureWindow,
    { stops: [places[0], places[2]] } as unknown as IsochroneResult,
    textsIn('en'),
  );
  const after = activeRoute(useUserRoutes.getState());
  expect(useUserRoutes.getState().routes).toHaveLength(routeCount);
  expect(after).toMatchObject({ id, plan: { departureMs: HOUR_MS } });
  expect(after?.waypoints.map(({ name }) => name)).toEqual(kept);
  const next = after?.waypoints[kept.indexOf(undefined)];
  expect(after?.progress).toEqual({ nextId: next?.id, hasArrived: false, berth });
  undoLast();
  expect(activeRoute(useUserRoutes.getState())).toEqual(before);
}); // biome-ignore format: a table
