import type { CoastColours, CoastTile } from './coastTile';
import type { LandMask } from './landMask';
import type { LandAnswer, LandQuestion } from './landWorker';

interface Waiting {
  resolve(answer: never): void;
  reject(reason: Error): void;
}

const waiting = new Map<number, Waiting>();
let worker: Worker | null = null;
let lastId = 0;

/** One thread knows the shores: it prepares the land for tests and draws the coast. */
function startWorker(): Worker {
  const started = new Worker(new URL('./landWorker.ts', import.meta.url), { type: 'module' });
  started.onmessage = ({ data: { id, answer, failure } }: MessageEvent<LandAnswer>) => {
    if (failure) waiting.get(id)?.reject(new Error(failure));
    else waiting.get(id)?.resolve(answer as never);
    waiting.delete(id);
  };
  started.onerror = ({ message }) => {
    started.terminate();
    worker = null;
    for (const { reject } of waiting.values()) reject(new Error(`Land: ${message}`));
    waiting.clear();
  };
  return started;
}

function ask<Answer>(question: LandQuestion): Promise<Answer> {
  worker ??= startWorker();
  lastId += 1;
  worker.postMessage({ id: lastId, question });
  return new Promise((resolve, reject) => waiting.set(lastId, { resolve, reject }));
}

export const landMaskFromWorker = () => ask<LandMask>({ ask: 'mask' });

export const coastTileFromWorker = (tile: CoastTile, colours: CoastColours) =>
  ask<ImageBitmap>({ ask: 'tile', tile, colours });
