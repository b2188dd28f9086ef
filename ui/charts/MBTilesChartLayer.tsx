import { type Coords, type DoneCallback, GridLayer, type GridLayerOptions } from 'leaflet';
import { useEffect, useMemo } from 'react';
import type { TileAddress } from '../../common/mbtiles';
import { escapeHtml } from '../core/map/markup';
import { ENLARGED_Z_INDEX, type ShownChart } from './activeCharts';
import type { MbtilesChartRecord } from './chartDatabase';
import { tilesOver } from './charted/rasterChart';
import { getTile } from './MbtilesChartStore';
import { useChartTiles } from './useChartTiles';

/** Cache size in tiles, about 10 screens. A boat's chart stays open for weeks, and each tile takes memory. */
const MAX_CACHED_TILES = 500;

/** Reads the tiles of a chart, and caches them as object URLs. */
class TileCache {
  private readonly chartId: string;
  /** The object URL of each tile, null where the chart has none: all enlarged ones ask for the same missing tiles. */
  private readonly addresses = new Map<string, Promise<string | null>>();
  private isOpen = false;

  constructor(chartId: string) {
    this.chartId = chartId;
  }

  /** Starts caching. Returns the clean-up function, which releases all tiles. */
  open() {
    this.isOpen = true;
    return () => {
      this.isOpen = false;
      this.release(this.addresses.size);
    };
  }

  /** Returns the object URL of the first of these tiles that the chart has, and its zoom. */
  async first(tiles: readonly TileAddress[]) {
    for (const tile of tiles) {
      const address = await this.addressOf(tile);
      if (address) return { address, zoom: tile.z };
    }
    return null;
  }

  private addressOf({ z, x, y }: TileAddress): Promise<string | null> {
    const tile = `${z}/${x}/${y}`;
    const cached = this.addresses.get(tile);
    if (cached) return cached;
    const address = getTile(this.chartId, z, x, y).then((data) =>
      data && this.isOpen ? URL.createObjectURL(data) : null,
    );
    this.addresses.set(tile, address);
    address.catch(() => this.addresses.delete(tile));
    this.release(this.addresses.size - MAX_CACHED_TILES);
    return address;
  }

  /** Removes the oldest tiles from the cache. */
  private release(count: number) {
    for (const [tile, address] of [...this.addresses].slice(0, Math.max(0, count))) {
      void address.then(
        (url) => url && URL.revokeObjectURL(url),
        () => {},
      );
      this.addresses.delete(tile);
    }
  }
}

/** A chart's tile that contains a tile of the map. */
interface Picture {
  address: string;
  zoom: number;
  opacity?: string;
}

type PicturesAt = (tile: TileAddress) => Promise<(Picture | null)[]>;

/** Draws raster charts. In each tile of the map, the most detailed picture lies on top, and among equal ones the last. */
class MBTilesGridLayer extends GridLayer {
  private readonly picturesAt: PicturesAt;

  constructor(picturesAt: PicturesAt, options?: GridLayerOptions) {
    super({ ...options, className: 'raster-chart' });
    this.picturesAt = picturesAt;
  }

  override createTile(coords: Coords, done: DoneCallback): HTMLElement {
    const tile = document.createElement('div');
    tile.style.overflow = 'hidden';
    const draw = async () => {
      const pictures = (await this.picturesAt(coords)).filter((picture) => picture !== null);
      const images = pictures.sort((a, b) => a.zoom - b.zoom).map((picture) => imageOf(picture, coords));
      tile.append(...images);
      await Promise.all(images.map((image) => image.decode()));
    };
    draw().then(
      () => done(undefined, tile),
      (error) => done(error, tile),
    );
    return tile;
  }
}

function imageOf({ address, zoom, opacity = '' }: Picture, { x, y, z }: TileAddress): HTMLImageElement {
  const enlargement = 2 ** (z - zoom);
  const size = `${100 * enlargement}%`;
  /** Shifts the enlarged image so that the part for this tile is visible. */
  const offset = (columnOrRow: number) => `${-100 * (columnOrRow % enlargement)}%`;
  const image = document.createElement('img');
  image.alt = '';
  image.src = address;
  const position = { position: 'absolute', width: size, height: size, left: offset(x), top: offset(y) };
  Object.assign(image.style, position, { opacity });
  return image;
}

interface MBTilesChartLayerProps {
  chart: Pick<MbtilesChartRecord, 'id' | 'name' | 'minZoom' | 'maxZoom'>;
  opacity: number;
  zIndex: number;
}

/** Draws a raster chart where it has tiles for the zoom. `EnlargedCharts` draws the others. */
export function MBTilesChartLayer({ chart, opacity, zIndex }: MBTilesChartLayerProps) {
  const { id, name, minZoom, maxZoom } = chart;
  const tileCache = useMemo(() => new TileCache(id), [id]);
  useEffect(() => tileCache.open(), [tileCache]);
  const layer = useMemo(() => {
    const attribution = `&copy; ${escapeHtml(name)} (MBTiles)`;
    const options = { minZoom, maxZoom, attribution };
    return new MBTilesGridLayer(async (tile) => [await tileCache.first([tile])], options);
  }, [name, minZoom, maxZoom, tileCache]);
  useChartTiles(layer, opacity, zIndex);
  return null;
}

/** Draws raster charts, the lowest first, where they lack tiles for the zoom. The least enlarged one lies on top. */
export function EnlargedCharts({ charts }: { charts: readonly ShownChart[] }) {
  const ids = charts.map(({ id }) => id).join('/');
  // biome-ignore lint/correctness/useExhaustiveDependencies: a new opacity doesn't load the tiles again
  const sources = useMemo(
    () => charts.map(({ meta }) => ({ meta, tileCache: new TileCache(meta.id) })),
    [ids],
  );
  useEffect(() => {
    const closes = sources.map(({ tileCache }) => tileCache.open());
    return () => {
      for (const close of closes) close();
    };
  }, [sources]);
  const layer = useMemo(() => {
    const pictureOf = async ({ meta, tileCache }: (typeof sources)[number], i: number, tile: TileAddress) => {
      const picture = await tileCache.first(tilesOver(meta, tile));
      return picture && picture.zoom < tile.z ? { ...picture, opacity: `var(--opacity-${i})` } : null;
    };
    return new MBTilesGridLayer((tile) =>
      Promise.all(sources.map((source, i) => pictureOf(source, i, tile))),
    );
  }, [sources]);
  useChartTiles(layer, 1, ENLARGED_Z_INDEX);
  useEffect(() => {
    for (const [i, { opacity }] of charts.entries())
      layer.getContainer()?.style.setProperty(`--opacity-${i}`, String(opacity));
  }, [layer, charts]);
  return null;
}
