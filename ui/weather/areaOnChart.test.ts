import { afterEach, expect, test, vi } from 'vitest';
import { useChartPlace } from '../core/session/useChartPlace';
import { stubStorage } from '../core/store/storageForTests';
import { useUserRoutes } from '../planning/routes/useUserRoutes';
import { isOutOfView, showsPartOf, showWeatherOfNewPassage } from './areaOnChart';
import { useForecastView } from './chart/useForecastView';

afterEach(() => void vi.useRealTimers());

const biscay = { south: 43, west: -12, north: 48, east: -3 };
const fiji = { south: -20, west: 175, north: -15, east: 185 };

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
  const stop = showWeatherOfNewPassage();
  const waypoints = [-8.5, lng].map((at, i) => ({ id: `w${i}`, lat: 45.5, lng: at, name: '' }));
  useUserRoutes.getState().importRoute('New', waypoints);
  await vi.advanceTimersByTimeAsync(2000);
  vi.useRealTimers();
  const area = () => useForecastView.getState().area;
  if (isKept) expect(area()).toBe(biscay);
  else await vi.waitFor(() => expect(area()?.west).toBeLessThan(-13));
  stop();
  useUserRoutes.getState().setActiveRouteId(null);
});

test('the forecast for a new route of a day is fine enough for the chart that shows the whole route', async () => {
  stubStorage();
  vi.useFakeTimers();
  useForecastView.getState().setArea(biscay, 'chart');
  const center = { lat: 50.8, lng: -1.7 };
  const view = { south: 50.5, west: -2.3, north: 51.1, east: -1.1 };
  useChartPlace.setState({ center, view });
  const stop = showWeatherOfNewPassage();
  const southamptonToPoole = [
    { id: 'a', lat: 50.896, lng: -1.395 },
    { id: 'b', lat: 50.712, lng: -1.985 },
  ];
  useUserRoutes.getState().importRoute('A day', southamptonToPoole);
  await vi.advanceTimersByTimeAsync(2000);
  vi.useRealTimers();
  await vi.waitFor(() => expect(useForecastView.getState().areaSource).toBe('route'), 20_000);
  const { area } = useForecastView.getState();
  expect(area && isOutOfView(area, { center, view })).toBe(false);
  stop();
  useUserRoutes.getState().setActiveRouteId(null);
});
