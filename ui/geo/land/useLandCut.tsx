import { useCallback, useState } from 'react';
import type { Frame } from '../../core/map/canvas/mercator';
import { coastTileFromWorker } from './landWorkerClient';

const TILE_PX = 256;
const ONLY_LAND = { land: '#000', coast: '#000', grid: 'transparent' };
/** Some three screens full; a large screen has more. */
const MAX_CACHED_TILES = 100;

/** The land's pictures by tile; null for one that is being drawn, or couldn't be. */
const pictures = new Map<string, ImageBitmap | null>();
const keyOf = (zoom: number, x: number, y: number) => `${zoom}/${x}/${y}`;

interface LandTile {
  zoom: number;
  x: number;
  y: number;
  left: number;
  top: number;
  sizePx: number;
}

/** The tiles below a frame, each as often as the frame shows it. */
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

/** Erases the land below a tile; as long as its own picture isn't there, with a part of a wider one. */
function erase(context: CanvasRenderingContext2D, { zoom, x, y, left, top, sizePx }: LandTile) {
  for (let up = 0; up <= zoom; up++) {
    const picture = pictures.get(keyOf(zoom - up, x >> up, y >> up));
    if (!picture) continue;
    const part = picture.width / 2 ** up;
    const [fromX, fromY] = [(x % 2 ** up) * part, (y % 2 ** up) * part];
    context.drawImage(picture, fromX, fromY, part, part, left, top, sizePx, sizePx);
    return;
  }
}

async function draw({ zoom, x, y }: LandTile) {
  const key = keyOf(zoom, x, y);
  pictures.set(key, null);
  const ratio = Math.ceil(devicePixelRatio);
  try {
    pictures.set(key, await coastTileFromWorker({ x, y, zoom, dots: TILE_PX * ratio, ratio }, ONLY_LAND));
  } catch {} // the coast layer tells the sailor
}

function forgetOldest(shown: ReadonlySet<string>) {
  for (const [key, picture] of pictures) {
    if (pictures.size <= MAX_CACHED_TILES) return;
    if (!picture || shown.has(key)) continue;
    picture.close();
    pictures.delete(key);
  }
}

/**
 * Gives a function that erases the land from what a layer has painted of the sea. It becomes another one, so that the layer
 * paints anew, when a finer coast is there.
 */
export function useLandCut(): (context: CanvasRenderingContext2D, frame: Frame) => void {
  const [drawn, setDrawn] = useState(0);
  // biome-ignore lint/correctness/useExhaustiveDependencies: another function each time that land was drawn
  return useCallback(
    (context, frame) => {
      const tiles = tilesBelow(frame);
      const shown = new Map(tiles.map((tile) => [keyOf(tile.zoom, tile.x, tile.y), tile]));
      const missing = [...shown].flatMap(([key, tile]) => (pictures.has(key) ? [] : [tile]));
      if (missing.length > 0) {
        forgetOldest(new Set(shown.keys()));
        void Promise.all(missing.map(draw)).then(() => setDrawn((count) => count + 1));
      }
      context.globalCompositeOperation = 'destination-out';
      for (const tile of tiles) erase(context, tile);
      context.globalCompositeOperation = 'source-over';
    },
    [drawn],
  );
}
