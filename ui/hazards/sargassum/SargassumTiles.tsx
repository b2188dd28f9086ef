import { type Coords, type DoneCallback, GridLayer, type GridLayerOptions } from 'leaflet';
import { boxOfFrame, latInFrame } from '../../core/map/canvas/mercator';
import { service } from '../../core/net/services';
import { sargassumImagePath } from './sargassum';

const TILE_PX = 256;

/**
 * Tile layer that reprojects the service's images to Mercator, row by row. The service has them in EPSG:4326 only,
 * and an image merely stretched over its tile would show the weed up to 90 miles off.
 */
export class SargassumTiles extends GridLayer {
  private readonly day: string;

  constructor(day: string, options: GridLayerOptions) {
    super({ ...options, tileSize: TILE_PX });
    this.day = day;
  }

  override createTile({ x, y, z }: Coords, done: DoneCallback): HTMLElement {
    const frame = {
      zoom: z,
      worldPx: TILE_PX * 2 ** z,
      left: x * TILE_PX,
      top: y * TILE_PX,
      width: TILE_PX,
      height: TILE_PX,
    };
    const box = boxOfFrame(frame);
    const tile = document.createElement('canvas');
    Object.assign(tile, { width: TILE_PX, height: TILE_PX });
    const image = new Image();
    image.onload = () => {
      const context = tile.getContext('2d');
      for (let row = 0; row < TILE_PX; row++) {
        const part = (box.north - latInFrame(frame, row + 0.5)) / (box.north - box.south);
        const sourceRow = Math.min(TILE_PX - 1, Math.floor(part * TILE_PX));
        context?.drawImage(image, 0, sourceRow, TILE_PX, 1, 0, row, TILE_PX, 1);
      }
      done(undefined, tile);
    };
    image.onerror = () => done(new Error('No picture'), tile);
    image.src = service('sargassumIndex').url + sargassumImagePath(this.day, box, TILE_PX);
    return tile;
  }
}
