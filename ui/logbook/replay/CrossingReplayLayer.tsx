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
  GOLD,
  PLANNED,
  replayPointColor,
  replayPointTooltipHtml,
  thinOut,
  trackLines,
  trailLines,
  windFieldAround,
} from './replayDrawing';
import { courseSailed, offsetPolyline } from './replayMeasures';
import { useCrossingReplay } from './useCrossingReplay';
import { useMatchedRoute } from './useMatchedRoute';

/**
 * The played track is drawn in two parts: `PlayedTrack` in steps of this many legs, and the newer legs with the boat.
 * So most steps of the replay redraw only the newer legs.
 */
const NEWEST_LEGS = 100;

/** Map layer: the replayed crossing. Later elements are drawn on top. */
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

/** The route that the crossing followed, with the corridor on either side. */
function PlannedRoute() {
  const showPlanned = useCrossingReplay((s) => s.showPlanned);
  const showCorridor = useCrossingReplay((s) => s.showXTECorridor);
  const route = useMatchedRoute();
  const draw = useCallback(
    (group: LayerGroup) => {
      if (!route) return;
      const lineOptions = { color: PLANNED, interactive: false };
      const { waypoints } = route;
      if (showCorridor) {
        const right = offsetPolyline(waypoints, CORRIDOR_NM, 1).toReversed();
        const corridor = [...offsetPolyline(waypoints, CORRIDOR_NM, -1), ...right];
        polygon(corridor, {
          ...lineOptions,
          weight: 2,
          dashArray: '4 4',
          opacity: 0.3,
          fillOpacity: 0.08,
        }).addTo(group);
      }
      if (!showPlanned) return;
      polyline(chartLine(waypoints), { ...lineOptions, weight: 2, dashArray: '8 6', opacity: 0.5 }).addTo(
        group,
      );
      for (const waypoint of waypoints) circleMarker(waypoint, { ...lineOptions, radius: 4 }).addTo(group);
    },
    [route, showPlanned, showCorridor],
  );
  useLayerGroup(draw);
  return null;
}

const POINT_PX = 8;

/** The whole crossing, pale, with dots for its entries. */
function WholeTrack() {
  useText(); // redraws the tooltips in the chosen language
  const entries = useCrossingReplay((s) => s.entries);
  const mode = useCrossingReplay((s) => s.colorMode);
  const zoom = useZoom();
  const lines = useMemo(() => trackLines(entries, 0, entries.length - 1, mode, false), [entries, mode]);
  const points = useMemo(() => thinOut(entries, 1, POINT_PX, zoom), [entries, zoom]);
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

/** The played part of the track, except for its newest legs. */
function PlayedTrack() {
  const entries = useCrossingReplay((s) => s.entries);
  const mode = useCrossingReplay((s) => s.colorMode);
  const playedIndex = useCrossingReplay((s) => drawnUpTo(s.currentIndex));
  const lines = useMemo(() => trackLines(entries, 0, playedIndex, mode, true), [entries, playedIndex, mode]);
  return <GridLayer lines={lines} />;
}

const drawnUpTo = (index: number) => Math.floor(index / NEWEST_LEGS) * NEWEST_LEGS;

const ARROW_PX = 48;
const ARROW_LOOK = { draw: drawWind, radiusPx: 20 };

function WindArrows() {
  const entries = useCrossingReplay((s) => s.entries);
  const zoom = useZoom();
  const arrows = useMemo(() => {
    const hasWind = ({ windDir, windSpeed }: LogEntry) => windDir !== null && windSpeed !== null;
    return thinOut(entries, 3, ARROW_PX, zoom).filter(hasWind);
  }, [entries, zoom]);
  return <GridLayer symbols={arrows} look={ARROW_LOOK} />;
}

/** The boat, or a wind arrow of the field around it. */
type MovingMark = LogEntry & { isBoat: boolean };

const MARK_LOOK = {
  radiusPx: 14,
  draw(context: CanvasRenderingContext2D, { isBoat, heading, windDir, ...entry }: MovingMark) {
    if (isBoat) {
      context.scale(1.6, 1.6);
      return heading === null ? drawShip(context, null, GOLD) : drawArrowHead(context, heading, GOLD);
    }
    context.globalAlpha = 0.6;
    const colour = replayPointColor({ ...entry, heading, windDir }, 'wind');
    drawArrow(context, { towards: (windDir ?? 0) + 180, lengthPx: 22, colour, width: 1.5 });
  },
};

/** The boat with its trail and newest legs. The chart follows it until the sailor drags the chart. */
function ReplayedBoat() {
  const map = useMap();
  const entries = useCrossingReplay((s) => s.entries);
  const index = useCrossingReplay((s) => s.currentIndex);
  const mode = useCrossingReplay((s) => s.colorMode);
  const showField = useCrossingReplay((s) => s.showWeatherField);
  const followBoat = useCrossingReplay((s) => s.followBoat);
  const entry = entries[index];
  const heading = entry?.heading ?? courseSailed(entries, index);
  const marks = useMemo((): MovingMark[] => {
    if (!entry) return [];
    const field = showField ? windFieldAround(entry) : [];
    return [
      ...field.map((fieldEntry) => ({ ...fieldEntry, isBoat: false })),
      { ...entry, heading, isBoat: true },
    ];
  }, [entry, heading, showField]);
  const linesOf = useCallback(
    ({ isBoat }: MovingMark) =>
      isBoat
        ? [...trackLines(entries, drawnUpTo(index), index, mode, true), ...trailLines(entries, index)]
        : [],
    [entries, index, mode],
  );

  useEffect(() => {
    if (!followBoat || !entry || index === 0) return; // the replay begins with the whole crossing in view
    keepInSight(map, entry);
    const timer = setTimeout(() => keepInSight(map, entry), PAN_MS); // repeated, because the chart may still be panning
    return () => clearTimeout(timer);
  }, [map, followBoat, entry, index]);
  useEffect(() => {
    const stopFollowing = () => useCrossingReplay.setState({ followBoat: false });
    map.on('dragstart', stopFollowing);
    return () => void map.off('dragstart', stopFollowing);
  }, [map]);
  return <MovingMarks marks={marks} look={MARK_LOOK} linesOf={linesOf} />;
}

/** Longer than the chart's pan animation. */
const PAN_MS = 600;
