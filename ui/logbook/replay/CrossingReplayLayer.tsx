import { circleMarker, type LayerGroup, polygon, polyline } from 'leaflet';
import { useCallback, useEffect, useMemo } from 'react';
import { useMap } from 'react-leaflet';
import { chartLine } from '../../../common/sphere';
import { useText } from '../../core/i18n/texts';
import { drawArrow, drawArrowHead, drawShip } from '../../core/map/canvas/shapes';
import { GridLayer } from '../../core/map/GridLayer';
import { MovingMarks } from '../../core/map/MovingMarks';
import { useZoom } from '../../core/map/useChartView';
import { useLayerGroup } from '../../core/map/useLayerGroup';
import { keepInSight } from '../../onboard/ship/followBoat';
import type { LogEntry } from '../automatic/logbook';
import {
  drawWind,
  fieldAround,
  GOLD,
  PLANNED,
  replayPointColor,
  replayPointTooltipHtml,
  spaced,
  trackLines,
  trailLines,
} from './replayDrawing';
import { courseSailed, offsetPolyline } from './replayMeasures';
import { useCrossingReplay } from './useCrossingReplay';
import { useMatchedRoute } from './useMatchedRoute';

/** Number of the newest legs that are redrawn at a step; those before them stay as they are. */
const NEWEST_LEGS = 100;

/** The crossing that is being replayed, from the lowest to the highest. */
export function CrossingReplayLayer() {
  const showWindArrows = useCrossingReplay((s) => s.showWindArrows);
  return (
    <>
      <PlannedRoute />
      <WholeTrack />
      <PlayedTrack />
      {showWindArrows && <WindArrows />}
      <ReplayedBoat />
    </>
  );
}

const CORRIDOR_NM = 2;

function PlannedRoute() {
  const showPlanned = useCrossingReplay((s) => s.showPlanned);
  const showCorridor = useCrossingReplay((s) => s.showXTECorridor);
  const route = useMatchedRoute();
  const draw = useCallback(
    (group: LayerGroup) => {
      if (!route) return;
      const still = { color: PLANNED, interactive: false };
      const { waypoints } = route;
      if (showCorridor) {
        const right = offsetPolyline(waypoints, CORRIDOR_NM, 1).toReversed();
        const corridor = [...offsetPolyline(waypoints, CORRIDOR_NM, -1), ...right];
        polygon(corridor, { ...still, weight: 2, dashArray: '4 4', opacity: 0.3, fillOpacity: 0.08 }).addTo(
          group,
        );
      }
      if (!showPlanned) return;
      polyline(chartLine(waypoints), { ...still, weight: 2, dashArray: '8 6', opacity: 0.5 }).addTo(group);
      for (const at of waypoints) circleMarker(at, { ...still, radius: 4 }).addTo(group);
    },
    [route, showPlanned, showCorridor],
  );
  useLayerGroup(draw);
  return null;
}

const POINT_PX = 8;

function WholeTrack() {
  useText(); // the points speak its language
  const entries = useCrossingReplay((s) => s.entries);
  const mode = useCrossingReplay((s) => s.colorMode);
  const zoom = useZoom();
  const lines = useMemo(() => trackLines(entries, 0, entries.length - 1, mode, false), [entries, mode]);
  const points = useMemo(() => spaced(entries, 1, POINT_PX, zoom), [entries, zoom]);
  const look = useMemo(
    () => ({
      radiusPx: 5,
      draw(context: CanvasRenderingContext2D, entry: LogEntry) {
        context.globalAlpha = 0.6;
        context.fillStyle = replayPointColor(entry, mode);
        context.beginPath();
        context.arc(0, 0, 3, 0, 2 * Math.PI);
        context.fill();
      },
    }),
    [mode],
  );
  return <GridLayer lines={lines} symbols={points} look={look} tooltipHtml={replayPointTooltipHtml} />;
}

/** Grows by a stretch now and then; what is newer is drawn with the boat. */
function PlayedTrack() {
  const entries = useCrossingReplay((s) => s.entries);
  const mode = useCrossingReplay((s) => s.colorMode);
  const settled = useCrossingReplay((s) => settledOf(s.currentIndex));
  const lines = useMemo(() => trackLines(entries, 0, settled, mode, true), [entries, settled, mode]);
  return <GridLayer lines={lines} />;
}

const settledOf = (index: number) => Math.floor(index / NEWEST_LEGS) * NEWEST_LEGS;

const ARROW_PX = 48;
const ARROWS = { draw: drawWind, radiusPx: 20 };

function WindArrows() {
  const entries = useCrossingReplay((s) => s.entries);
  const zoom = useZoom();
  const arrows = useMemo(() => {
    const known = ({ windDir, windSpeed }: LogEntry) => windDir !== null && windSpeed !== null;
    return spaced(entries, 3, ARROW_PX, zoom).filter(known);
  }, [entries, zoom]);
  return <GridLayer symbols={arrows} look={ARROWS} />;
}

/** The boat, or an arrow of the wind around it. */
type Moving = LogEntry & { isBoat: boolean };

const MOVING = {
  radiusPx: 14,
  draw(context: CanvasRenderingContext2D, { isBoat, heading, windDir, ...entry }: Moving) {
    if (isBoat) {
      context.scale(1.6, 1.6);
      return heading === null ? drawShip(context, null, GOLD) : drawArrowHead(context, heading, GOLD);
    }
    context.globalAlpha = 0.6;
    const colour = replayPointColor({ ...entry, heading, windDir }, 'wind');
    drawArrow(context, { towards: (windDir ?? 0) + 180, lengthPx: 22, colour, width: 1.5 });
  },
};

function ReplayedBoat() {
  const map = useMap();
  const entries = useCrossingReplay((s) => s.entries);
  const index = useCrossingReplay((s) => s.currentIndex);
  const mode = useCrossingReplay((s) => s.colorMode);
  const showField = useCrossingReplay((s) => s.showWeatherField);
  const followBoat = useCrossingReplay((s) => s.followBoat);
  const entry = entries[index];
  const heading = entry?.heading ?? courseSailed(entries, index);
  const marks = useMemo((): Moving[] => {
    if (!entry) return [];
    const field = showField ? fieldAround(entry) : [];
    return [...field.map((at) => ({ ...at, isBoat: false })), { ...entry, heading, isBoat: true }];
  }, [entry, heading, showField]);
  const linesOf = useCallback(
    ({ isBoat }: Moving) =>
      isBoat
        ? [...trackLines(entries, settledOf(index), index, mode, true), ...trailLines(entries, index)]
        : [],
    [entries, index, mode],
  );

  useEffect(() => {
    if (!followBoat || !entry || index === 0) return; // at first the whole crossing is in sight
    keepInSight(map, entry);
    const rest = setTimeout(() => keepInSight(map, entry), REST_MS); // the last of many steps
    return () => clearTimeout(rest);
  }, [map, followBoat, entry, index]);
  useEffect(() => {
    const letGo = () => useCrossingReplay.setState({ followBoat: false });
    map.on('dragstart', letGo);
    return () => void map.off('dragstart', letGo);
  }, [map]);
  return <MovingMarks marks={marks} look={MOVING} linesOf={linesOf} />;
}

/** Longer than the chart takes to move to the boat. */
const REST_MS = 600;
