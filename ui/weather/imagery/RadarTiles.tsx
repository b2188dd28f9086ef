import { type Coords, type DoneCallback, GridLayer, type GridLayerOptions, type TileEvent } from 'leaflet';
import { loadRadarTile } from './loadRadarTile';

/** One picture of the radar. Its service gives few tiles a minute, so each waits for its turn. */
export class RadarTiles extends GridLayer {
  private readonly host: string;
  private readonly framePath: string;
  private readonly isShown: () => boolean;
  private readonly leaving = new WeakMap<HTMLElement, AbortController>();

  constructor(host: string, framePath: string, isShown: () => boolean, options: GridLayerOptions) {
    super(options);
    this.host = host;
    this.framePath = framePath;
    this.isShown = isShown;
    this.on('tileunload', ({ tile }: TileEvent) => this.leaving.get(tile)?.abort());
  }

  protected override createTile(at: Coords, done: DoneCallback): HTMLElement {
    const tile = document.createElement('img');
    tile.alt = '';
    const left = new AbortController();
    this.leaving.set(tile, left);
    this.load(tile, at, left.signal).then(
      () => done(undefined, tile),
      (error: Error) => left.signal.aborted || done(error, tile),
    );
    return tile;
  }

  private async load(tile: HTMLImageElement, at: Coords, signal: AbortSignal) {
    const { host, framePath, isShown } = this;
    const picture = await loadRadarTile({ host, framePath, at, isShown: isShown() }, signal);
    tile.src = URL.createObjectURL(picture);
    await tile.decode().finally(() => URL.revokeObjectURL(tile.src));
  }
}
