import { useCallback } from 'react';
import type { LatLng } from '../../../common/sphere';
import { LETS_MENU_THROUGH } from './ChartMenu';
import { CanvasMarks, type MarkLook } from './canvas/CanvasMarks';
import type { Frame } from './canvas/mercator';
import { type GridCells, paintCells } from './canvas/paintCells';
import { type ChartLine, paintLines } from './canvas/paintLines';

interface GridLayerProps<T> {
  /** Keep this and the lists the same until they change. */
  cells?: GridCells;
  lines?: readonly ChartLine[];
  /** Arrows and other symbols. */
  symbols?: readonly T[];
  look?: MarkLook<T>;
  /** What a symbol's tooltip says, as markup. */
  tell?: (symbol: T) => string;
  /** What a click on a symbol does. */
  choose?: (symbol: T) => void;
}
const NONE: readonly never[] = [];
const NO_LOOK = { draw() {}, radiusPx: 0 };

/** What covers whole seas: fields of cells and of arrows. A right-click there is meant for the water below. */
export function GridLayer<T extends LatLng>(props: GridLayerProps<T>) {
  const { cells, lines = NONE, symbols = NONE, look = NO_LOOK, tell, choose } = props;
  const below = useCallback(
    (context: CanvasRenderingContext2D, frame: Frame) => {
      const hasCells = cells !== undefined && paintCells(context, frame, cells);
      return paintLines(context, frame, lines) || hasCells;
    },
    [cells, lines],
  );
  return (
    <CanvasMarks
      marks={symbols}
      look={look}
      below={below}
      tell={tell}
      choose={choose}
      pane="overlayPane"
      className={LETS_MENU_THROUGH}
    />
  );
}
