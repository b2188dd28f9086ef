import { once } from 'node:events';
import { join } from 'node:path';
import { Worker } from 'node:worker_threads';
import type { FoundShip } from './nanodet';
import type { PackageFolders } from './packages';
import type { SearchRequest } from './searchWorker';

export interface ShipSearch {
  /** Detects the ships in an image. Call it for one image at a time. Rejects when the worker has ended. */
  search(request: SearchRequest): Promise<FoundShip[]>;
  close(): void;
}

/** Starts the worker thread with the detector. Resolves when its model is loaded. */
export async function openShipSearch(folders: PackageFolders): Promise<ShipSearch> {
  const worker = new Worker(join(import.meta.dirname, 'shipSearchWorker.js'), { workerData: folders });
  const ended = new Promise<never>((_, reject) => {
    worker.once('error', reject);
    worker.once('exit', (code) => reject(new Error(`The search for ships has ended (code ${code})`)));
  });
  ended.catch(() => {}); // handled by `nextMessage`
  const nextMessage = async () => (await Promise.race([once(worker, 'message'), ended]))[0];
  await nextMessage(); // "ready"
  return {
    search(request) {
      worker.postMessage(request, [request.image.rgb.buffer as ArrayBuffer]);
      return nextMessage();
    },
    close: () => void worker.terminate(),
  };
}
