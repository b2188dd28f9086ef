import { useCallback, useState } from 'react';
import type { Frame } from '../../core/map/canvas/mercator';
import { coastTileFromWorker } from './landWorkerClient';

const TILE_PX = 256;
const ONLY_LAND = { land: '#000', coast: '#000', grid: 'transparent' };
/** Limit of the cache, about three screens full. It is exceeded if more tiles are visible. */
const MAX_CACHED_TILES = 100;

/** Images of the land by tile; null while an image is being drawn, or if that has failed. */
const landImages = new Map<string, ImageBitmap | null>();
const keyOf = (zoom: number, x: number, y: number) => `${zoom}/${x}/${y}`;

interface LandTile {
  zoom: number;
  x: number;
  y: number;
  left: number;
  top: number;
  sizePx: number;
}

/** The tiles that cover a frame. A frame wider than the world contains some of them several times. */
function tilesBelow({ zoom, worldPx, left, top, width, height }: Frame): LandTile[] {
  const z = Math.max(0, Math.round(zoom));
  const count = 2 ** z;
  const sizePx = worldPx / count;
  const tiles: LandTile[] = [];
  for (let row = Math.max(0, Math.floor(top / sizePx)); row < count && row * sizePx < top + height; row++)
    for (let column = Math.floor(left / sizePx); column * sizePx < left + width; column++)
      tiles.push({
        zoom: z,
        x: ((column % count) + count) % count,
        y: row,
        left: column * sizePx - left,
        top: row * sizePx - top,
        sizePx,
      });
  return tiles;
}

/** Erases the land within a tile. Until the tile's own image has been drawn, uses the matching part of a coarser one. */
function erase(context: CanvasRenderingContext2D, { zoom, x, y, left, top, sizePx }: LandTile) {
  for (let up = 0; up <= zoom; up++) {
    const image = landImages.get(keyOf(zoom - up, x >> up, y >> up));
    if (!image) continue;
    const part = image.width / 2 ** up;
    const [fromX, fromY] = [(x % 2 ** up) * part, (y % 2 ** up) * part];
    context.drawImage(image, fromX, fromY, part, part, left, top, sizePx, sizePx);
    return;
  }
}

async function draw({ zoom, x, y }: LandTile) {
  const key = keyOf(zoom, x, y);
  landImages.set(key, null);
  const ratio = Math.ceil(devicePixelRatio);
  try {
    landImages.set(key, await coastTileFromWorker({ x, y, zoom, dots: TILE_PX * ratio, ratio }, ONLY_LAND));
  } catch {} // `CoastLayer` reports the failure
}

function forgetOldest(visibleKeys: ReadonlySet<string>) {
  for (const [key, image] of landImages) {
    if (landImages.size <= MAX_CACHED_TILES) return;
    if (!image || visibleKeys.has(key)) continue;
    image.close();
    landImages.delete(key);
  }
}

/**
 * Returns a function that erases the land from a layer's canvas, for layers that only apply to the sea. It is replaced by a new
 * function whenever more land has been drawn, so that the layer is repainted.
 */
export function useLandCut(): (context: CanvasRenderingContext2D, frame: Frame) => void {
  const [drawCount, setDrawCount] = useState(0);
  // biome-ignore lint/correctness/useExhaustiveDependencies: a new function each time that land was drawn
  return useCallback(
    (context, frame) => {
      const tiles = tilesBelow(frame);
      const visibleTiles = new Map(tiles.map((tile) => [keyOf(tile.zoom, tile.x, tile.y), tile]));
      const missing = [...visibleTiles].flatMap(([key, tile]) => (landImages.has(key) ? [] : [tile]));
      if (missing.length > 0) {
        forgetOldest(new Set(visibleTiles.keys()));
        void Promise.all(missing.map(draw)).then(() => setDrawCount((count) => count + 1));
      }
      context.globalCompositeOperation = 'destination-out';
      for (const tile of tiles) erase(context, tile);
      context.globalCompositeOperation = 'source-over';
    },
    [drawCount],
  );
}
