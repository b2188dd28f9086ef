import { storedIds } from '../files/gribCache';
import type { GribFile } from './gribFile';
import type { GribRequest, GribResult, GribStored } from './parseGribWorker';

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
  const decodedFile = new Promise<GribFile>((resolve, reject) => {
    // The worker sends the decoded file first, and then the id under which it is stored, or null.
    worker.onmessage = ({ data: message }: MessageEvent<GribResult | GribStored>) => {
      if ('file' in message) {
        storedIds.set(message.file, stored);
        resolve(message.file);
      } else if ('message' in message) reject(new Error(message.message));
      else {
        resolveStored(message.storedId);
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
  decodedFile.catch(end);
  return decodedFile;
}

/** Decodes and stores a file that the sailor has imported. */
export function parseGribFile(file: File, signal?: AbortSignal): Promise<GribFile> {
  return parseGribInWorker(file, file.name, signal, true);
}
