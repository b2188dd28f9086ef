import { useCallback, useEffect, useMemo, useRef } from 'react';
import { useMap } from 'react-leaflet';
import type { LatLng } from '../../../../common/sphere';
import { writeAmongOthers } from '../places/sharedChart';
import { useSharedLayer } from '../places/useSharedLayer';
import { type Painter, useChartCanvas } from './ChartCanvas';
import { type Mark, marksAt, marksOf } from './mark';
import type { Frame } from './mercator';
import { usePointed } from './usePointed';
import { writeWarnings } from './writeWarnings';

/** How marks are drawn. Define it outside the component, so that it stays the same object. */
export interface MarkLook<T> {
  /** Draws a mark in pixels, with its position at 0, 0 and north up. */
  draw: (context: CanvasRenderingContext2D, mark: T) => void;
  /** The mark's size, for hit tests and for the tooltip, which is shown above it. */
  radiusPx: number;
  /** A warning to write beside the mark if there is room. The topmost marks take precedence. */
  warning?: (mark: T) => string | null;
}

interface CanvasMarksProps<T> {
  marks: readonly T[];
  look: MarkLook<T>;
  /** Draws something below the marks, such as their lines. Returns whether it has drawn anything. Memoise it. */
  below?: Painter['paint'];
  /** Hit test for what `below` draws: returns the mark that it belongs to. */
  findBelow?: (frame: Frame, x: number, y: number) => T | null;
  /** The tooltip, as HTML. */
  tooltipHtml?: (mark: T) => string;
  /** Called for a click on a mark. Without it, the chart gets the click. */
  choose?: (mark: T) => void;
  pane: 'overlayPane' | 'markerPane';
  className?: string;
}

/** Draws marks on one canvas, the last one on top, with tooltips and clicks. */
export function CanvasMarks<T extends LatLng>(props: CanvasMarksProps<T>) {
  const { marks, look, below, findBelow, tooltipHtml, choose, pane, className } = props;
  const map = useMap();
  const layer = useSharedLayer('warning');
  /** The marks and the frame of the last painting, for hit tests. */
  const paintedMarks = useRef<readonly Mark<T>[]>([]);
  const paintedFrame = useRef<Frame>(null);
  const find = useCallback(
    (x: number, y: number): Mark<T> | null => {
      const [mark] = marksAt(paintedMarks.current, x, y, 0);
      if (mark) return mark;
      const item = paintedFrame.current && findBelow?.(paintedFrame.current, x, y);
      return item ? { item, x, y, radius: 0 } : null;
    },
    [findBelow],
  );
  const hasTooltips = tooltipHtml !== undefined;
  const painter = useMemo(
    () => ({
      paint(context: CanvasRenderingContext2D, frame: Frame) {
        paintedFrame.current = frame;
        const hasBelow = below?.(context, frame) ?? false;
        paintedMarks.current = marksOf(frame, marks, look.radiusPx);
        for (const { item, x, y } of paintedMarks.current) {
          context.save();
          context.translate(x, y);
          look.draw(context, item);
          context.restore();
        }
        const { warning } = look;
        if (warning)
          writeAmongOthers(map, layer, frame, [], (room) =>
            writeWarnings(context, room, paintedMarks.current.toReversed(), warning),
          );
        return hasBelow || paintedMarks.current.length > 0;
      },
      isHit: hasTooltips ? (x: number, y: number) => find(x, y) !== null : undefined,
    }),
    [marks, look, below, find, hasTooltips, map, layer],
  );
  const canvas = useChartCanvas(painter, pane, { className, bubblingMouseEvents: !choose });
  useEffect(() => {
    layer.paintAgain = () => canvas.current?.show(painter);
  }, [layer, canvas, painter]);
  usePointed<T>(canvas, { find, tooltipHtml, choose: choose && (({ item }) => choose(item)) });
  return null;
}
