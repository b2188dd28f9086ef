import { storedIds } from '../files/gribCache';
import type { GribFile } from './gribFile';
import type { GribAnswer, GribRequest, GribStored } from './parseGribWorker';

/** Decodes a GRIB file in a worker, since a global one takes seconds. With `isKept` the worker also stores the file. */
export async function parseGribInWorker(
  data: Blob,
  filename: string,
  signal?: AbortSignal,
  isKept = false,
): Promise<GribFile> {
  signal?.throwIfAborted();
  const worker = new Worker(new URL('./parseGribWorker.ts', import.meta.url), { type: 'module' });
  const end = () => worker.terminate();
  let resolveStored = (_id: string | null) => {};
  const stored = new Promise<string | null>((resolve) => {
    resolveStored = resolve;
  });
  const answer = new Promise<GribFile>((resolve, reject) => {
    worker.onmessage = ({ data: answered }: MessageEvent<GribAnswer | GribStored>) => {
      if ('file' in answered) {
        storedIds.set(answered.file, stored);
        resolve(answered.file);
      } else if ('message' in answered) reject(new Error(answered.message));
      else {
        resolveStored(answered.storedId);
        end();
      }
    };
    worker.onerror = ({ message }) => {
      resolveStored(null);
      reject(new Error(`GRIB decoder: ${message}`));
    };
    signal?.addEventListener('abort', () => reject(signal.reason), { once: true });
    worker.postMessage({ data, filename, isKept } satisfies GribRequest);
  });
  answer.catch(end);
  return answer;
}

/** Decodes and stores a file that the sailor has imported. */
export function parseGribFile(file: File, signal?: AbortSignal): Promise<GribFile> {
  return parseGribInWorker(file, file.name, signal, true);
}
