/*
 * Checks how the forecast's area follows the chart and the active route. The geometric checks are
 * called directly, while `showWeatherOfPassage` runs against the real stores of routes, forecast
 * and chart. The tests share these stores, so those that start the listener end by stopping it and
 * clearing the active route. They fake the clock for the listener's pause only, then wait in real
 * time for the area to be worked out.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { useChartPlace } from '../core/session/useChartPlace';
import { stubStorage } from '../core/store/storageForTests';
import { useUserRoutes } from '../planning/routes/useUserRoutes';
import { isOutOfView, showsPartOf, showWeatherOfPassage } from './areaOnChart';
import { useForecastView } from './chart/useForecastView';

// Also restores the clock when a test fails before it does so itself.
afterEach(() => void vi.useRealTimers());

const biscay = { south: 43, west: -12, north: 48, east: -3 };
/**
 * Its east of 185 means 175° W: a box across 180° keeps west below east by counting on.
 */
const fiji = { south: -20, west: 175, north: -15, east: 185 };

// In the second case the line is already north of 49° where it reaches 12° W, so it misses the
// view's corner at 48° N. One box around the whole route would overlap the view and give the wrong
// answer.
test.each([
  {
    why: 'crosses the view from north to south',
    view: biscay,
    path: [
      [49, -6],
      [42, -8],
    ],
    isSeen: true,
  },
  {
    why: 'passes beside the view, though its bounding box overlaps the view',
    view: biscay,
    path: [
      [47, -14],
      [58, -2],
    ],
    isSeen: false,
  },
  {
    why: 'crosses the view from west to east',
    view: biscay,
    path: [
      [45, -30],
      [45, 0],
    ],
    isSeen: true,
  },
  {
    why: 'lies east of 180°, as part of the view does',
    view: fiji,
    path: [
      [-18, -177],
      [-18, -170],
    ],
    isSeen: true,
  },
  {
    why: 'ends at 179° E, while the view begins at 179° W',
    view: { ...fiji, west: 181 },
    path: [
      [-18, 170],
      [-18, 179],
    ],
    isSeen: false,
  },
] as const)('a route that $why is visible: $isSeen', ({ view, path, isSeen }) => {
  expect(
    showsPartOf(
      view,
      path.map(([lat, lng]) => ({ lat, lng })),
    ),
  ).toBe(isSeen);
});

test.each([
  { where: 'within the forecast’s area', lng: -8, isKept: true },
  { where: 'that leaves the forecast’s area', lng: -13, isKept: false },
])('a new route $where keeps it on the chart: $isKept', async ({ lng, isKept }) => {
  stubStorage();
  vi.useFakeTimers();
  useForecastView.getState().setArea(biscay, 'chart');
  // Must come before the import, because the listener reacts to changes of the routes and not to a
  // route that is already there.
  const stop = showWeatherOfPassage();
  const waypoints = [-8.5, lng].map((at, i) => ({ id: `w${i}`, lat: 45.5, lng: at, name: '' }));
  useUserRoutes.getState().importRoute('New', waypoints);
  await vi.advanceTimersByTimeAsync(2000);
  vi.useRealTimers();
  const area = () => useForecastView.getState().area;
  // Compares identity, so an equal box selected anew would fail too. No wait is needed: `show`
  // returns before its first `await` when it keeps the area.
  if (isKept) expect(area()).toBe(biscay);
  else await vi.waitFor(() => expect(area()?.west).toBeLessThan(-13));
  stop();
  useUserRoutes.getState().setActiveRouteId(null);
});

// The forecast covers 2° × 2°, which is 4 square degrees. A view of 4° × 4° needs only 16 / 16 = 1
// of them, but one of 16° × 16° needs 256 / 16 = 16.
test.each([
  { zoomedOut: 'one step', halfDeg: 2, isOut: false },
  { zoomedOut: 'three steps', halfDeg: 8, isOut: true },
])('a chart that is zoomed out $zoomedOut shows too little of the forecast: $isOut', ({ halfDeg, isOut }) => {
  const around = (deg: number) => ({ south: 45 - deg, west: -7 - deg, north: 45 + deg, east: -7 + deg });
  expect(isOutOfView(around(1), { center: { lat: 45, lng: -7 }, view: around(halfDeg) })).toBe(isOut);
});

test('the forecast for a new route of a day is fine enough for the chart that shows the whole route', async () => {
  stubStorage();
  vi.useFakeTimers();
  useForecastView.getState().setArea(biscay, 'chart');
  const center = { lat: 50.8, lng: -1.7 };
  const view = { south: 50.5, west: -2.3, north: 51.1, east: -1.1 };
  useChartPlace.setState({ center, view });
  const stop = showWeatherOfPassage();
  const southamptonToPoole = [
    { id: 'a', lat: 50.896, lng: -1.395 },
    { id: 'b', lat: 50.712, lng: -1.985 },
  ];
  // The route spans 0.59°, a quarter of which is below the minimum margin, so 0.25° applies.
  // Without detours the area is then about 0.7° high, and the view's 0.6° is ample. A margin of 2°
  // would make it over 4° high and too wide for this view.
  useUserRoutes.getState().importRoute('A day', southamptonToPoole);
  await vi.advanceTimersByTimeAsync(2000);
  vi.useRealTimers();
  await vi.waitFor(() => expect(useForecastView.getState().areaSource).toBe('route'));
  const { area } = useForecastView.getState();
  // A missing area gives null here instead of false, and so fails as well.
  expect(area && isOutOfView(area, { center, view })).toBe(false);
  stop();
  useUserRoutes.getState().setActiveRouteId(null);
});

test('the forecast covers another route once the sailor chooses it, and the rest of a route once he has added that', async () => {
  stubStorage();
  const at = (lat: number, lng: number) => ({ id: `${lat} ${lng}`, lat, lng });
  const { importRoute, setActiveRouteId, addNamedWaypoint } = useUserRoutes.getState();
  const toFaial = importRoute('Azores', [at(38, -27), at(38.4, -28.5)]);
  // Imported last and therefore active, so that choosing the Azores route afterwards is a change.
  importRoute('Biscay', [at(45, -6), at(45, -7)]);
  useForecastView.getState().setArea(biscay, 'chart');
  const stop = showWeatherOfPassage();
  // The clock is faked before the change, since the listener sets its timer during it. The old
  // area is remembered to recognise its replacement.
  const areaAfter = async (change: () => void, pauseMs: number) => {
    const { area } = useForecastView.getState();
    vi.useFakeTimers();
    change();
    await vi.advanceTimersByTimeAsync(pauseMs);
    vi.useRealTimers();
    await vi.waitFor(() => expect(useForecastView.getState().area).not.toBe(area));
    return useForecastView.getState().area;
  };
  const chosen = await areaAfter(() => setActiveRouteId(toFaial), 2000);
  expect(chosen?.west).toBeLessThan(-28.5);
  // The route's id stays the same, so the longer pause applies. The new waypoint at 31° W lies
  // outside the area chosen before, which would otherwise be kept.
  const longer = await areaAfter(() => addNamedWaypoint('Flores', 39.4, -31), 6000);
  expect(longer).toMatchObject({ west: expect.closeTo(-31.9, 0), east: expect.closeTo(-26.1, 0) });
  stop();
  setActiveRouteId(null);
});
