/*
 * Keeps at most one request in the worker and one waiting, so that quick changes of the view
 * replace the waiting request instead of queueing up.
 */
import type { HeatmapRequest } from './heatmap';

type Painted = (bytes: Uint8ClampedArray<ArrayBuffer>) => void;

export interface HeatmapPainter {
  /** Calls back only for the newest request. */
  paint(request: HeatmapRequest, onPainted: Painted): void;
  /** Cancels the pending request. */
  forget(): void;
  end(): void;
}

/** Starts a worker that paints heatmaps one after the other. */
export function startHeatmapPainter(): HeatmapPainter {
  const worker = new Worker(new URL('./heatmapWorker.ts', import.meta.url), { type: 'module' });
  let pending: HeatmapRequest | null = null;
  let onNewest: Painted | null = null;
  let busy = false;

  const postPending = () => {
    busy = pending !== null;
    if (pending) worker.postMessage(pending);
    pending = null;
  };
  worker.onmessage = ({ data }: MessageEvent<Uint8ClampedArray<ArrayBuffer>>) => {
    // With a request waiting, the callback already belongs to that one, so this older image is
    // dropped.
    if (!pending) onNewest?.(data);
    postPending();
  };
  // A failure must also release `busy`, or no later request would be posted.
  worker.onerror = postPending;
  return {
    paint(request, onPainted) {
      pending = request;
      onNewest = onPainted;
      if (!busy) postPending();
    },
    forget() {
      pending = null;
      onNewest = null;
    },
    end: () => worker.terminate(),
  };
}
