import { landMask } from '../../../common/land/landTest';
import {
  type WeatherGrid,
  type WeatherGridSummary,
  weatherGridTransferSummary,
} from '../../weather/passage/weatherGrid';
import type { IsochroneResult } from '../isochroneResult';
import type { RunOptions } from './computeIsochroneRoute';
import { computePassage, type PassageTask } from './computePassage';

type Numbers = Float32Array | Uint32Array | Int16Array | Uint8Array;

/**
 * The land comes once, the weather before the first task that needs it. Of both the arrays come first, slice by slice
 * by their names.
 */
export type IsochroneWorkerRequest =
  | { type: 'slice'; name: string; values: Numbers; at: number; length: number }
  | { type: 'land' }
  | { type: 'weather'; summary: Omit<WeatherGridSummary, 'series'> }
  | { type: 'compute'; id: number; task: PassageTask }
  | { type: 'abort'; id: number };

export type IsochroneWorkerReply =
  | { type: 'ready' }
  | { type: 'progress'; id: number; step: number; total: number }
  | { type: 'result'; id: number; result: IsochroneResult | null }
  | { type: 'error'; id: number; message: string };

interface PendingIsochroneJob {
  resolve(result: IsochroneResult | null): void;
  reject(reason: Error): void;
  onProgress: RunOptions['onProgress'];
}

interface IsochroneWorkerSlot {
  worker: Worker;
  pending: Map<number, PendingIsochroneJob>;
  hasLand: boolean;
  /** The weather that the worker has. */
  grid: WeatherGrid | null;
}

/** Fallback: after so many workers that didn't start, the page does the work itself. */
const MOST_FAILED_STARTS = 3;
/** Two processors stay free for the page and the host. */
const KEPT_FREE = 2;
const MOST_WORKERS = 6;
/** Workers without work end after this: they hold hundreds of megabytes of land and weather. */
const IDLE_MS = 60_000;

class NotStarted extends Error {}

let pool: IsochroneWorkerSlot[] | null = null;
let idle: ReturnType<typeof setTimeout> | undefined;
let failedStarts = 0;
let lastId = 0;

export const isIsochroneWorkerSupported = () =>
  typeof Worker !== 'undefined' && failedStarts < MOST_FAILED_STARTS;

function spawnIsochroneWorker(): IsochroneWorkerSlot {
  const worker = new Worker(new URL('./isochroneWorker.ts', import.meta.url), { type: 'module' });
  const slot: IsochroneWorkerSlot = { worker, pending: new Map(), hasLand: false, grid: null };
  let isReady = false;

  worker.onmessage = ({ data }: MessageEvent<IsochroneWorkerReply>) => {
    if (data.type === 'ready') {
      isReady = true;
      return;
    }
    const job = slot.pending.get(data.id);
    if (data.type === 'progress') {
      job?.onProgress?.(data.step, data.total);
      return;
    }
    slot.pending.delete(data.id);
    if (data.type === 'result') job?.resolve(data.result);
    else job?.reject(new Error(data.message));
  };

  worker.onerror = ({ message }) => {
    worker.terminate();
    if (!isReady) failedStarts++;
    const reason = `worker error: ${message || 'unknown'}`;
    const jobs = [...slot.pending.values()];
    slot.pending.clear();
    const place = pool?.indexOf(slot) ?? -1;
    if (pool && place >= 0 && isIsochroneWorkerSupported()) pool[place] = spawnIsochroneWorker();
    for (const job of jobs) job.reject(isReady ? new Error(reason) : new NotStarted(reason));
  };
  return slot;
}

function getIsochroneWorkerPool(): IsochroneWorkerSlot[] {
  if (!pool) {
    const size = Math.max(1, Math.min(MOST_WORKERS, (navigator.hardwareConcurrency || 4) - KEPT_FREE));
    pool = Array.from({ length: size }, spawnIsochroneWorker);
  }
  return pool;
}

function endWhenIdle() {
  clearTimeout(idle);
  idle = setTimeout(() => {
    if (!pool || pool.some(({ pending }) => pending.size > 0)) return; // the last of these calls again
    for (const { worker } of pool) worker.terminate();
    pool = null;
  }, IDLE_MS);
}

/** The least busy one, the first of equals. */
export function pickIsochroneWorker<Slot extends Pick<IsochroneWorkerSlot, 'pending'>>(
  slots: readonly Slot[],
): Slot {
  return slots.reduce((least, slot) => (slot.pending.size < least.pending.size ? slot : least));
}

/** Yields to the page. A timer would be throttled while the window is hidden. */
const pageTurn = () =>
  new Promise<void>((resolve) => {
    const { port1, port2 } = new MessageChannel();
    port1.onmessage = () => {
      port1.close();
      resolve();
    };
    port2.postMessage(null);
  });

/** Numbers copied in one slice: a megabyte. */
const SLICE = 2 ** 18;

async function sendSupplies(slot: IsochroneWorkerSlot, grid: WeatherGrid) {
  const post = (request: IsochroneWorkerRequest, handedOver: Transferable[] = []) =>
    slot.worker.postMessage(request, handedOver);
  async function sendArrays(arrays: Record<string, Numbers | undefined>) {
    for (const [name, whole] of Object.entries(arrays)) {
      if (!whole) continue; // a file without waves
      for (let at = 0; at < whole.length; at += SLICE) {
        const values = whole.slice(at, at + SLICE);
        post({ type: 'slice', name, values, at, length: whole.length }, [values.buffer]);
        await pageTurn();
      }
    }
  }
  if (!slot.hasLand) {
    await sendArrays({ ...landMask() });
    post({ type: 'land' });
    slot.hasLand = true;
  }
  if (slot.grid === grid) return;
  const { series, ...summary } = weatherGridTransferSummary(grid);
  const { cloudCover, rain, ...sailedBy } = series; // no boat goes by the others
  await sendArrays(sailedBy);
  post({ type: 'weather', summary });
  slot.grid = grid;
}

let supplies = Promise.resolve();

/**
 * Gives a worker its land and weather. They are copied on the page's time, hundreds of megabytes of them: so the
 * workers are served one after the other and slice by slice, and the page answers in between.
 */
function supply(slot: IsochroneWorkerSlot, grid: WeatherGrid): Promise<void> {
  const supplied = supplies.then(() => sendSupplies(slot, grid));
  supplies = supplied.catch(() => undefined);
  return supplied;
}

function runInWorker(
  task: PassageTask,
  grid: WeatherGrid,
  { onProgress, signal }: RunOptions,
): Promise<IsochroneResult | null> {
  const slot = pickIsochroneWorker(getIsochroneWorkerPool());
  const post = (request: IsochroneWorkerRequest) => slot.worker.postMessage(request);
  const id = ++lastId;
  return new Promise((resolve, reject) => {
    slot.pending.set(id, { resolve, reject, onProgress });
    const begin = () => {
      if (slot.pending.has(id)) post({ type: 'compute', id, task });
    };
    supply(slot, grid).then(begin, (failure: Error) => {
      slot.pending.delete(id);
      reject(failure);
    });
    const cancel = () => {
      if (!slot.pending.delete(id)) return;
      post({ type: 'abort', id });
      resolve(null);
    };
    signal?.addEventListener('abort', cancel, { once: true });
    if (signal?.aborted) cancel();
  });
}

/** Routes a passage in a worker, or in the page where no worker starts. A cancelled run resolves to null at once. */
export async function computeIsochroneInWorker(
  task: PassageTask,
  grid: WeatherGrid,
  options: RunOptions = {},
): Promise<IsochroneResult | null> {
  while (isIsochroneWorkerSupported()) {
    try {
      return await runInWorker(task, grid, options);
    } catch (error) {
      if (!(error instanceof NotStarted)) throw error;
    } finally {
      endWhenIdle();
    }
  }
  return computePassage(task, grid, options);
}
