import { useCallback } from 'react';
import type { LatLng } from '../../../common/sphere';
import { LETS_MENU_THROUGH } from './ChartMenu';
import { CanvasMarks, type MarkLook } from './canvas/CanvasMarks';
import type { Frame } from './canvas/mercator';
import { type GridCells, paintCells } from './canvas/paintCells';
import { type ChartLine, paintLines } from './canvas/paintLines';

/** Memoise `cells`, `lines` and `symbols`: a new object redraws the layer. */
interface GridLayerProps<T> {
  cells?: GridCells;
  lines?: readonly ChartLine[];
  /** Arrows and other symbols. */
  symbols?: readonly T[];
  look?: MarkLook<T>;
  /** The tooltip of a symbol, as HTML. */
  tooltipHtml?: (symbol: T) => string;
  /** Called for a click on a symbol. */
  choose?: (symbol: T) => void;
}
const NONE: readonly never[] = [];
const NO_LOOK = { draw() {}, radiusPx: 0 };

/** Draws a field that covers whole seas, such as wind or temperature, with coloured cells, lines and arrows. */
export function GridLayer<T extends LatLng>(props: GridLayerProps<T>) {
  const { cells, lines = NONE, symbols = NONE, look = NO_LOOK, tooltipHtml, choose } = props;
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
      tooltipHtml={tooltipHtml}
      choose={choose}
      pane="overlayPane"
      className={LETS_MENU_THROUGH}
    />
  );
}
