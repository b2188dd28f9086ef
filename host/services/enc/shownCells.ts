import clipping, { type MultiPolygon } from 'polygon-clipping';
import { byShownAt } from '../../../common/cellOrder';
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

export interface ShownCell {
  cell: ChartedCell;
  /** What other cells show in its place. */
  hiddenBy: Cover[];
}

/** What each cell shows where a spot shows one only. */
export function cellsShownAt(zoom: number, cells: readonly ChartedCell[]): ShownCell[] {
  const order = [...cells].sort(byShownAt(zoom));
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
