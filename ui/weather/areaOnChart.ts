import {
  type Box,
  boxAround,
  boxContains,
  boxCovers,
  chartLine,
  type LatLng,
  shiftsIntoView,
} from '../../common/sphere';
import { onChangeOf } from '../core/kit/reportFaults';
import { useSearchDialog } from '../core/session/searchDialog';
import { type ChartPlace, useChartPlace } from '../core/session/useChartPlace';
import { useShown } from '../core/session/useShown';
import { activePassage, activeRoute, useUserRoutes } from '../planning/routes/useUserRoutes';
import { type AreaUse, useForecastView } from './chart/useForecastView';
import { pointsAroundLand } from './useRouteArea';

/**
 * Minimum height of the visible chart for a useful forecast, as a share of the forecast area's shorter side. A chart zoomed in
 * further can show too few of the forecast's points.
 */
const MIN_VISIBLE_SHARE = 1 / 4;

const isTooWide = (area: Box, view: Box) =>
  view.north - view.south < MIN_VISIBLE_SHARE * Math.min(area.north - area.south, area.east - area.west);

/** Minimum share of the visible chart that a useful forecast covers: two steps of the zoom farther out than one that fills it. */
const MIN_COVERED_SHARE = 1 / 16;

const sizeOf = ({ south, west, north, east }: Box) => (north - south) * (east - west);

const isTooSmall = (area: Box, view: Box) => sizeOf(area) < MIN_COVERED_SHARE * sizeOf(view);

/** Whether a forecast is of little use on the chart: the chart's centre is outside its area, or the zoom is too close or too far out. */
export const isOutOfView = (area: Box, { center, view }: Pick<ChartPlace, 'center' | 'view'>) =>
  !boxContains(area, center.lat, center.lng) ||
  (view !== null && (isTooWide(area, view) || isTooSmall(area, view)));

/** Whether two boxes overlap. Their longitudes may lie a full turn apart. */
const overlaps = (view: Box, { south, west, north, east }: Box) =>
  south <= view.north && north >= view.south && shiftsIntoView(view, west, east).length > 0;

/** Whether part of a line is visible on the chart. */
export function showsPartOf(view: Box, path: readonly LatLng[]): boolean {
  const line = chartLine(path);
  return line.some((to, i) => overlaps(view, boxAround([line[i - 1] ?? to, to]) as Box));
}

/**
 * Selects the visible part of the chart as the forecast's area, for which the public forecast is then fetched. With `use` "file"
 * nothing is fetched yet: the area is for a GRIB file that the sailor downloads. The area stays when the chart moves, because
 * each new one costs many requests.
 */
export function loadVisibleArea(use?: AreaUse) {
  const { view } = useChartPlace.getState();
  if (view) useForecastView.getState().setArea(view, 'chart', use);
}

/** A pause after which the weather of a route is fetched that was drawn or chosen. */
const NEW_ROUTE_PAUSE_MS = 2000;
/** The same where a route has grown out of the forecast's area. It is longer, so that not each of its waypoints costs an area. */
const LONGER_ROUTE_PAUSE_MS = 6000;

/**
 * The box around a route and its detours around land, for the forecast on the chart. The margin grows with the route, because a chart
 * that shows a whole short route is zoomed in too far for the points of a wide area.
 */
async function chartAreaOfRoute(waypoints: readonly LatLng[], signal: AbortSignal): Promise<Box | null> {
  const points = await pointsAroundLand(waypoints, signal);
  const box = boxAround(points);
  const sizeDeg = box ? Math.max(box.north - box.south, box.east - box.west) : 0;
  return boxAround(points, Math.min(2, Math.max(0.25, sizeDeg / 4)));
}

/**
 * Selects the surroundings of a passage as the forecast's area as soon as the sailor has drawn or chosen it, and again when it grows out of
 * the area. A zone that he has drawn himself stays, and so does an area that covers the passage, unless it is too wide for the chart's zoom
 * when the passage is new. Returns the clean-up.
 */
export function showWeatherOfPassage(): () => void {
  let isNew = false;
  let timer: ReturnType<typeof setTimeout> | undefined;
  let abort = new AbortController();
  const show = async () => {
    const { area, areaSource, areaUse, drawingArea, setArea } = useForecastView.getState();
    const passage = activePassage(useUserRoutes.getState());
    const route = passage && boxAround(passage.waypoints);
    const wasNew = isNew;
    isNew = false;
    if (!passage || !route || drawingArea || useShown.getState().steps !== null) return;
    if (area) {
      const { view } = useChartPlace.getState();
      const isTooCoarse = wasNew && view !== null && isTooWide(area, view);
      const isChosen = areaSource === 'zone' || (areaUse === 'file' && !wasNew);
      if (isChosen || (areaUse === 'forecast' && boxCovers(area, route) && !isTooCoarse)) return;
    }
    const { signal } = abort;
    const routeArea = await chartAreaOfRoute(passage.waypoints, signal).catch(() => null); // aborted
    if (routeArea && !signal.aborted) setArea(routeArea, 'route');
  };
  const unsubscribe = onChangeOf(useUserRoutes, (now, before) => {
    const passage = activePassage(now);
    if (passage === activePassage(before)) return;
    const isOther = activePassage(before) === null || now.activeRouteId !== before.activeRouteId;
    isNew = passage !== null && (isNew || isOther);
    clearTimeout(timer);
    abort.abort();
    abort = new AbortController();
    if (passage) timer = setTimeout(show, isNew ? NEW_ROUTE_PAUSE_MS : LONGER_ROUTE_PAUSE_MS);
  });
  return () => {
    unsubscribe();
    clearTimeout(timer);
    abort.abort();
  };
}

/** Time for which the chart must lie still at a harbour before its weather is fetched. */
const ARRIVAL_MS = 1000;

/**
 * Selects the surroundings of a harbour that the sailor has found by name, once the chart shows it. An area along the route or a
 * drawn zone stays, and so does one that shows the harbour well. Returns the clean-up.
 */
export function showWeatherOfFoundHarbour(): () => void {
  let wanted: LatLng | null = null;
  let timer: ReturnType<typeof setTimeout> | undefined;
  const show = () => {
    const { view } = useChartPlace.getState();
    const isThere = wanted && view && boxContains(view, wanted.lat, wanted.lng);
    wanted = null;
    const { area, areaSource, drawingArea } = useForecastView.getState();
    const isAlongRoute = areaSource === 'route' && activePassage(useUserRoutes.getState()) !== null;
    const isKept =
      area !== null &&
      (isAlongRoute || areaSource === 'zone' || !isOutOfView(area, useChartPlace.getState()));
    if (isThere && !isKept && !drawingArea && useShown.getState().steps === null) loadVisibleArea();
  };
  const wait = () => {
    clearTimeout(timer);
    if (wanted) timer = setTimeout(show, ARRIVAL_MS);
  };
  const unsubscribes = [
    onChangeOf(useSearchDialog, ({ found }, before) => {
      if (found === before.found) return;
      wanted = found;
      wait();
    }),
    onChangeOf(useChartPlace, wait),
  ];
  return () => {
    for (const unsubscribe of unsubscribes) unsubscribe();
    clearTimeout(timer);
  };
}

/**
 * Chooses another area for the forecast if its present one isn't visible or is too wide for the chart's zoom: the surroundings of
 * the active route if part of the route is visible, else the visible chart.
 */
export async function showWeatherInSight(signal: AbortSignal): Promise<void> {
  const { view } = useChartPlace.getState();
  const { area, drawingArea } = useForecastView.getState();
  if (!view || drawingArea || (area && overlaps(view, area) && !isTooWide(area, view))) return;
  const { waypoints = [] } = activeRoute(useUserRoutes.getState()) ?? {};
  const routeArea =
    waypoints.length > 1 && showsPartOf(view, waypoints) && (await chartAreaOfRoute(waypoints, signal));
  const isChangedMeanwhile = useForecastView.getState().area !== area || useShown.getState().steps !== null;
  if (signal.aborted || isChangedMeanwhile) return;
  if (routeArea) useForecastView.getState().setArea(routeArea, 'route');
  else loadVisibleArea();
}
