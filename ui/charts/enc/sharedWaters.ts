import { byShownAt } from '../../../common/cellOrder';
import type { ChartCell } from '../../../common/encObjects';
import type { TileAddress } from '../../../common/mbtiles';
import { mercatorX, mercatorY } from '../../core/map/canvas/mercator';
import { ENC_TILE_SIZE } from './decodeEncTile';

/** A cell of one of the charts that lie on the map. */
export interface CellOnMap extends ChartCell {
  chartId: string;
  /** Of the world that is 1 wide, with y counted from the north. */
  west: number;
  north: number;
  east: number;
  south: number;
}

export function cellOnMap(chartId: string, cell: ChartCell): CellOnMap {
  let [west, north, east, south] = [1, 1, 0, 0];
  for (const [lng, lat] of cell.coverage.flat(2)) {
    const [x, y] = [mercatorX(lng), mercatorY(lat)];
    west = Math.min(west, x);
    north = Math.min(north, y);
    east = Math.max(east, x);
    south = Math.max(south, y);
  }
  return { ...cell, chartId, west, north, east, south };
}

/** Where a cell lies on a tile, in the tile's pixels. */
export interface Water {
  isOwn: boolean;
  outline: Path2D;
}

/**
 * The cells of a tile, first the one that shows where several lie. None when no other chart reaches in: charts that were
 * converted apart share the sea as the cells of one chart do.
 */
export function sharedWaters(
  chartId: string,
  cells: readonly CellOnMap[],
  { x, y, z }: TileAddress,
): Water[] {
  const count = 2 ** z;
  const near = cells.filter(
    ({ west, north, east, south }) =>
      west * count < x + 1 && east * count > x && north * count < y + 1 && south * count > y,
  );
  if (near.every((cell) => cell.chartId === chartId)) return [];
  const byCell = byShownAt(z);
  near.sort((a, b) => byCell(a, b) || a.chartId.localeCompare(b.chartId));
  return near.map((cell) => {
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

/** Tells of a place on the tile whether this chart is the one that shows there. */
export function ownWaters(waters: readonly Water[]): (spot: { x: number; y: number }) => boolean {
  const context = new OffscreenCanvas(1, 1).getContext('2d');
  return ({ x, y }) =>
    waters.find(({ outline }) => context?.isPointInPath(outline, x, y, 'evenodd'))?.isOwn ?? true;
}

/** Takes away from a drawn tile what other charts show. The mask has the size of the tile's canvas. */
export function cutToOwnWaters(
  context: CanvasRenderingContext2D,
  mask: OffscreenCanvasRenderingContext2D,
  waters: readonly Water[],
): void {
  mask.fillRect(0, 0, ENC_TILE_SIZE, ENC_TILE_SIZE);
  for (const { isOwn, outline } of waters.toReversed()) {
    mask.globalCompositeOperation = isOwn ? 'source-over' : 'destination-out';
    mask.fill(outline, 'evenodd');
    if (isOwn) mask.stroke(outline); // or a thin gap would show between neighbours
  }
  context.globalCompositeOperation = 'destination-in';
  context.drawImage(mask.canvas, 0, 0, ENC_TILE_SIZE, ENC_TILE_SIZE);
  context.globalCompositeOperation = 'source-over';
}
