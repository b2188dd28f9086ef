import type { GribFile } from './gribFile';
import type { GribAnswer, GribRequest } from './parseGribWorker';

/** Decodes GRIB messages beside the page, so that it goes on while a global file is read. */
export async function parseGribInWorker(
  data: Blob,
  filename: string,
  signal?: AbortSignal,
): Promise<GribFile> {
  signal?.throwIfAborted();
  const worker = new Worker(new URL('./parseGribWorker.ts', import.meta.url), { type: 'module' });
  const answer = new Promise<GribFile>((resolve, reject) => {
    worker.onmessage = ({ data: found }: MessageEvent<GribAnswer>) =>
      'file' in found ? resolve(found.file) : reject(new Error(found.message));
    worker.onerror = ({ message }) => reject(new Error(`GRIB decoder: ${message}`));
    signal?.addEventListener('abort', () => reject(signal.reason), { once: true });
    worker.postMessage({ data, filename } satisfies GribRequest);
  });
  return answer.finally(() => worker.terminate());
}

export function parseGribFile(file: File, signal?: AbortSignal): Promise<GribFile> {
  return parseGribInWorker(file, file.name, signal);
}
