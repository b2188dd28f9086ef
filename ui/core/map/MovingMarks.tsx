import { useCallback } from 'react';
import type { LatLng } from '../../../common/sphere';
import { CanvasMarks, type MarkLook } from './canvas/CanvasMarks';
import type { Frame } from './canvas/mercator';
import { type ChartLine, isOnLine, paintLines } from './canvas/paintLines';

interface MovingMarksProps<T> {
  /** Later ones lie above earlier ones. A new list is all that it takes to move them. */
  marks: readonly T[];
  look: MarkLook<T>;
  /** A mark's track astern and its course ahead. */
  linesOf?: (mark: T) => readonly ChartLine[];
  /** What the tooltip says, as markup. It stays with a mark that moves below the pointer. */
  tell?: (mark: T) => string;
}

/**
 * What moves on the chart, hundreds of ships at once, without redrawing anything else. One boat alone, moved several
 * times a second, costs half as much as a Leaflet marker.
 */
export function MovingMarks<T extends LatLng>({ marks, look, linesOf, tell }: MovingMarksProps<T>) {
  const below = useCallback(
    (context: CanvasRenderingContext2D, frame: Frame) =>
      linesOf !== undefined && paintLines(context, frame, marks.flatMap(linesOf)),
    [marks, linesOf],
  );
  // A line says what its mark does, which may lie far outside the view.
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
      tell={tell}
      pane="markerPane"
    />
  );
}
