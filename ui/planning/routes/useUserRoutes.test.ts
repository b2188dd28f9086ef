import { beforeEach, describe, expect, test, vi } from 'vitest';
import { stubStorage } from '../../core/store/storageForTests';

let storage: Map<string, string>;

/** Loads the modules anew, as at a start of the program with the current storage. */
async function start() {
  vi.resetModules();
  const planning = await import('./useUserRoutes');
  const { useProblems } = await import('../../core/store/problems');
  return {
    ...planning,
    api: planning.useUserRoutes.getState,
    problems: () => useProblems.getState().problems,
  };
}

/** The pending requests to the geocoder. A test answers each when it needs to. */
let requests: { address: string; answer: (place: object) => void }[] = [];
const requestFor = (position: string) => requests.find(({ address }) => address.includes(position));

beforeEach(async () => {
  await vi.dynamicImportSettled(); // an earlier test could still send requests to this one's geocoder
  storage = stubStorage();
  requests = [];
  const fetchStub = (address: string) =>
    new Promise((resolve) => {
      requests.push({ address, answer: (place) => resolve(Response.json(place)) });
    });
  vi.stubGlobal('fetch', fetchStub);
});

const brest = { id: 'wp-1', lat: 48.38, lng: -4.49 };
const route = (id: string, more: object = {}) => ({
  id,
  name: id,
  color: '#34d399',
  waypoints: [brest],
  createdAt: '',
  visible: true,
  ...more,
});

describe('at start', () => {
  test('the routes and the active one are restored', async () => {
    const before = await start();
    const id = before.api().createRoute('Biscay');
    before.api().addWaypoint(47, -8);
    before.api().addWaypoint(44, -9);
    before.api().addNamedWaypoint('A Coruña', 43.37, -8.4);
    const after = await start();
    expect(after.api().routes).toEqual(before.api().routes);
    expect(after.activeRoute(after.api())).toMatchObject({ id, name: 'Biscay' });
    expect(after.activeRoute(after.api())?.waypoints.map((w) => w.name)).toEqual([
      undefined,
      undefined,
      'A Coruña',
    ]);
  });

  test('the single route of the first versions is migrated once', async () => {
    storage.set('brivanta-waypoints', JSON.stringify([brest, { ...brest, id: 'wp-2', name: 'Roscoff' }]));
    const first = await start();
    expect(first.api()).toMatchObject({
      routes: [{ name: 'Route 1', color: '#f59e0b' }],
      activeRouteId: null,
    });
    expect(first.api().routes[0]?.waypoints).toHaveLength(2);
    first.api().deleteRoute(first.api().routes[0]?.id ?? '');
    expect((await start()).api().routes).toEqual([]);
  });

  test('the marks of a route computed by an earlier version lose their wrong numbers, but no other names', async () => {
    const marks = [
      ['wp-9-0', 'Departure'],
      ['iso-9-1', 'WPT 1'],
      ['iso-9-2', 'WPT 7'],
      ['wp-gpx-9-3', 'WPT 3'],
    ].map(([id, name]) => ({ ...brest, id, name }));
    storage.set('brivanta-saved-routes', JSON.stringify([route('r-1', { waypoints: marks })]));
    const names = (await start()).api().routes[0]?.waypoints.map(({ name }) => name);
    expect(names).toEqual(['Departure', undefined, 'WPT 7', 'WPT 3']);
  });

  test.each([
    { stored: '{"routes":1}', validIds: [] },
    { stored: '[{"id":"r-1"', validIds: [] },
    { stored: JSON.stringify([route('r-1', { waypoints: [{ id: 'w', lat: 1000, lng: 0 }] })]), validIds: [] },
    { stored: JSON.stringify([null, route('r-1'), route('r-2', { waypoints: [{ id: 'w', lat: null }] })]), validIds: ['r-1'] }, // biome-ignore format: a row
  ])(
    'invalid routes are left out, and a copy of the stored text is kept: $stored',
    async ({ stored, validIds }) => {
      storage.set('brivanta-saved-routes', stored);
      const { api, problems } = await start();
      expect(api().routes.map(({ id }) => id)).toEqual(validIds);
      api().createRoute();
      expect([...storage.values()]).toContain(stored);
      expect(problems()).toHaveLength(1);
    },
  );

  test('only routes that a simulation made are deleted', async () => {
    const simulated = route('r-1', { name: 'Sim: storm', waypoints: [{ ...brest, id: 'sim-wp-0-1' }] });
    const named = [route('r-2', { name: 'Sim: race' }), route('r-3', { name: 'Sim: later', waypoints: [] })];
    storage.set('brivanta-saved-routes', JSON.stringify([simulated, ...named]));
    storage.set('brivanta-active-route', 'r-1');
    const { api } = await start();
    expect(api().routes.map(({ id }) => id)).toEqual(['r-2', 'r-3']);
    expect(storage.has('brivanta-active-route')).toBe(false);
  });
});

test('a route that can’t be stored stays in use, and the problem is reported', async () => {
  const { api, problems } = await start();
  stubStorage({ full: true });
  api().createRoute('Azores');
  expect(api().routes).toHaveLength(1);
  expect(problems().map(({ id }) => id)).toContain('storage');
});

test('routes and waypoints created in the same millisecond have different ids', async () => {
  vi.useFakeTimers({ now: 1000 });
  const { api } = await start();
  const ids = [api().createRoute(), api().createRoute()];
  for (const lng of [1, 2]) api().addWaypoint(0, lng, ids[0]);
  vi.useRealTimers();
  expect(ids).toEqual(['r-1000', 'r-1001']);
  expect(api().routes[0]?.waypoints.map(({ id }) => id)).toEqual(['wp-1000', 'wp-1001']);
  api().removeWaypoint('r-1000', 'wp-1000');
  expect(api().routes[0]?.waypoints).toMatchObject([{ lng: 2 }]);
});

test('the routes of a file are added by one change, which is stored once, and the first of them is active', async () => {
  const { api, useUserRoutes } = await start();
  api().createRoute('Mine');
  const changes: number[] = [];
  useUserRoutes.subscribe(({ routes }) => changes.push(routes.length));
  api().importRoutes(['Out', 'Home', 'Back'].map((name) => ({ name, waypoints: [brest] })));
  expect(changes).toEqual([4]);
  expect(new Set(api().routes.map(({ id }) => id)).size).toBe(4);
  expect(api().activeRouteId).toBe(api().routes[1]?.id);
});

test('from the eleventh route on the colours repeat', async () => {
  const { api } = await start();
  for (let i = 0; i < 12; i++) api().createRoute();
  const colors = api().routes.map((r) => r.color);
  expect(new Set(colors.slice(0, 10)).size).toBe(10);
  expect(colors.slice(10)).toEqual(colors.slice(0, 2));
});

test.each([
  [0, 2, 'BCAD'],
  [3, 1, 'ADBC'],
  [5, 0, 'ABCD'], // there is no such waypoint
  [0, 4, 'ABCD'], // the last index is 3
])('moving the waypoint at index %d to %d gives %s', async (from, to, order) => {
  const { api, activeRoute } = await start();
  for (const name of 'ABCD') api().addNamedWaypoint(name, 0, 0);
  api().reorderWaypoints(api().activeRouteId ?? '', from, to);
  expect(
    activeRoute(api())
      ?.waypoints.map((w) => w.name)
      .join(''),
  ).toBe(order);
});

test('a waypoint dragged over the date line keeps its name, and its leg is measured across the line', async () => {
  const { api, activeRoute, activeCalculatedRoute } = await start();
  api().addNamedWaypoint('Suva', 0, 179);
  api().addNamedWaypoint('Apia', 0, 170);
  const { id = '', waypoints = [] } = activeRoute(api()) ?? {};
  api().moveWaypoint(id, waypoints[1]?.id ?? '', 0, 181);
  expect(activeRoute(api())?.waypoints[1]).toMatchObject({ name: 'Apia', lng: -179 });
  expect(activeCalculatedRoute(api())?.totalDistanceNm).toBeCloseTo(120.1, 1);
});

test('clearing the active route keeps it active, deleting it leaves none active', async () => {
  const { api, activeRoute, activeCalculatedRoute } = await start();
  api().addSeaSeekWaypoint({ id: 'ss-7', name: 'Camaret', lat: 48.28, lng: -4.59 });
  expect(activeRoute(api())).toMatchObject({ name: 'Camaret', waypoints: [{ seaSeekPoiId: 'ss-7' }] });
  api().clearActiveRoute();
  expect(activeCalculatedRoute(api())).toEqual({ waypoints: [], totalDistanceNm: 0 });
  api().deleteRoute(api().activeRouteId ?? '');
  expect(activeRoute(api())).toBeNull();
  expect(storage.has('brivanta-active-route')).toBe(false);
});

test('undo restores deletions at their old index, the latest first, and keeps later changes', async () => {
  storage.set('brivanta-saved-routes', JSON.stringify([route('r-1'), route('r-2'), route('r-3')]));
  storage.set('brivanta-active-route', 'r-2');
  const { api, activeRoute } = await start();
  const { undoLast } = await import('../../core/kit/undo');
  const names = () => activeRoute(api())?.waypoints.map((w) => w.name);
  for (const name of 'ABC') api().addNamedWaypoint(name, 0, 0);
  api().removeWaypoint('r-2', activeRoute(api())?.waypoints[2]?.id ?? '');
  api().clearActiveRoute();
  api().addNamedWaypoint('D', 0, 0);
  api().deleteRoute('r-2');
  api().renameRoute('r-3', 'Later');
  undoLast();
  expect(api().routes.map(({ name }) => name)).toEqual(['r-1', 'r-2', 'Later']);
  expect(names()).toEqual(['D']);
  undoLast();
  expect(names()).toEqual([undefined, 'A', 'C', 'D']);
  undoLast();
  expect(names()).toEqual([undefined, 'A', 'B', 'C', 'D']);
  expect(undoLast()).toBe(false);
});

test('a clicked waypoint is named after its place, unless the sailor has named it meanwhile', async () => {
  const { api, activeRoute } = await start();
  const names = () => activeRoute(api())?.waypoints.map((w) => w.name);
  await api().nameWaypoints(); // loads the land and the passage points
  api().addWaypoint(12.51, 45.01); // on a passage point, so without a request
  api().addWaypoint(47.1, -2.1);
  await vi.waitFor(() => expect(requestFor('lat=47.1&lon=-2.1')).toBeDefined());
  expect(requestFor('lat=12.5')).toBeUndefined();
  requestFor('lat=47.1&lon=-2.1')?.answer({ address: { town: 'Pornic', country: 'France' } });
  await vi.waitFor(() => expect(names()).toEqual(['Gulf of Aden', 'Pornic, France']));

  vi.useFakeTimers();
  api().addWaypoint(46.7, -2.35);
  await vi.advanceTimersByTimeAsync(1000);
  const { id = '', waypoints = [] } = activeRoute(api()) ?? {};
  api().renameWaypoint(id, waypoints[2]?.id ?? '', 'Fuel');
  requestFor('lat=46.7')?.answer({ address: { country: 'France' } });
  await vi.advanceTimersByTimeAsync(1000);
  vi.useRealTimers();
  expect(names()).toEqual(['Gulf of Aden', 'Pornic, France', 'Fuel']);
});

test('at the start, clicked waypoints without a name are named, except on the high seas', async () => {
  const unnamed = [{ id: 'wp-1', lat: 40, lng: -30 }, { id: 'wp-2', lat: 47.1, lng: -2.2 }]; // biome-ignore format: a row
  storage.set(
    'brivanta-saved-routes',
    JSON.stringify([
      route('r-1', {
        // The last one comes from a shared route, not from a click.
        waypoints: [...unnamed, { ...brest, name: 'Brest' }, { id: 'wp-share-1-0', lat: 47.2, lng: -2.3 }],
      }),
    ]),
  );
  const { api } = await start();
  await api().nameWaypoints();
  await vi.waitFor(() => expect(requestFor('lat=47.1&lon=-2.2')).toBeDefined());
  expect(requestFor('lat=40&lon=-30')).toBeUndefined();
  expect(requestFor('lat=47.2')).toBeUndefined();
  requestFor('lat=47.1&lon=-2.2')?.answer({ address: { town: 'Pornic', country: 'France' } });
  await vi.waitFor(() => expect(api().routes[0]?.waypoints[1]?.name).toBe('Pornic, France'));
});

test.each([
  { change: 'a harbour put before the next one', edit: 'put X at 2', order: 'ABXCD', next: 'X' },
  { change: 'a harbour put behind her', edit: 'put X at 1', order: 'AXBCD', next: 'C' },
  { change: 'a harbour put behind the next one', edit: 'put X at 3', order: 'ABCXD', next: 'C' },
  { change: 'the last one moved before the next one', edit: 'move 3 to 2', order: 'ABDC', next: 'D' },
  { change: 'the next one moved to the end', edit: 'move 2 to 3', order: 'ABDC', next: 'D' },
  { change: 'one that she has passed moved to the end', edit: 'move 1 to 3', order: 'ACDB', next: 'C' },
  { change: 'two that she has passed swapped', edit: 'move 0 to 1', order: 'BACD', next: 'C' },
  { change: 'the next one deleted', edit: 'delete C', order: 'ABD', next: 'D' },
  { change: 'the next one deleted, and put back', edit: 'delete C, undo', order: 'ABCD', next: 'C' },
  { change: 'one that she has passed deleted, and put back', edit: 'delete B, undo', order: 'ABCD', next: 'C' },
  { change: 'all deleted, and put back', edit: 'delete ABCD, undo', order: 'ABCD', next: 'C' },
  { change: 'a harbour put before the one where she has arrived', isThere: true, edit: 'put X at 3', order: 'ABCXD', next: 'D' },
])('after $change the boat is heading for $next', async ({ isThere = false, edit, order, next }) => {
  const { api, activeRoute } = await start();
  const { undoLast } = await import('../../core/kit/undo');
  const id = api().importRoute('Cruise', [...'ABCD'].map((name) => ({ id: name, name, lat: 0, lng: 0 })));
  api().setProgress(id, { nextId: isThere ? 'D' : 'C', hasArrived: isThere });
  for (const [step = '', what = '', , to] of edit.split(', ').map((part) => part.split(' '))) {
    const waypoints = activeRoute(api())?.waypoints ?? [];
    if (step === 'put') api().replaceWaypoints(id, waypoints.toSpliced(Number(to), 0, { id: what, name: what, lat: 0, lng: 0 }));
    if (step === 'move') api().reorderWaypoints(id, Number(what), Number(to));
    if (step === 'delete') for (const name of what) api().removeWaypoint(id, name);
    if (step === 'undo') while (undoLast());
  }
  const { waypoints = [], progress } = activeRoute(api()) ?? {};
  expect([waypoints.map(({ name }) => name).join(''), progress]).toEqual([order, { nextId: next, hasArrived: isThere && next === 'D' }]);
}); // biome-ignore format: a table
