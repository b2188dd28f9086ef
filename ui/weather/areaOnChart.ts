import {
  type Box,
  boxAround,
  boxContains,
  chartLine,
  type LatLng,
  shiftsIntoView,
} from '../../common/sphere';
import { type ChartPlace, useChartPlace } from '../core/session/useChartPlace';
import { useShown } from '../core/session/useShown';
import { activeRoute, useUserRoutes } from '../planning/routes/useUserRoutes';
import { type AreaUse, useForecastView } from './chart/useForecastView';
import { areaOfRoute } from './useRouteArea';

/**
 * Least share of a forecast's shorter side that the chart must show. A forecast has at least eight steps across that side, so
 * with less hardly two points are in view.
 */
const MIN_VISIBLE_SHARE = 1 / 4;

const isTooWide = (area: Box, view: Box) =>
  view.north - view.south < MIN_VISIBLE_SHARE * Math.min(area.north - area.south, area.east - area.west);

/** Whether a forecast is of little use for the visible chart: its centre lies outside the area, or it is zoomed in too far. */
export const isOutOfView = (area: Box, { center, view }: Pick<ChartPlace, 'center' | 'view'>) =>
  !boxContains(area, center.lat, center.lng) || (view !== null && isTooWide(area, view));

/** Whether two boxes overlap. Their longitudes may lie a full turn apart. */
const overlaps = (view: Box, { south, west, north, east }: Box) =>
  south <= view.north && north >= view.south && shiftsIntoView(view, west, east).length > 0;

/** Whether part of a line is visible on the chart. */
export function showsPartOf(view: Box, path: readonly LatLng[]): boolean {
  const line = chartLine(path);
  return line.some((to, i) => overlaps(view, boxAround([line[i - 1] ?? to, to]) as Box));
}

/** Fetches the forecast for the visible area. When the chart moves it isn't fetched again: an area costs many requests. */
export function loadVisibleArea(use?: AreaUse) {
  const { view } = useChartPlace.getState();
  if (view) useForecastView.getState().setArea(view, 'chart', use);
}

/**
 * Chooses another area for the forecast if its present area isn't visible: the surroundings of the active route if part of the
 * route is visible, else the visible chart.
 */
export async function showWeatherInSight(signal: AbortSignal): Promise<void> {
  const { view } = useChartPlace.getState();
  const { area, drawingArea } = useForecastView.getState();
  if (!view || drawingArea || (area && overlaps(view, area) && !isTooWide(area, view))) return;
  const { waypoints = [] } = activeRoute(useUserRoutes.getState()) ?? {};
  const routeArea =
    waypoints.length > 1 && showsPartOf(view, waypoints) && (await areaOfRoute(waypoints, signal));
  const isChangedMeanwhile = useForecastView.getState().area !== area || useShown.getState().steps !== null;
  if (signal.aborted || isChangedMeanwhile) return;
  if (routeArea) useForecastView.getState().setArea(routeArea, 'route');
  else loadVisibleArea();
}
