import { type Coords, type DoneCallback, GridLayer, type GridLayerOptions, type TileEvent } from 'leaflet';
import { boundedResponse } from '../../../common/boundedResponse';
import type { MbtilesDescription, TileAddress } from '../../../common/mbtiles';
import { foldLongitude, type LatLng } from '../../../common/sphere';
import { CLOSEST_ZOOM } from '../../core/map/baseMaps';
import { escapeHtml } from '../../core/map/markup';
import { eastOf } from '../chartList';
import { hatchPattern } from '../hatch';
import type { getTile } from '../MbtilesChartStore';
import {
  decodeEncTile,
  ENC_TILE_SIZE,
  type EncDrawOptions,
  type EncFeature,
  sourceTileOf,
  type TileTransform,
} from './decodeEncTile';
import { type EncFeaturesAt, encFeaturesAt } from './encFeaturesAt';
import { drawAreasAndLines, drawEncMarks, drawEncTile } from './portrayal/drawEncTile';
import { type CellOnMap, type CellOutline, clipToOwnArea, outlinesOnTile, ownAreaTest } from './sharedCells';
import { encSymbolImage, loadSymbols } from './symbolImages';

/** A chart with vector tiles. */
export type EncChart = Pick<MbtilesDescription, 'name' | 'minZoom' | 'maxZoom' | 'bounds'> & { id: string };

/** Returns a chart's tile, or null where it has none. */
type GetTile = typeof getTile;

/** What was drawn on a tile. Needed for hit tests, and by `drawMarks`. */
interface DrawnTile {
  key: string;
  features: readonly EncFeature[];
  transform: TileTransform;
  /** If other charts have cells on this tile too, the cells of all charts here; otherwise empty. */
  outlines: readonly CellOutline[];
}

/** Fired on the map when all visible tiles of a chart are drawn. */
export const CHART_DRAWN = 'chartdrawn';

const NOTHING: EncFeaturesAt = { objects: [], areas: [], lines: [] };

const gridOptions = ({ name, minZoom, bounds }: EncChart): GridLayerOptions => ({
  tileSize: ENC_TILE_SIZE,
  minZoom,
  maxZoom: CLOSEST_ZOOM,
  updateWhenIdle: true,
  updateWhenZooming: false,
  attribution: escapeHtml(name),
  // Leaflet would draw nothing within bounds that cross 180°.
  ...(bounds &&
    bounds[0] >= -180 &&
    eastOf(bounds[0], bounds[2]) <= 180 && {
      bounds: [
        [bounds[1], bounds[0]],
        [bounds[3], bounds[2]],
      ],
    }),
});

/** Creates the canvas of a tile in the resolution of the screen. */
function tileCanvas() {
  const canvas = document.createElement('canvas');
  const pixelRatio = Math.min(2, window.devicePixelRatio || 1);
  canvas.width = ENC_TILE_SIZE * pixelRatio;
  canvas.height = ENC_TILE_SIZE * pixelRatio;
  return { canvas, pixelRatio };
}

const keyOf = ({ z, x, y }: TileAddress) => `${z}/${x}/${y}`;

/** Hatches a whole tile, so that a tile that failed doesn't look like water without dangers. */
function hatchTile(canvas: HTMLCanvasElement): void {
  const context = canvas.getContext('2d');
  const pattern = context && hatchPattern(context);
  if (!pattern) return;
  context.resetTransform();
  context.fillStyle = pattern;
  context.fillRect(0, 0, canvas.width, canvas.height);
}

/** Returns the bytes of a vector tile, unpacked if they are gzipped. */
async function bytesOf(tile: Blob): Promise<Uint8Array> {
  const bytes = new Uint8Array(await tile.arrayBuffer());
  const isGzipped = bytes[0] === 0x1f && bytes[1] === 0x8b;
  if (!isGzipped) return bytes;
  const unpacked = tile.stream().pipeThrough(new DecompressionStream('gzip'));
  return new Uint8Array(await boundedResponse(new Response(unpacked)).arrayBuffer());
}

/** Draws the vector tiles of a chart, and keeps the features of those on the map for hit tests. */
export class EncGridLayer extends GridLayer {
  private readonly chart: EncChart;
  private readonly drawOptions: EncDrawOptions;
  private readonly getTile: GetTile;
  /** The cells of all charts on the map. This chart is clipped where another one's cell is drawn instead. */
  private readonly cells: readonly CellOnMap[];
  private readonly drawnTiles = new Map<HTMLElement, DrawnTile>();
  /** The drawing of each tile, by the tile's key: `drawMarks` waits for it. Resolves to null if the chart has no tile there. */
  private readonly drawings = new Map<string, Promise<DrawnTile | null>>();
  /** Keys of tiles that the chart doesn't have. */
  private readonly missingTiles = new Set<string>();

  constructor(chart: EncChart, drawOptions: EncDrawOptions, getTile: GetTile, cells: readonly CellOnMap[]) {
    super(gridOptions(chart));
    this.chart = chart;
    this.drawOptions = drawOptions;
    this.getTile = getTile;
    this.cells = cells;
    this.on('tileunload', ({ tile, coords }: TileEvent) => {
      this.drawnTiles.delete(tile);
      this.drawings.delete(keyOf(coords));
    });
    this.on('load', () => this._map?.fire(CHART_DRAWN));
  }

  override createTile(coords: Coords, done: DoneCallback): HTMLElement {
    const { canvas, pixelRatio } = tileCanvas();
    const drawing = this.draw(coords, canvas, pixelRatio);
    this.drawings.set(keyOf(coords), drawing);
    drawing.then(
      () => done(undefined, canvas),
      (error) => {
        console.warn(`[charts] ${this.chart.id} ${keyOf(coords)}:`, error);
        hatchTile(canvas);
        done(undefined, canvas);
      },
    );
    return canvas;
  }

  /** Draws the marks of a tile that this chart shares with others. On such tiles `draw` leaves them out. */
  async drawMarks(coords: Coords, canvas: HTMLCanvasElement, pixelRatio: number): Promise<void> {
    await null; // the map can request the marks just before the tile itself
    const tile = await this.drawings.get(keyOf(coords))?.catch(() => null);
    const context = canvas.getContext('2d');
    if (!tile || !context || tile.outlines.length === 0) return;
    const { features, transform, outlines } = tile;
    context.scale(pixelRatio, pixelRatio);
    drawEncMarks(
      context,
      features,
      transform,
      this.drawOptions.palette,
      encSymbolImage,
      ownAreaTest(outlines),
    );
  }

  private async draw(
    coords: Coords,
    canvas: HTMLCanvasElement,
    pixelRatio: number,
  ): Promise<DrawnTile | null> {
    const source = await this.nearestSource(coords);
    if (!source) return null;
    const { bytes, transform } = source;
    const { palette } = this.drawOptions;
    const features = decodeEncTile(bytes, coords.z, this.drawOptions);
    await loadSymbols(
      features.flatMap(({ style }) => (style.iconSvg && style.label === undefined ? style.iconSvg : [])),
    );
    const context = canvas.getContext('2d');
    if (!context || !this._map) return null;
    context.scale(pixelRatio, pixelRatio);
    const outlines = outlinesOnTile(this.chart.id, this.cells, coords);
    if (outlines.length === 0) {
      drawEncTile(context, features, transform, palette, encSymbolImage);
    } else {
      drawAreasAndLines(context, features, transform, palette);
      const mask = new OffscreenCanvas(canvas.width, canvas.height).getContext('2d');
      mask?.scale(pixelRatio, pixelRatio);
      if (mask) clipToOwnArea(context, mask, outlines);
    }
    const tile = { key: keyOf(coords), features, transform, outlines };
    this.drawnTiles.set(canvas, tile);
    return tile;
  }

  /** Returns the chart's tile that covers a tile of the map: at the same zoom or, if it has none, at the nearest lower one. */
  private async nearestSource(coords: Coords) {
    const { id, minZoom, maxZoom } = this.chart;
    for (let zoom = Math.min(coords.z, maxZoom); zoom >= minZoom; zoom--) {
      const { tile, transform } = sourceTileOf(coords, zoom);
      const key = keyOf(tile);
      if (this.missingTiles.has(key)) continue;
      const source = await this.getTile(id, tile.z, tile.x, tile.y);
      if (source) return { bytes: await bytesOf(source), transform };
      this.missingTiles.add(key);
    }
    return null;
  }

  /** Hit test: returns the chart's features at a position. Null while the tile there is still being drawn. */
  featuresAt({ lat, lng }: LatLng): EncFeaturesAt | null {
    const z = this._map.getZoom();
    const { x, y } = this._map.project([lat, foldLongitude(lng)], z);
    const column = Math.floor(x / ENC_TILE_SIZE);
    const row = Math.floor(y / ENC_TILE_SIZE);
    const key = keyOf({ z, x: column, y: row });
    const tile = [...this.drawnTiles.values()].find((drawnTile) => drawnTile.key === key);
    if (!tile) return this.isLoading() ? null : NOTHING;
    const spot = { x: x - column * ENC_TILE_SIZE, y: y - row * ENC_TILE_SIZE };
    const isOwnArea = ownAreaTest(tile.outlines)(spot);
    return isOwnArea ? encFeaturesAt(tile.features, tile.transform, spot) : NOTHING;
  }
}

/** Draws a chart's marks above the areas of all charts, so that a buoy on the border of two charts isn't cut off. */
export class EncMarksLayer extends GridLayer {
  private readonly chartLayer: EncGridLayer;

  constructor(chartLayer: EncGridLayer) {
    super(chartLayer.options);
    this.chartLayer = chartLayer;
  }

  override createTile(coords: Coords, done: DoneCallback): HTMLElement {
    const { canvas, pixelRatio } = tileCanvas();
    void this.chartLayer.drawMarks(coords, canvas, pixelRatio).then(() => done(undefined, canvas));
    return canvas;
  }
}
