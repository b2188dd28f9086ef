import { type Coords, type DoneCallback, GridLayer } from 'leaflet';
import { useEffect, useMemo } from 'react';
import { escapeHtml } from '../core/map/markup';
import { useZoom } from '../core/map/useChartView';
import type { ZIndexes } from './activeCharts';
import type { MbtilesChartRecord } from './chartDatabase';
import { MAX_ENLARGED_LEVELS } from './charted/rasterChart';
import { getTile } from './MbtilesChartStore';
import { useChartTiles } from './useChartTiles';

/** Data URL of a transparent pixel. */
const TRANSPARENT =
  'data:image/png;base64,iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNkYGBgAAAABQABijPjAAAAAABJRU5ErkJggg==';

/** Cache size in tiles, about 20 screens. A boat's chart stays open for weeks, and each tile takes memory. */
const MAX_CACHED_TILES = 1000;

type ChartOfTiles = Pick<MbtilesChartRecord, 'id' | 'name' | 'minZoom' | 'maxZoom'>;

/** Reads the tiles of a chart, and caches them as object URLs. */
class TileCache {
  private readonly chart: ChartOfTiles;
  /** The object URL of each cached tile. */
  private readonly addresses = new Map<string, string>();
  private isOpen = false;

  constructor(chart: ChartOfTiles) {
    this.chart = chart;
  }

  /** Starts caching. Returns the clean-up function, which releases all tiles. */
  open() {
    this.isOpen = true;
    return () => {
      this.isOpen = false;
      this.release(this.addresses.size);
    };
  }

  /**
   * Returns the object URL of a tile. If the chart lacks this tile, returns the one that contains its area at a lower zoom, and
   * the number of zoom `levels` between the two. Without any such tile, returns a transparent image.
   */
  async closest({ x, y, z }: Pick<Coords, 'x' | 'y' | 'z'>) {
    for (let levels = 0; levels <= Math.min(MAX_ENLARGED_LEVELS, z - this.chart.minZoom); levels++) {
      const address = await this.addressOf({ z: z - levels, x: x >> levels, y: y >> levels });
      if (address) return { address, levels };
    }
    return { address: TRANSPARENT, levels: 0 };
  }

  private async addressOf({ z, x, y }: Pick<Coords, 'x' | 'y' | 'z'>): Promise<string | null> {
    const tile = `${z}/${x}/${y}`;
    const cachedAddress = this.addresses.get(tile);
    if (cachedAddress) return cachedAddress;
    const data = await getTile(this.chart.id, z, x, y);
    if (!data || !this.isOpen) return null;
    // Another request can have cached the tile meanwhile: when zoomed out, the map shows the world twice.
    const addedAddress = this.addresses.get(tile);
    if (addedAddress) return addedAddress;
    const address = URL.createObjectURL(data);
    this.addresses.set(tile, address);
    this.release(this.addresses.size - MAX_CACHED_TILES);
    return address;
  }

  /** Removes the oldest tiles from the cache. */
  private release(count: number) {
    for (const [tile, address] of [...this.addresses].slice(0, Math.max(0, count))) {
      URL.revokeObjectURL(address);
      this.addresses.delete(tile);
    }
  }
}

/** Which tiles of a chart a layer draws: those at their own zoom, or enlarged ones where these are missing. */
type Part = 'sharp' | 'enlarged';

/** Enlarged tiles are drawn so much lower: below the sharp ones of all charts, which they must not hide. */
const ENLARGED_Z_OFFSET = 100;

class MBTilesGridLayer extends GridLayer {
  private readonly tileCache: TileCache;
  private readonly part: Part;

  constructor({ name, minZoom, maxZoom }: ChartOfTiles, tileCache: TileCache, part: Part) {
    const attribution = `&copy; ${escapeHtml(name)} (MBTiles)`;
    super({ tileSize: 256, minZoom, maxNativeZoom: maxZoom, attribution, className: 'raster-chart' });
    this.tileCache = tileCache;
    this.part = part;
  }

  override createTile(coords: Coords, done: DoneCallback): HTMLElement {
    const tile = document.createElement('div');
    tile.style.overflow = 'hidden';
    const image = document.createElement('img');
    image.alt = '';
    image.setAttribute('role', 'presentation');
    image.onload = () => done(undefined, tile);
    image.onerror = () => done(new Error('Failed to load MBTiles tile'), tile);
    tile.append(image);
    void this.tileCache.closest(coords).then(({ address, levels }) => {
      const isShown = (this.part === 'enlarged') === levels > 0;
      const enlargement = 2 ** levels;
      /** Shifts the enlarged image so that the part for this tile is visible. */
      const offset = (columnOrRow: number) => `${-100 * (columnOrRow % enlargement)}%`;
      Object.assign(image.style, {
        position: 'absolute',
        width: `${100 * enlargement}%`,
        height: `${100 * enlargement}%`,
        left: offset(coords.x),
        top: offset(coords.y),
      });
      image.src = isShown ? address : TRANSPARENT;
    });
    return tile;
  }
}

interface MBTilesChartLayerProps {
  chart: ChartOfTiles;
  opacity: number;
  zIndexes: ZIndexes;
}

/** Draws a raster chart in two layers: its sharp tiles, and enlarged ones. */
export function MBTilesChartLayer({ chart, opacity, zIndexes }: MBTilesChartLayerProps) {
  const { id, name, minZoom, maxZoom } = chart;
  const record = useMemo(() => ({ id, name, minZoom, maxZoom }), [id, name, minZoom, maxZoom]);
  const tileCache = useMemo(() => new TileCache(record), [record]);
  useEffect(() => tileCache.open(), [tileCache]);
  // Above `maxZoom`, Leaflet enlarges all tiles, even those that the layer takes for sharp.
  const isAllEnlarged = Math.round(useZoom()) > maxZoom;
  const { sharp, enlarged } = zIndexes;
  const shared = { chart: record, tileCache, opacity };
  return (
    <>
      <Tiles {...shared} part="sharp" zIndex={isAllEnlarged ? enlarged : sharp} />
      <Tiles {...shared} part="enlarged" zIndex={enlarged - ENLARGED_Z_OFFSET} />
    </>
  );
}

interface TilesProps {
  chart: ChartOfTiles;
  tileCache: TileCache;
  part: Part;
  opacity: number;
  zIndex: number;
}

function Tiles({ chart, tileCache, part, opacity, zIndex }: TilesProps) {
  const layer = useMemo(() => new MBTilesGridLayer(chart, tileCache, part), [chart, tileCache, part]);
  useChartTiles(layer, opacity, zIndex);
  return null;
}
