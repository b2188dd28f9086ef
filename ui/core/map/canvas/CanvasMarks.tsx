import { useCallback, useMemo, useRef } from 'react';
import type { LatLng } from '../../../../common/sphere';
import { type Painter, useChartCanvas } from './ChartCanvas';
import { type Mark, marksAt, marksOf } from './mark';
import type { Frame } from './mercator';
import { usePointed } from './usePointed';
import { writeWarnings } from './writeWarnings';

/** How marks are drawn. It is written once, outside the view. */
export interface MarkLook<T> {
  /** Draws one with its place at 0, 0 and north up, in pixels. */
  draw: (context: CanvasRenderingContext2D, mark: T) => void;
  /** How far it reaches from its place; the tooltip stands above that. */
  radiusPx: number;
  /** A warning beside it, where there is room. The marks on top choose their places first. */
  warning?: (mark: T) => string | null;
}

interface CanvasMarksProps<T> {
  marks: readonly T[];
  look: MarkLook<T>;
  /** Drawn first; returns whether it has drawn anything. Keep it the same between draws. */
  below?: Painter['paint'];
  /** The mark to which something else belongs that stands at a point of the frame. */
  findBelow?: (frame: Frame, x: number, y: number) => T | null;
  /** What the tooltip says, as markup. */
  tell?: (mark: T) => string;
  /** What a click on a mark does; without it the chart gets the click. */
  choose?: (mark: T) => void;
  pane: 'overlayPane' | 'markerPane';
  className?: string;
}

/** Marks of any look on one canvas; later ones lie above earlier ones. */
export function CanvasMarks<T extends LatLng>(props: CanvasMarksProps<T>) {
  const { marks, look, below, findBelow, tell, choose, pane, className } = props;
  const standing = useRef<readonly Mark<T>[]>([]);
  const painted = useRef<Frame>(null);
  const find = useCallback(
    (x: number, y: number): Mark<T> | null => {
      const [mark] = marksAt(standing.current, x, y, 0);
      if (mark) return mark;
      const of = painted.current && findBelow?.(painted.current, x, y);
      return of ? { of, x, y, radius: 0 } : null;
    },
    [findBelow],
  );
  const hasTooltips = tell !== undefined;
  const painter = useMemo(
    () => ({
      paint(context: CanvasRenderingContext2D, frame: Frame) {
        painted.current = frame;
        const hasBelow = below?.(context, frame) ?? false;
        standing.current = marksOf(frame, marks, look.radiusPx);
        for (const { of, x, y } of standing.current) {
          context.save();
          context.translate(x, y);
          look.draw(context, of);
          context.restore();
        }
        if (look.warning) writeWarnings(context, frame, standing.current.toReversed(), look.warning);
        return hasBelow || standing.current.length > 0;
      },
      isHit: hasTooltips ? (x: number, y: number) => find(x, y) !== null : undefined,
    }),
    [marks, look, below, find, hasTooltips],
  );
  const canvas = useChartCanvas(painter, pane, { className, bubblingMouseEvents: !choose });
  usePointed<T>(canvas, { find, tell, choose: choose && (({ of }) => choose(of)) });
  return null;
}
