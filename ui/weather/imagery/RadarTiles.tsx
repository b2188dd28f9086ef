import { type Coords, type DoneCallback, GridLayer, type GridLayerOptions, type TileEvent } from 'leaflet';
import { loadRadarTile } from './loadRadarTile';

/**
 * Tile layer with one frame of the rain radar. Frames are preloaded through a queue, because the service limits the tiles per
 * minute; tiles of the visible frame (`isShown`) skip it.
 */
export class RadarTiles extends GridLayer {
  private readonly host: string;
  private readonly framePath: string;
  private readonly isShown: () => boolean;
  private readonly aborts = new WeakMap<HTMLElement, AbortController>();

  constructor(host: string, framePath: string, isShown: () => boolean, options: GridLayerOptions) {
    super(options);
    this.host = host;
    this.framePath = framePath;
    this.isShown = isShown;
    this.on('tileunload', ({ tile }: TileEvent) => this.aborts.get(tile)?.abort());
  }

  protected override createTile(coords: Coords, done: DoneCallback): HTMLElement {
    const tile = document.createElement('img');
    tile.alt = '';
    const abort = new AbortController();
    this.aborts.set(tile, abort);
    this.load(tile, coords, abort.signal).then(
      () => done(undefined, tile),
      (error: Error) => abort.signal.aborted || done(error, tile),
    );
    return tile;
  }

  private async load(tile: HTMLImageElement, coords: Coords, signal: AbortSignal) {
    const { host, framePath, isShown } = this;
    const image = await loadRadarTile({ host, framePath, coords, isShown: isShown() }, signal);
    tile.src = URL.createObjectURL(image);
    await tile.decode().finally(() => URL.revokeObjectURL(tile.src));
  }
}
