import { byShownAt } from '../../../common/cellOrder';
import type { ChartCell } from '../../../common/encObjects';
import type { TileAddress } from '../../../common/mbtiles';
import { mercatorX, mercatorY } from '../../core/map/canvas/mercator';
import { ENC_TILE_SIZE } from './decodeEncTile';

// An official vector chart (ENC) is called a cell. "Chart" means a converted file here, which holds many cells. Where the cells of
// several such files overlap, this module finds out which file is drawn, and clips the others.

/** A cell with its bounding box, and the converted file that it comes from. */
export interface CellOnMap extends ChartCell {
  chartId: string;
  /** In the Mercator projection: x from 0 to 1 eastwards, y from 0 to 1 southwards. */
  west: number;
  north: number;
  east: number;
  south: number;
}

export function cellOnMap(chartId: string, cell: ChartCell): CellOnMap {
  const box = { west: 1, north: 1, east: 0, south: 0 };
  for (const [lng, lat] of cell.coverage.flat(2)) {
    const x = mercatorX(lng);
    const y = mercatorY(lat);
    box.west = Math.min(box.west, x);
    box.north = Math.min(box.north, y);
    box.east = Math.max(box.east, x);
    box.south = Math.max(box.south, y);
  }
  return { ...cell, chartId, ...box };
}

/** The outline of a cell on a tile, in the tile's pixels. */
export interface CellOutline {
  /** Whether the cell belongs to the chart that is being drawn. */
  isOwn: boolean;
  outline: Path2D;
}

/**
 * Returns the outlines of all cells on a tile. Where they overlap, the first one is drawn. Empty if all of them belong to the
 * chart `chartId`: then nothing has to be clipped, because within a file the host has cut coarse cells off at finer ones.
 */
export function outlinesOnTile(
  chartId: string,
  cells: readonly CellOnMap[],
  { x, y, z }: TileAddress,
): CellOutline[] {
  const count = 2 ** z;
  const cellsOnTile = cells.filter(
    ({ west, north, east, south }) =>
      west * count < x + 1 && east * count > x && north * count < y + 1 && south * count > y,
  );
  if (cellsOnTile.every((cell) => cell.chartId === chartId)) return [];
  const inOrder = byShownAt(z);
  cellsOnTile.sort((a, b) => inOrder(a, b) || a.chartId.localeCompare(b.chartId));
  return cellsOnTile.map((cell) => {
    const outline = new Path2D();
    for (const ring of cell.coverage.flat()) {
      for (const [i, [lng, lat]] of ring.entries()) {
        const left = (mercatorX(lng) * count - x) * ENC_TILE_SIZE;
        const top = (mercatorY(lat) * count - y) * ENC_TILE_SIZE;
        if (i === 0) outline.moveTo(left, top);
        else outline.lineTo(left, top);
      }
      outline.closePath();
    }
    return { isOwn: cell.chartId === chartId, outline };
  });
}

/**
 * Returns a function that tests whether a position of the tile belongs to the chart that is being drawn, and not to another
 * one.
 */
export function ownAreaTest(outlines: readonly CellOutline[]): (spot: { x: number; y: number }) => boolean {
  const context = new OffscreenCanvas(1, 1).getContext('2d');
  return ({ x, y }) =>
    outlines.find(({ outline }) => context?.isPointInPath(outline, x, y, 'evenodd'))?.isOwn ?? true;
}

/** Erases the parts of a drawn tile where another chart is drawn. `mask` is an empty canvas of the tile's size. */
export function clipToOwnArea(
  context: CanvasRenderingContext2D,
  mask: OffscreenCanvasRenderingContext2D,
  outlines: readonly CellOutline[],
): void {
  mask.fillRect(0, 0, ENC_TILE_SIZE, ENC_TILE_SIZE);
  for (const { isOwn, outline } of outlines.toReversed()) {
    mask.globalCompositeOperation = isOwn ? 'source-over' : 'destination-out';
    mask.fill(outline, 'evenodd');
    if (isOwn) mask.stroke(outline); // avoids a thin gap between neighbouring cells
  }
  context.globalCompositeOperation = 'destination-in';
  context.drawImage(mask.canvas, 0, 0, ENC_TILE_SIZE, ENC_TILE_SIZE);
  context.globalCompositeOperation = 'source-over';
}
