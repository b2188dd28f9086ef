import { type Coords, type DoneCallback, GridLayer, type GridLayerOptions } from 'leaflet';
import { useEffect, useState } from 'react';
import { type TileAddress, tileAndParents } from '../../common/mbtiles';
import { escapeHtml } from '../core/map/markup';
import { ENLARGED_Z_INDEX, type ShownChart } from './activeCharts';
import type { MbtilesChartRecord } from './chartDatabase';
import { rasterChart } from './charted/rasterChart';
import { getTile } from './MbtilesChartStore';
import { useChartTiles } from './useChartTiles';

/** Cache size in tiles. A boat's chart stays open for weeks, and each tile takes memory. */
const MAX_CACHED_TILES = 500;

/** Returns a function that reads a chart's tiles and caches them: many tiles of the map show a part of the same enlarged one. */
function tileReader(chartId: string) {
  const tiles = new Map<string, Promise<Blob | null>>();
  return ({ z, x, y }: TileAddress) => {
    const key = `${z}/${x}/${y}`;
    const tile = tiles.get(key) ?? getTile(chartId, z, x, y);
    tiles.set(key, tile);
    void tile.then((data) => data ?? tiles.delete(key)); // it may only have failed
    if (tiles.size > MAX_CACHED_TILES) tiles.clear();
    return tile;
  };
}

/** A chart whose tiles are drawn. */
const sourceOf = (meta: MbtilesChartRecord) => ({
  chart: rasterChart(meta, meta.source === 'mounted'),
  readTile: tileReader(meta.id),
});
type Source = ReturnType<typeof sourceOf>;

/** The tile that contains another one, so many times as large. */
const tileOver = (tile: TileAddress, times: number) =>
  tileAndParents(tile, Math.log2(times)).at(-1) as TileAddress;

/** How many times a chart is enlarged in a tile of the map; null where it has no data. */
async function enlargementIn({ chart }: Source, tile: TileAddress): Promise<number | null> {
  await chart.lookUp([tile]);
  return chart.enlargementAt(tile) ?? null;
}

/** Draws what a chart shows in a tile of the map when it is enlarged so many times: nothing where its own tile is missing or damaged. */
async function pictureOf({ readTile }: Source, tile: TileAddress, times: number) {
  const canvas = document.createElement('canvas');
  const px = 256 * Math.ceil(devicePixelRatio); // the map's tiles have 256 pixels of the page
  Object.assign(canvas, { width: px, height: px });
  Object.assign(canvas.style, { position: 'absolute', width: '100%' });
  const context = canvas.getContext('2d', { willReadFrequently: true }) as CanvasRenderingContext2D;
  const data = await readTile(tileOver(tile, times));
  const image = data && (await createImageBitmap(data).catch(() => null));
  const [left, top] = [-px * (tile.x % times), -px * (tile.y % times)];
  if (image) context.drawImage(image, left, top, px * times, px * times);
  return context;
}

/** Whether nothing behind a picture shows through. Some of its pixels tell. */
function isOpaque(picture: CanvasRenderingContext2D): boolean {
  const { data } = picture.getImageData(0, 0, picture.canvas.width, picture.canvas.height);
  for (let alpha = 3; alpha < data.length; alpha += 64) if (data[alpha] !== 255) return false;
  return true;
}

/**
 * Draws a chart in a tile of the map. Behind the edge of a harbour plan, which is transparent, lies the chart's overview. A chart that is
 * transparent everywhere only has a few marks, which mustn't appear twice.
 */
async function drawChart(source: Source, tile: TileAddress, enlargement: number): Promise<HTMLElement> {
  const picture = await pictureOf(source, tile, enlargement);
  picture.globalCompositeOperation = 'destination-over';
  let behind = picture;
  for (let times = enlargement; !isOpaque(behind); ) {
    const coarser = await enlargementIn(source, tileOver(tile, 2 * times));
    if (!coarser) return picture.canvas;
    times *= 2 * coarser;
    behind = await pictureOf(source, tile, times);
  }
  picture.drawImage(behind.canvas, 0, 0);
  return picture.canvas;
}

/** Creates a layer that shows these pictures in each tile of the map, the last one on top. */
function layerOf(picturesIn: (tile: TileAddress) => Promise<HTMLElement[]>, options?: GridLayerOptions) {
  const createTile = (coords: Coords, done: DoneCallback) => {
    const tile = document.createElement('div');
    void picturesIn(coords).then((pictures) => {
      tile.append(...pictures);
      done(undefined, tile);
    });
    return tile;
  };
  return Object.assign(new GridLayer({ ...options, className: 'raster-chart' }), { createTile });
}

interface MBTilesChartLayerProps {
  chart: MbtilesChartRecord;
  opacity: number;
  zIndex: number;
}

/** Draws a raster chart where it has tiles for the zoom. `EnlargedCharts` draws the others. Another chart needs another `key`. */
export function MBTilesChartLayer({ chart, opacity, zIndex }: MBTilesChartLayerProps) {
  const [layer] = useState(() => {
    const { name, minZoom, maxZoom } = chart;
    const source = sourceOf(chart);
    const picturesIn = async (tile: TileAddress) =>
      (await source.readTile(tile)) ? [await drawChart(source, tile, 1)] : [];
    return layerOf(picturesIn, { minZoom, maxZoom, attribution: `&copy; ${escapeHtml(name)} (MBTiles)` });
  });
  useChartTiles(layer, opacity, zIndex);
  return null;
}

/**
 * Draws raster charts, the lowest first, where they lack tiles for the zoom. The least enlarged one lies on top. Other charts need another
 * `key`.
 */
export function EnlargedCharts({ charts }: { charts: readonly ShownChart[] }) {
  const [layer] = useState(() => {
    const sources = charts.map(({ meta }) => sourceOf(meta));
    return layerOf(async (tile) => {
      const pictures = sources.map(async (source, i) => {
        const enlargement = (await enlargementIn(source, tile)) ?? 1;
        const picture = enlargement > 1 && (await drawChart(source, tile, enlargement));
        if (picture) picture.style.opacity = `var(--opacity-${i})`;
        return picture ? [{ picture, enlargement }] : [];
      });
      const drawn = (await Promise.all(pictures)).flat();
      return drawn.sort((a, b) => b.enlargement - a.enlargement).map(({ picture }) => picture);
    });
  });
  useChartTiles(layer, 1, ENLARGED_Z_INDEX);
  useEffect(() => {
    for (const [i, { opacity }] of charts.entries())
      layer.getContainer()?.style.setProperty(`--opacity-${i}`, String(opacity));
  }, [layer, charts]);
  return null;
}
