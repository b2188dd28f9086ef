import { useMemo, useRef } from 'react';
import { useText } from '../../core/i18n/texts';
import { useChartCanvas } from '../../core/map/canvas/ChartCanvas';
import { type Mark, marksAt } from '../../core/map/canvas/mark';
import type { Frame } from '../../core/map/canvas/mercator';
import { paintLines } from '../../core/map/canvas/paintLines';
import { usePointed } from '../../core/map/canvas/usePointed';
import { useBoat } from '../../core/session/useBoat';
import { useForecastOnChart } from '../../core/session/useForecastOnChart';
import { legName } from '../passage/landCrossings';
import { landOnRoute, useLandLegs } from '../passage/useLandLegs';
import { useSafeLegs } from '../passage/useSafeLegs';
import { ActiveWaypoints } from './ActiveWaypoints';
import { paintRouteMarks, type RouteMark } from './paintRouteMarks';
import { type DrawnRoute, routeLines } from './routeLines';
import { landCheck } from './routeTexts';
import type { UserRoute } from './userRoute';
import { simulationRoutes, useUserRoutes, visibleRoutes } from './useUserRoutes';
import { waypointTooltip } from './waypointTooltip';

function useDrawnRoutes(): readonly DrawnRoute[] {
  const isSimulated = useBoat((s) => s.isSimulated);
  const routes = useUserRoutes(isSimulated ? simulationRoutes : visibleRoutes);
  const activeRouteId = useUserRoutes((s) => s.activeRouteId);
  const activeSafeLegs = useSafeLegs((s) => s.safeLegs);
  const landOn = useLandLegs((s) => s.landOn);
  const isThin = useForecastOnChart((s) => s.passage !== null);
  return useMemo(
    () =>
      routes.map((route) => {
        const isActive = route.id === activeRouteId;
        const safeLegs = isActive ? activeSafeLegs : [];
        const { affected: overLand } = landOnRoute(route.waypoints, landOn, safeLegs);
        return { route, isActive, safeLegs, overLand, isThin };
      }),
    [routes, activeRouteId, activeSafeLegs, landOn, isThin],
  );
}

/**
 * The user's routes; during a demonstration only the one that came with it. The waypoints of the active one can be
 * dragged, and clicked away.
 */
export function UserRoutesLayer() {
  const drawn = useDrawnRoutes();
  const active = drawn.find(({ isActive }) => isActive);
  return (
    <>
      <RouteLines drawn={drawn} />
      <RouteMarks drawn={drawn} />
      {active && <ActiveWaypoints route={active.route} />}
    </>
  );
}

interface DrawnProps {
  drawn: readonly DrawnRoute[];
}

function RouteLines({ drawn }: DrawnProps) {
  const painter = useMemo(() => {
    const lines = drawn.flatMap(routeLines);
    return {
      paint: (context: CanvasRenderingContext2D, frame: Frame) => paintLines(context, frame, lines),
    };
  }, [drawn]);
  useChartCanvas(painter, 'overlayPane');
  return null;
}

function RouteMarks({ drawn }: DrawnProps) {
  const t = useText();
  const shown = useRef<readonly Mark<RouteMark>[]>([]);
  const painter = useMemo(
    () => ({
      paint(context: CanvasRenderingContext2D, frame: Frame) {
        shown.current = paintRouteMarks(context, frame, drawn);
        return drawn.length > 0;
      },
      isHit: (x: number, y: number) => marksAt(shown.current, x, y, 0).length > 0,
    }),
    [drawn],
  );
  const canvas = useChartCanvas(painter, 'markerPane');
  usePointed<RouteMark>(canvas, {
    find: (x, y) => marksAt(shown.current, x, y, 0)[0] ?? null,
    tooltipHtml: (mark) =>
      'index' in mark
        ? waypointTooltip(mark.route, mark.index, t)
        : `<b>${t(landCheck.legCrossesLand, { leg: legName(mark.overLand) })}</b><br>${t(landCheck.clickToLeadRound)}`,
    choose: ({ item }) => 'overLand' in item && leadRoundLand(item.route.route),
  });
  return null;
}

function leadRoundLand({ id }: UserRoute) {
  useUserRoutes.getState().setActiveRouteId(id);
  const { enabled, toggle } = useSafeLegs.getState();
  if (!enabled) toggle();
}
