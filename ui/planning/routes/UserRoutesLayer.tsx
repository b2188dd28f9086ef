/*
 * Turns the routes of the store into drawing data once and gives these to two painters on the
 * chart, one for the lines and one for waypoints, distances and warnings. Each painter is memoised
 * and made anew when its data change; the frame it draws in is passed to it with each call. The
 * painter of the marks remembers what it has painted, and hits, tooltips and clicks are looked up
 * there. The active route's waypoints also get a component of their own, through which they are
 * edited.
 */
import { useMemo, useRef } from 'react';
import { useMap } from 'react-leaflet';
import { useText } from '../../core/i18n/texts';
import { useChartCanvas } from '../../core/map/canvas/ChartCanvas';
import type { OccupiedSpace } from '../../core/map/canvas/chartText';
import { type Mark, marksAt } from '../../core/map/canvas/mark';
import type { Frame } from '../../core/map/canvas/mercator';
import { boxesAlong, paintLines } from '../../core/map/canvas/paintLines';
import { usePointed } from '../../core/map/canvas/usePointed';
import { escapeHtml } from '../../core/map/markup';
import { writeAmongOthers } from '../../core/map/places/sharedChart';
import { useSharedLayer } from '../../core/map/places/useSharedLayer';
import { useBoat } from '../../core/session/useBoat';
import { useForecastOnChart } from '../../core/session/useForecastOnChart';
import { legName } from '../passage/closedLegs';
import { crossedText } from '../passage/dangerTexts';
import { closedLegsOf, useClosedStretches } from '../passage/useClosedLegs';
import { useSafeLegs } from '../passage/useSafeLegs';
import { ActiveWaypoints } from './ActiveWaypoints';
import { MANY_ROUTES, paintRouteMarks, type RouteMark } from './paintRouteMarks';
import { type DrawnRoute, lineThrough, routeLines } from './routeLines';
import { legCheck } from './routeTexts';
import type { UserRoute } from './userRoute';
import { simulationRoutes, useUserRoutes, visibleRoutes } from './useUserRoutes';
import { waypointTooltip } from './waypointTooltip';

function useDrawnRoutes(): readonly DrawnRoute[] {
  const isSimulated = useBoat((s) => s.isSimulated);
  const routes = useUserRoutes(isSimulated ? simulationRoutes : visibleRoutes);
  const activeRouteId = useUserRoutes((s) => s.activeRouteId);
  // This function and `closedOn` are dependencies of the memo below, so the drawing data are
  // worked out again when a store puts a new function in place.
  const waysOf = useSafeLegs((s) => s.waysOf);
  const closedOn = useClosedStretches((s) => s.closedOn);
  const isThin = useForecastOnChart((s) => s.passage !== null); // so that the weather-routed passage stands out
  return useMemo(
    () =>
      routes.map((route) => {
        const isActive = route.id === activeRouteId;
        const ways = waysOf(route);
        const line = lineThrough(route.waypoints);
        // Until the ways round land are known, no leg counts as closed and `safeLegs` is empty.
        // The route is drawn all the same and gets its warnings later.
        const closedLegs = ways ? closedLegsOf(line, closedOn, ways).affected : [];
        return { route, line, isActive, safeLegs: ways ?? [], closedLegs, isThin };
      }),
    [routes, activeRouteId, waysOf, closedOn, isThin],
  );
}

/**
 * The visible routes on the chart; during a simulation only those with simulated waypoints. The waypoints of the active route
 * can be moved and removed.
 */
export function UserRoutesLayer() {
  const drawnRoutes = useDrawnRoutes();
  const active = drawnRoutes.find(({ isActive }) => isActive);
  return (
    <>
      <RouteLines drawnRoutes={drawnRoutes} />
      <RouteMarks drawnRoutes={drawnRoutes} />
      {active && <ActiveWaypoints route={active.route} />}
    </>
  );
}

interface DrawnRoutesProps {
  drawnRoutes: readonly DrawnRoute[];
}

function RouteLines({ drawnRoutes }: DrawnRoutesProps) {
  const painter = useMemo(() => {
    // `flatMap` builds a new array, so sorting it in place leaves `drawnRoutes` as it is. Up to
    // `MANY_ROUTES` the lines keep the order of the routes.
    const lines = drawnRoutes.flatMap(routeLines);
    // Those that look the same are painted together, and thin ones first, as within a route.
    if (drawnRoutes.length > MANY_ROUTES)
      lines.sort((a, b) => a.width - b.width || a.colour.localeCompare(b.colour));
    return {
      paint: (context: CanvasRenderingContext2D, frame: Frame) => paintLines(context, frame, lines),
    };
  }, [drawnRoutes]);
  useChartCanvas(painter, 'overlayPane');
  return null;
}

/** Waypoints, distances and warnings for closed legs. A click on a warning leads the route round land. */
function RouteMarks({ drawnRoutes }: DrawnRoutesProps) {
  const t = useText();
  const map = useMap();
  const layer = useSharedLayer('route');
  // A ref and not state, because it is written while painting, which must not cause another
  // render. It holds the marks of the latest painting, so hits match what is on the chart.
  const paintedMarks = useRef<readonly Mark<RouteMark>[]>([]);
  const painter = useMemo(
    () => ({
      paint(context: CanvasRenderingContext2D, frame: Frame) {
        // One set for all the routes of a frame, so that `boxesAlong` can take the earlier lines
        // into account. It starts empty with each painting, as positions change with the frame.
        const takenPlaces = new Set<number>();
        const lines = drawnRoutes.flatMap(({ line }) => boxesAlong(frame, line, takenPlaces));
        const write = (room: OccupiedSpace) => {
          paintedMarks.current = paintRouteMarks(context, frame, drawnRoutes, room);
        };
        return writeAmongOthers(map, layer, frame, [], write, lines);
      },
      // Has to look in the same marks with the same arguments as `find` below, so that a hit here
      // also gives a mark there.
      isHit: (x: number, y: number) => marksAt(paintedMarks.current, x, y, 0).length > 0,
    }),
    [drawnRoutes, map, layer],
  );
  const canvas = useChartCanvas(painter, 'markerPane');
  usePointed<RouteMark>(canvas, {
    find: (x, y) => marksAt(paintedMarks.current, x, y, 0)[0] ?? null,
    // A mark with an `index` is a waypoint, the others carry a closed leg. The sentence about the
    // leg is escaped because the tooltip is HTML.
    tooltipHtml: (mark) =>
      'index' in mark
        ? waypointTooltip(mark.route, mark.index, t)
        : `<b>${escapeHtml(t(legCheck.legCrosses, { leg: legName(mark.closedLeg), what: crossedText([mark.closedLeg], t) }))}</b><br>${t(legCheck.clickToLeadRound)}`,
    // Only warnings react to a click here. `item.route` is the drawn route, and its `route` is the
    // one from the store.
    choose: ({ item }) => 'closedLeg' in item && leadRoundLand(item.route.route),
  });
  return null;
}

function leadRoundLand({ id }: UserRoute) {
  const { setActiveRouteId, planPassage } = useUserRoutes.getState();
  // Has to come first: `planPassage` is given no route, so it depends on the right one being
  // active.
  setActiveRouteId(id);
  planPassage({ isLedRoundLand: true });
}
