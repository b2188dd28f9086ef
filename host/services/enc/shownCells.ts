import clipping, { type MultiPolygon } from 'polygon-clipping';
import type { Cell, CellObject } from './cellFile';
import { type Box, type Cover, coverOf, outside, touch } from './shapes';

export interface ChartedCell extends Cell {
  coverage: Cover;
}

/** A cell without M_COVR covers nothing, and would hide nothing: then the extent of its depths and land serves. */
export function withCoverage(cell: Cell): ChartedCell {
  const areas = (classes: string[], isOne: (object: CellObject) => boolean) =>
    cell.objects(new Set(classes)).flatMap((object): MultiPolygon => {
      if (!isOne(object)) return [];
      const { geometry } = object;
      if (geometry.type === 'Polygon') return [geometry.coordinates as MultiPolygon[number]];
      return geometry.type === 'MultiPolygon' ? (geometry.coordinates as MultiPolygon) : [];
    });
  const covered = areas(['M_COVR'], ({ attributes }) => attributes.CATCOV !== 2);
  const known = covered.length > 0 ? covered : areas(['DEPARE', 'LNDARE'], () => true);
  return { ...cell, coverage: coverOf(clipping.union(known)) }; // without needless corners
}

/** The pixels that a metre of the chart's paper takes at zoom 0 of the web's maps. */
const SCALE_AT_ZOOM_0 = 559_082_264;

/** From which zoom on a cell isn't too fine: it then shows at a sixteenth of its own scale. */
export const suitsFrom = ({ scale }: Pick<Cell, 'scale'>) =>
  Math.round(Math.log2(SCALE_AT_ZOOM_0 / scale)) - 4;

export interface ShownCell {
  cell: ChartedCell;
  /** What other cells show in its place. */
  hiddenBy: Cover[];
}

/**
 * Each spot shows one cell: the finest that suits the zoom, and where none does, the coarsest. Otherwise the water of a
 * coarse cell would cover the islands of a fine one.
 */
export function cellsShownAt(zoom: number, cells: readonly ChartedCell[]): ShownCell[] {
  const rank = (cell: ChartedCell) => (suitsFrom(cell) <= zoom ? cell.scale : 1e12 - cell.scale);
  const order = [...cells].sort(
    (a, b) => rank(a) - rank(b) || b.date.localeCompare(a.date) || a.name.localeCompare(b.name),
  );
  return order.flatMap((cell, i) => {
    const finer = order.slice(0, i).map(({ coverage }) => coverage);
    const hiddenBy = finer.filter(({ box }) => overlap(box, cell.coverage.box));
    const covered = { type: 'MultiPolygon', coordinates: cell.coverage.area } as const;
    return hiddenBy.length > 0 && outside(covered, hiddenBy).length === 0 ? [] : [{ cell, hiddenBy }];
  });
}

/** Neighbours have an edge in common, give or take a few decimetres. */
const overlap = ([west, south, east, north]: Box, other: Box) =>
  touch([west + 3e-6, south + 3e-6, east - 3e-6, north - 3e-6], other);

/** The cell's objects, cut along what hides them. */
export function shownObjects({ cell, hiddenBy }: ShownCell, classes: ReadonlySet<string>): CellObject[] {
  return cell
    .objects(classes)
    .flatMap((object) => outside(object.geometry, hiddenBy).map((geometry) => ({ ...object, geometry })));
}
