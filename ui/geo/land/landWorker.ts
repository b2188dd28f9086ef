import coarse from 'world-atlas/land-110m.json';
import { outlineRing } from '../../../common/land/closedAreas';
import { DANGERS, withDangers } from '../../../common/land/dangers';
import { type LandTopology, landRings, type Ring } from '../../../common/land/landRings';
import type { LandData } from '../../../common/land/landTest';
import { openLand } from '../../../common/land/packedLand';
import { serveCalls } from '../../core/workerCalls';
import { type Coast, type CoastColours, type CoastTile, drawCoastTile, projectCoast } from './coastTile';
import { loadCoast } from './landData';

/** A request to the worker that holds the coastlines: load the land data, or draw a tile of the coast. */
export type LandRequest = 'data' | { tile: CoastTile; colours: CoastColours };

/** The coastlines that tiles are drawn from. */
let coast: Coast;
/** Returns new coastlines for the next tile: coarse ones, until the detailed ones have been loaded. */
let newRings: (() => readonly Ring[]) | null = () => landRings(coarse as unknown as LandTopology);

const breakwaters = DANGERS.filter(({ kind }) => kind === 'breakwater').map(({ outline }) =>
  outlineRing(outline),
);

async function loadData(): Promise<LandData> {
  const packed = await loadCoast();
  newRings = openLand(packed.slice()).rings;
  return withDangers(packed);
}

function drawTile(tile: CoastTile, colours: CoastColours): ImageBitmap {
  const canvas = new OffscreenCanvas(tile.dots, tile.dots);
  const context = canvas.getContext('2d');
  if (!context) throw new Error('no memory left to draw');
  if (newRings) coast = projectCoast(newRings(), breakwaters);
  newRings = null;
  drawCoastTile(context, coast, tile, colours);
  return canvas.transferToImageBitmap();
}

serveCalls(
  async (request: LandRequest) => (request === 'data' ? loadData() : drawTile(request.tile, request.colours)),
  (result) => (result instanceof ImageBitmap ? [result] : Object.values(result).map(({ buffer }) => buffer)),
);
