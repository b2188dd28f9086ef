import { type Coords, type DoneCallback, GridLayer, type GridLayerOptions } from 'leaflet';
import { useEffect, useMemo, useState } from 'react';
import type { TileAddress } from '../../common/mbtiles';
import { escapeHtml } from '../core/map/markup';
import { ENLARGED_Z_INDEX, type ShownChart } from './activeCharts';
import type { MbtilesChartRecord } from './chartDatabase';
import { rasterChart } from './charted/rasterChart';
import { getTile } from './MbtilesChartStore';
import { useChartTiles } from './useChartTiles';

/** Cache size in tiles. A boat's chart stays open for weeks, and each tile takes memory. */
const MAX_CACHED_TILES = 500;

/** Returns a function that reads a chart's tiles and caches the latest ones: many tiles of the map show a part of the same enlarged one. */
function tileReader(chartId: string) {
  const tiles = new Map<string, Promise<Blob | null>>();
  return ({ z, x, y }: TileAddress) => {
    const key = `${z}/${x}/${y}`;
    const tile = tiles.get(key) ?? getTile(chartId, z, x, y);
    tiles.set(key, tile);
    const [oldest = key] = tiles.keys();
    if (tiles.size > MAX_CACHED_TILES) tiles.delete(oldest);
    return tile;
  };
}

/** Returns what a chart that is enlarged so many times shows in a tile of the map. Null where its own tile is missing or damaged. */
async function imageIn(
  { z, x, y }: TileAddress,
  readTile: ReturnType<typeof tileReader>,
  enlargement = 1,
  opacity = '',
) {
  const levels = Math.log2(enlargement);
  const data = await readTile({ z: z - levels, x: x >> levels, y: y >> levels });
  if (!data) return null;
  const image = document.createElement('img');
  image.alt = '';
  /** Shifts the enlarged image so that the part for this tile is visible. */
  const offset = (columnOrRow: number) => `${-100 * (columnOrRow % enlargement)}%`;
  Object.assign(image.style, {
    position: 'absolute',
    width: `${100 * enlargement}%`,
    height: `${100 * enlargement}%`,
    left: offset(x),
    top: offset(y),
    opacity,
  });
  image.src = URL.createObjectURL(data);
  const decoded = image.decode().finally(() => URL.revokeObjectURL(image.src));
  return decoded.then(() => image).catch(() => null);
}

type ImagesIn = (tile: TileAddress) => Promise<(HTMLImageElement | null)[]>;

class MBTilesGridLayer extends GridLayer {
  private readonly imagesIn: ImagesIn;

  constructor(imagesIn: ImagesIn, options?: GridLayerOptions) {
    super({ ...options, className: 'raster-chart' });
    this.imagesIn = imagesIn;
  }

  override createTile(coords: Coords, done: DoneCallback): HTMLElement {
    const tile = document.createElement('div');
    tile.style.overflow = 'hidden';
    void this.imagesIn(coords).then((images) => {
      tile.append(...images.filter((image) => image !== null));
      done(undefined, tile);
    });
    return tile;
  }
}

interface MBTilesChartLayerProps {
  chart: Pick<MbtilesChartRecord, 'id' | 'name' | 'minZoom' | 'maxZoom'>;
  opacity: number;
  zIndex: number;
}

/** Draws a raster chart where it has tiles for the zoom. `EnlargedCharts` draws the others. */
export function MBTilesChartLayer({ chart, opacity, zIndex }: MBTilesChartLayerProps) {
  const { id, name, minZoom, maxZoom } = chart;
  const layer = useMemo(() => {
    const attribution = `&copy; ${escapeHtml(name)} (MBTiles)`;
    const readTile = tileReader(id);
    const options = { minZoom, maxZoom, attribution };
    return new MBTilesGridLayer(async (tile) => [await imageIn(tile, readTile)], options);
  }, [id, name, minZoom, maxZoom]);
  useChartTiles(layer, opacity, zIndex);
  return null;
}

/**
 * Draws raster charts, the lowest first, where they lack tiles for the zoom. The least enlarged one lies on top. Other charts need another
 * `key`.
 */
export function EnlargedCharts({ charts }: { charts: readonly ShownChart[] }) {
  const [layer] = useState(() => {
    const sources = charts.map(({ meta }, i) => ({
      chart: rasterChart(meta, meta.source === 'mounted'),
      readTile: tileReader(meta.id),
      opacity: `var(--opacity-${i})`,
    }));
    return new MBTilesGridLayer(async (tile) => {
      await Promise.all(sources.map(({ chart }) => chart.lookUp([tile])));
      const enlarged = sources
        .map((source) => ({ ...source, enlargement: source.chart.enlargementAt(tile) ?? 1 }))
        .filter(({ enlargement }) => enlargement > 1)
        .sort((a, b) => b.enlargement - a.enlargement);
      return Promise.all(
        enlarged.map(({ readTile, enlargement, opacity }) => imageIn(tile, readTile, enlargement, opacity)),
      );
    });
  });
  useChartTiles(layer, 1, ENLARGED_Z_INDEX);
  useEffect(() => {
    for (const [i, { opacity }] of charts.entries())
      layer.getContainer()?.style.setProperty(`--opacity-${i}`, String(opacity));
  }, [layer, charts]);
  return null;
}
