import type { LandMask } from '../../../common/land/landMask';
import { callWorker } from '../../core/workerCalls';
import type { CoastColours, CoastTile } from './coastTile';
import type { LandRequest } from './landWorker';

const ask = callWorker<LandRequest>(
  'Land',
  () => new Worker(new URL('./landWorker.ts', import.meta.url), { type: 'module' }),
);

export const landMaskFromWorker = () => ask<LandMask>('mask');

export const coastTileFromWorker = (tile: CoastTile, colours: CoastColours) =>
  ask<ImageBitmap>({ tile, colours });
