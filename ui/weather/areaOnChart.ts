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

/** A forecast has at least eight rows across its area. Where the chart shows less of it than this, hardly one is in sight. */
const LEAST_PART = 1 / 4;

const isTooWide = (area: Box, view: Box) =>
  view.north - view.south < LEAST_PART * Math.min(area.north - area.south, area.east - area.west);

/** Whether a forecast's area tells little of what the chart shows: its middle lies outside, or far too near. */
export const hasLeft = (area: Box, { center, view }: Pick<ChartPlace, 'center' | 'view'>) =>
  !boxContains(area, center.lat, center.lng) || (view !== null && isTooWide(area, view));

/** Whether two boxes have anything in common, wherever on the Earth their longitudes are counted from. */
const meet = (view: Box, { south, west, north, east }: Box) =>
  south <= view.north && north >= view.south && shiftsIntoView(view, west, east).length > 0;

/** Whether the chart shows some of a line. */
export function showsSome(view: Box, path: readonly LatLng[]): boolean {
  const line = chartLine(path);
  return line.some((to, i) => meet(view, boxAround([line[i - 1] ?? to, to]) as Box));
}

/** The forecast is fetched for all that the chart shows now. It doesn't follow the chart: an area costs many requests. */
export function loadHere(use?: AreaUse) {
  const { view } = useChartPlace.getState();
  if (view) useForecastView.getState().setArea(view, 'chart', use);
}

/**
 * Sees to it that there is a forecast where the chart looks: along the active route if some of it is in sight, else over
 * the chart. The area of before stays while it tells something of what is in sight.
 */
export async function showWeatherInSight(signal: AbortSignal): Promise<void> {
  const { view } = useChartPlace.getState();
  const { area, drawingArea } = useForecastView.getState();
  if (!view || drawingArea || (area && meet(view, area) && !isTooWide(area, view))) return;
  const { waypoints = [] } = activeRoute(useUserRoutes.getState()) ?? {};
  const around = waypoints.length > 1 && showsSome(view, waypoints) && (await areaOfRoute(waypoints, signal));
  const isChosen = useForecastView.getState().area !== area || useShown.getState().steps !== null;
  if (signal.aborted || isChosen) return; // by the sailor, meanwhile
  if (around) useForecastView.getState().setArea(around, 'route');
  else loadHere();
}
