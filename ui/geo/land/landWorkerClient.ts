import type { LandData } from '../../../common/land/landTest';
import { callWorker } from '../../core/workerCalls';
import type { CoastColours, CoastTile } from './coastTile';
import type { LandRequest } from './landWorker';

// Calls the worker that holds the coastlines.
const ask = callWorker<LandRequest>(
  'Land',
  () => new Worker(new URL('./landWorker.ts', import.meta.url), { type: 'module' }),
);

/** Loads the data for tests whether a position is on land. */
export const landDataFromWorker = () => ask<LandData>('data');

/** Draws a tile of the coast. */
export const coastTileFromWorker = (tile: CoastTile, colours: CoastColours) =>
  ask<ImageBitmap>({ tile, colours });
