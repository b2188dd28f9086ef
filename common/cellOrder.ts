/** What decides which of two chart cells a spot shows. */
export interface RankedCell {
  /** "US5MIACB". */
  name: string;
  /** The day of its edition or of its latest update, "2024-04-16". */
  date: string;
  /** Its compilation scale: 12000 is finer than 80000. */
  scale: number;
}

/** The zooms up to each of these show the same cells. */
export const SAME_CELLS_UP_TO = [6, 8, 10, 12, 16] as const;

/** The pixels that a metre of the chart's paper takes at zoom 0 of the web's maps. */
export const SCALE_AT_ZOOM_0 = 559_082_264;

/** From which zoom on a cell isn't too fine: it then shows at a sixteenth of its own scale. */
const suitsFrom = (scale: number) => Math.round(Math.log2(SCALE_AT_ZOOM_0 / scale)) - 4;

/**
 * Sorts the cell first that a spot shows: the finest that suits the zoom, and where none does, the coarsest. Otherwise the
 * water of a coarse cell would cover the islands of a fine one.
 */
export function byShownAt(zoom: number): (a: RankedCell, b: RankedCell) => number {
  const shownUpTo = SAME_CELLS_UP_TO.find((last) => zoom <= last) ?? Math.max(zoom, ...SAME_CELLS_UP_TO);
  const rank = ({ scale }: RankedCell) => (suitsFrom(scale) <= shownUpTo ? scale : 1e12 - scale);
  return (a, b) => rank(a) - rank(b) || b.date.localeCompare(a.date) || a.name.localeCompare(b.name);
}
