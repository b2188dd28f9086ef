import type { HeatmapRequest } from './heatmap';

type Painted = (bytes: Uint8ClampedArray<ArrayBuffer>) => void;

export interface HeatmapPainter {
  /** Calls back for the newest request only. */
  paint(request: HeatmapRequest, onPainted: Painted): void;
  /** Cancels the pending request. */
  forget(): void;
  end(): void;
}

/** Paints in a worker, which is reused from one request to the next. */
export function startHeatmapPainter(): HeatmapPainter {
  const worker = new Worker(new URL('./heatmapWorker.ts', import.meta.url), { type: 'module' });
  let waiting: HeatmapRequest | null = null;
  let newest: Painted | null = null;
  let busy = false;

  const next = () => {
    busy = waiting !== null;
    if (waiting) worker.postMessage(waiting);
    waiting = null;
  };
  worker.onmessage = ({ data }: MessageEvent<Uint8ClampedArray<ArrayBuffer>>) => {
    if (!waiting) newest?.(data);
    next();
  };
  worker.onerror = next;
  return {
    paint(request, onPainted) {
      waiting = request;
      newest = onPainted;
      if (!busy) next();
    },
    forget() {
      waiting = null;
      newest = null;
    },
    end: () => worker.terminate(),
  };
}
