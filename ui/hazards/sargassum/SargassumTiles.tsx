import { type Coords, type DoneCallback, GridLayer, type GridLayerOptions } from 'leaflet';
import { boxOfFrame, latInFrame } from '../../core/map/canvas/mercator';
import { service } from '../../core/net/services';
import { sargassumPicturePath } from './sargassum';

const SIDE_PX = 256;

/**
 * The service paints only pictures whose rows are evenly spaced in latitude. Each row is drawn where the chart has it: a
 * picture stretched over its tile would show the weed up to 90 miles off.
 */
export class SargassumTiles extends GridLayer {
  private readonly day: string;

  constructor(day: string, options: GridLayerOptions) {
    super({ ...options, tileSize: SIDE_PX });
    this.day = day;
  }

  override createTile({ x, y, z }: Coords, done: DoneCallback): HTMLElement {
    const [left, top] = [x * SIDE_PX, y * SIDE_PX];
    const frame = { zoom: z, worldPx: SIDE_PX * 2 ** z, left, top, width: SIDE_PX, height: SIDE_PX };
    const box = boxOfFrame(frame);
    const tile = document.createElement('canvas');
    Object.assign(tile, { width: SIDE_PX, height: SIDE_PX });
    const picture = new Image();
    picture.onload = () => {
      const context = tile.getContext('2d');
      for (let row = 0; row < SIDE_PX; row++) {
        const part = (box.north - latInFrame(frame, row + 0.5)) / (box.north - box.south);
        const from = Math.min(SIDE_PX - 1, Math.floor(part * SIDE_PX));
        context?.drawImage(picture, 0, from, SIDE_PX, 1, 0, row, SIDE_PX, 1);
      }
      done(undefined, tile);
    };
    picture.onerror = () => done(new Error('No picture'), tile);
    picture.src = service('sargassumIndex').url + sargassumPicturePath(this.day, box, SIDE_PX);
    return tile;
  }
}
