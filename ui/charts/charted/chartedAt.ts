import { RAD } from '../../../common/angles';
import { byShownAt, SCALE_AT_ZOOM_0 } from '../../../common/cellOrder';
import type { ChartCell } from '../../../common/encObjects';
import { holds } from '../../../common/holds';
import type { TileAddress } from '../../../common/mbtiles';
import { boxOf } from '../../../common/rim';
import { foldLongitude, type LatLng } from '../../../common/sphere';
import { mercatorX, mercatorY } from '../../core/map/canvas/mercator';
import type { PictureChart } from './pictureChart';

export interface CellOnBoard {
  chartId: string;
  cell: ChartCell;
  box: ReturnType<typeof boxOf>;
}

/** The sailor's charts, as far as they can be read. */
export interface Charts {
  cells: readonly CellOnBoard[];
  pictures: readonly PictureChart[];
}

export const cellOnBoard = (chartId: string, cell: ChartCell): CellOnBoard => ({
  chartId,
  cell,
  box: boxOf(cell.coverage.flat(2)),
});

/** How a chart shows at a place. */
export interface Charted {
  chartId: string;
  name: string;
  /** Of the chart's paper; null for a picture, which doesn't tell its own. */
  scale: number | null;
  /** How many times larger than on its paper, or than its closest pictures. */
  times: number;
}

/** Beyond it a chart hides more than it shows. */
const MOST_ENLARGED = 8;
/** Nothing finer exists. */
const FINEST_SCALE = 25_000;

export const isFineEnough = ({ scale, times }: Pick<Charted, 'scale' | 'times'>) =>
  times <= MOST_ENLARGED || (scale !== null && scale <= FINEST_SCALE);

/** How much larger than on its paper a cell of that scale is drawn. */
export const timesEnlarged = (scale: number, zoom: number, lat: number) =>
  (scale * 2 ** zoom) / (SCALE_AT_ZOOM_0 * Math.cos(lat * RAD));

/** The map's tile that shows a place. */
export const tileAt = ({ lat, lng }: LatLng, zoom: number): TileAddress => ({
  z: zoom,
  x: Math.floor(mercatorX(foldLongitude(lng)) * 2 ** zoom),
  y: Math.floor(mercatorY(lat) * 2 ** zoom),
});

/**
 * Which chart is drawn at a place, and how much enlarged; null where none is. Of a cell and the pictures over it the least
 * enlarged counts: an overlay with few marks hides no cell.
 */
export function chartedAt({ cells, pictures }: Charts, { lat, lng }: LatLng, zoom: number): Charted | null {
  const place = [foldLongitude(lng), lat] as const;
  const [x, y] = place;
  const isOn = ({ cell, box }: CellOnBoard) =>
    x >= box.west &&
    x <= box.east &&
    y >= box.south &&
    y <= box.north &&
    cell.coverage.some((area) => holds(area, place));
  const inOrder = byShownAt(zoom);
  const [shown] = cells.filter(isOn).sort((a, b) => inOrder(a.cell, b.cell));
  const found: Charted[] = [];
  if (shown) {
    const { name, scale } = shown.cell;
    found.push({ chartId: shown.chartId, name, scale, times: timesEnlarged(scale, zoom, lat) });
  }
  const tile = tileAt({ lat, lng }, zoom);
  for (const picture of pictures) {
    const times = picture.timesAt(tile);
    if (times) found.push({ chartId: picture.id, name: picture.name, scale: null, times });
  }
  return found.reduce<Charted | null>(
    (best, next) => (best && (isFineEnough(best) || best.times <= next.times) ? best : next),
    null,
  );
}
