import coarse from 'world-atlas/land-110m.json';
import { buildWithDangers } from '../../../common/land/dangers';
import type { LandMask } from '../../../common/land/landMask';
import { type LandTopology, landRings, type Ring } from '../../../common/land/landRings';
import { serveCalls } from '../../core/workerCalls';
import { type Coast, type CoastColours, type CoastTile, drawCoastTile, projectCoast } from './coastTile';
import { loadLandRings } from './landData';

/** A request to the worker that holds the coastlines: build the mask for land tests, or draw a tile of the coast. */
export type LandRequest = 'mask' | { tile: CoastTile; colours: CoastColours };

/** The coastlines that tiles are drawn from. */
let coast: Coast;
/**
 * Coastlines for the next tile: coarse ones, until `prepareMask` has loaded the detailed ones. It leaves their projection to that tile,
 * because the verdict on a route waits for the mask.
 */
let newRings: readonly Ring[] | null = landRings(coarse as unknown as LandTopology);

/** Loads the detailed coastlines, and builds the mask for land tests from them. */
async function prepareMask(): Promise<LandMask> {
  newRings = await loadLandRings();
  return buildWithDangers(newRings);
}

function drawTile(tile: CoastTile, colours: CoastColours): ImageBitmap {
  const canvas = new OffscreenCanvas(tile.dots, tile.dots);
  const context = canvas.getContext('2d');
  if (!context) throw new Error('no memory left to draw');
  if (newRings) coast = projectCoast(newRings);
  newRings = null;
  drawCoastTile(context, coast, tile, colours);
  return canvas.transferToImageBitmap();
}

serveCalls(
  async (request: LandRequest) =>
    request === 'mask' ? prepareMask() : drawTile(request.tile, request.colours),
  (result) => (result instanceof ImageBitmap ? [result] : Object.values(result).map(({ buffer }) => buffer)),
);
