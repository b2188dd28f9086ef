import { useCallback } from 'react';
import type { LatLng } from '../../../common/sphere';
import { CanvasMarks, type MarkLook } from './canvas/CanvasMarks';
import type { Frame } from './canvas/mercator';
import { type ChartLine, isOnLine, paintLines } from './canvas/paintLines';

interface MovingMarksProps<T> {
  /** In drawing order, the last on top. Pass a new list to move them. */
  marks: readonly T[];
  look: MarkLook<T>;
  /** A mark's track astern and its course ahead. */
  linesOf?: (mark: T) => readonly ChartLine[];
  /** The tooltip, as HTML. It follows a mark that moves under the pointer. */
  tooltipHtml?: (mark: T) => string;
}

/**
 * Draws marks that move, such as hundreds of ships, on a canvas of their own, so that nothing else is redrawn. Even a single
 * boat that moves several times a second costs half as much as with a Leaflet marker.
 */
export function MovingMarks<T extends LatLng>({ marks, look, linesOf, tooltipHtml }: MovingMarksProps<T>) {
  const below = useCallback(
    (context: CanvasRenderingContext2D, frame: Frame) =>
      linesOf !== undefined && paintLines(context, frame, marks.flatMap(linesOf)),
    [marks, linesOf],
  );
  // A line has the tooltip of its mark, because the mark itself can be outside the view.
  const findBelow = useCallback(
    (frame: Frame, x: number, y: number) =>
      marks.findLast((mark) => linesOf?.(mark).some((line) => isOnLine(frame, line, x, y))) ?? null,
    [marks, linesOf],
  );
  return (
    <CanvasMarks
      findBelow={findBelow}
      marks={marks}
      look={look}
      below={below}
      tooltipHtml={tooltipHtml}
      pane="markerPane"
    />
  );
}
