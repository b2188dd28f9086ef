import type { GpxRouteImport } from './gpxRoutes';

/** Reads the routes of a GPX file in a worker: a long track would freeze the page. */
export async function readGpxFile(file: Blob): Promise<GpxRouteImport[]> {
  const bytes = await file.arrayBuffer();
  const worker = new Worker(new URL('./readGpxWorker.ts', import.meta.url), { type: 'module' });
  const result = new Promise<GpxRouteImport[]>((resolve, reject) => {
    worker.onmessage = ({ data }: MessageEvent<GpxRouteImport[]>) => resolve(data);
    worker.onerror = ({ message }) => reject(new Error(`Reading a GPX file: ${message}`));
    worker.postMessage(bytes, [bytes]);
  });
  return result.finally(() => worker.terminate());
}
