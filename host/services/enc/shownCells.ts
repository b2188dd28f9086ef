import clipping, { type MultiPolygon } from 'polygon-clipping';
import { byShownAt } from '../../../common/cellOrder';
import type { Cell, CellObject } from './cellFile';
import { type Box, boxesTouch, type Cover, coverOf, partsOutside } from './shapes';

export interface ChartedCell extends Cell {
  coverage: Cover;
}

/** Adds the area that a cell covers: that of its M_COVR objects, or without these the extent of its depths and land. */
export function withCoverage(cell: Cell): ChartedCell {
  const areasOf = (classes: string[], isWanted: (object: CellObject) => boolean) =>
    cell.objects(new Set(classes)).flatMap((object): MultiPolygon => {
      if (!isWanted(object)) return [];
      const { geometry } = object;
      if (geometry.type === 'Polygon') return [geometry.coordinates as MultiPolygon[number]];
      return geometry.type === 'MultiPolygon' ? (geometry.coordinates as MultiPolygon) : [];
    });
  const declared = areasOf(['M_COVR'], ({ attributes }) => attributes.CATCOV !== 2); // 2: without data
  const areas = declared.length > 0 ? declared : areasOf(['DEPARE', 'LNDARE'], () => true);
  return { ...cell, coverage: coverOf(clipping.union(areas)) };
}

export interface ShownCell {
  cell: ChartedCell;
  /** The areas where other cells are shown instead. */
  hiddenBy: Cover[];
}

/** The cells that are visible at a zoom, each with the areas where a more suitable cell hides it. */
export function cellsShownAt(zoom: number, cells: readonly ChartedCell[]): ShownCell[] {
  const order = [...cells].sort(byShownAt(zoom));
  return order.flatMap((cell, i) => {
    const preferred = order.slice(0, i).map(({ coverage }) => coverage);
    const hiddenBy = preferred.filter(({ box }) => overlap(box, cell.coverage.box));
    const ownArea = { type: 'MultiPolygon', coordinates: cell.coverage.area } as const;
    return hiddenBy.length > 0 && partsOutside(ownArea, hiddenBy).length === 0 ? [] : [{ cell, hiddenBy }];
  });
}

/** Like `boxesTouch`, but false for neighbours, whose common edge can differ by a few decimetres. */
const overlap = ([west, south, east, north]: Box, box: Box) =>
  boxesTouch([west + 3e-6, south + 3e-6, east - 3e-6, north - 3e-6], box);

/** The visible parts of the cell's objects. */
export function shownObjects({ cell, hiddenBy }: ShownCell, classes: ReadonlySet<string>): CellObject[] {
  return cell
    .objects(classes)
    .flatMap((object) =>
      partsOutside(object.geometry, hiddenBy).map((geometry) => ({ ...object, geometry })),
    );
}
