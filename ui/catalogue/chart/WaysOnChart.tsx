/*
 * Draws ways on a chart canvas and shows tooltips for their waypoints; React itself renders
 * nothing here. A memoized painter calls `paintWays` and keeps the marks that it returns in a ref.
 * Hit test and tooltip both search these marks, so they answer for what was last painted.
 */
import { useEffect, useMemo, useRef } from 'react';
import { useMap } from 'react-leaflet';
import type { LatLng } from '../../../common/sphere';
import { formatLatLng2 } from '../../core/i18n/format';
import { useContentLanguage } from '../../core/i18n/language';
import { useText } from '../../core/i18n/texts';
import { LETS_MENU_THROUGH } from '../../core/map/ChartMenu';
import { useChartCanvas } from '../../core/map/canvas/ChartCanvas';
import type { OccupiedSpace } from '../../core/map/canvas/chartText';
import { type Mark, marksAt } from '../../core/map/canvas/mark';
import type { Frame } from '../../core/map/canvas/mercator';
import { boxesAlong } from '../../core/map/canvas/paintLines';
import { usePointed } from '../../core/map/canvas/usePointed';
import { escapeHtml } from '../../core/map/markup';
import { writeAmongOthers } from '../../core/map/places/sharedChart';
import { useSharedLayer } from '../../core/map/places/useSharedLayer';
import { marks as texts } from '../catalogueTexts';
import { placeName } from '../placeNames';
import { type DrawnWay, paintWays, type WaypointMark } from './paintWays';

/** Lets clicks on a waypoint through to the chart, whose menu opens with a right-click. */
const CANVAS_OPTIONS = { className: LETS_MENU_THROUGH, bubblingMouseEvents: true };

interface WaysOnChartProps {
  /** Memoize: a new array repaints the canvas. */
  ways: readonly DrawnWay[];
  /**
   * Memoize this as well: the painter depends on it, so a new object builds a new painter.
   */
  title?: { text: string; colour: string; position: LatLng };
}

/** Draws passages on the chart. Hovering a waypoint shows its name and position. */
export function WaysOnChart({ ways, title }: WaysOnChartProps) {
  const t = useText();
  const map = useMap();
  const layer = useSharedLayer('passage');
  const language = useContentLanguage();
  // A ref and not state, because painting fills it: setting state there would render the component
  // again after a repaint.
  const waypointMarks = useRef<readonly Mark<WaypointMark>[]>([]);
  const painter = useMemo(
    () => ({
      paint(context: CanvasRenderingContext2D, frame: Frame) {
        const nameOf = ({ name }: WaypointMark) => placeName(name, language);
        const write = (room: OccupiedSpace) => {
          waypointMarks.current = paintWays(context, frame, ways, room, nameOf, title);
        };
        const lines = ways.flatMap(({ variant }) => boxesAlong(frame, variant.waypoints));
        writeAmongOthers(map, layer, frame, [], write, lines);
        return ways.length > 0;
      },
      isHit: (x: number, y: number) => marksAt(waypointMarks.current, x, y, 0).length > 0,
    }),
    [ways, title, language, map, layer],
  );
  const canvas = useChartCanvas(painter, 'overlayPane', CANVAS_OPTIONS);
  // Renewed with each new painter. Otherwise a later call of `paintAgain` would bring back the
  // ways of an earlier render.
  useEffect(() => {
    layer.paintAgain = () => canvas.current?.show(painter);
  }, [layer, canvas, painter]);
  usePointed<WaypointMark>(canvas, {
    // `paintWays` returns the topmost mark first. Where all variants start at one harbour, the
    // tooltip therefore belongs to the chosen one, which is painted last.
    find: (x, y) => marksAt(waypointMarks.current, x, y, 0)[0] ?? null,
    tooltipHtml: ({ name, role, lat, lng, way }) => {
      // A waypoint without a name gets its role as the title. Names are escaped because the
      // tooltip is built as HTML.
      const title = escapeHtml(placeName(name, language) || t(texts[role]));
      return [
        `<b class="scaled" style="--scale: ${way.colour}">${title}</b>`,
        formatLatLng2(lat, lng),
        `${t(texts[role])} · ${escapeHtml(way.label || way.variant.id)}`,
      ].join('<br>');
    },
  });
  return null;
}
