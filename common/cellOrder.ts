/** What decides which of two overlapping cells, the sheets of official vector charts (ENC), is drawn on top. */
export interface RankedCell {
  /** For example "US5MIACB". */
  name: string;
  /** The day of its edition or of its latest update, "2024-04-16". */
  date: string;
  /** Its compilation scale: 12000 is finer than 80000. */
  scale: number;
}

/** Upper ends of the zoom ranges within which the same cells are shown: 0 to 6, 7 to 8, and so on. */
export const SAME_CELLS_UP_TO = [6, 8, 10, 12, 16] as const;

/** Scale denominator of a web map at zoom 0 (Web Mercator, 0.28 mm pixels); it halves with each zoom. */
export const SCALE_AT_ZOOM_0 = 559_082_264;

/** The first zoom at which a cell isn't too detailed: there it is drawn at a sixteenth of its own scale. */
const firstSuitableZoom = (scale: number) => Math.round(Math.log2(SCALE_AT_ZOOM_0 / scale)) - 4;

/**
 * Returns a comparator that sorts the cell to draw on top first: the most detailed one that suits the zoom, or the coarsest
 * where none does. Otherwise the water of a coarse cell would cover the islands of a detailed one.
 */
export function byShownAt(zoom: number): (a: RankedCell, b: RankedCell) => number {
  const shownUpTo = SAME_CELLS_UP_TO.find((last) => zoom <= last) ?? Math.max(zoom, ...SAME_CELLS_UP_TO);
  // `1e12 - scale` puts the cells that are too detailed behind all others, the coarsest of them first.
  const rank = ({ scale }: RankedCell) => (firstSuitableZoom(scale) <= shownUpTo ? scale : 1e12 - scale);
  return (a, b) => rank(a) - rank(b) || b.date.localeCompare(a.date) || a.name.localeCompare(b.name);
}
