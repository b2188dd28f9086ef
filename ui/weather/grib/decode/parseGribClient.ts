import { beingStored } from '../files/gribCache';
import type { GribFile } from './gribFile';
import type { GribAnswer, GribRequest, GribStored } from './parseGribWorker';

/** Decodes GRIB messages beside the page, so that it goes on while a global file is read. */
export async function parseGribInWorker(
  data: Blob,
  filename: string,
  signal?: AbortSignal,
  isKept = false,
): Promise<GribFile> {
  signal?.throwIfAborted();
  const worker = new Worker(new URL('./parseGribWorker.ts', import.meta.url), { type: 'module' });
  const end = () => worker.terminate();
  let hasStored = (_id: string | null) => {};
  const stored = new Promise<string | null>((resolve) => {
    hasStored = resolve;
  });
  const answer = new Promise<GribFile>((resolve, reject) => {
    worker.onmessage = ({ data: found }: MessageEvent<GribAnswer | GribStored>) => {
      if ('file' in found) {
        beingStored.set(found.file, stored);
        resolve(found.file);
      } else if ('message' in found) reject(new Error(found.message));
      else {
        hasStored(found.storedId);
        end();
      }
    };
    worker.onerror = ({ message }) => {
      hasStored(null);
      reject(new Error(`GRIB decoder: ${message}`));
    };
    signal?.addEventListener('abort', () => reject(signal.reason), { once: true });
    worker.postMessage({ data, filename, isKept } satisfies GribRequest);
  });
  answer.catch(end);
  return answer;
}

/** Opens a file of the sailor's, which is stored along the way. */
export function parseGribFile(file: File, signal?: AbortSignal): Promise<GribFile> {
  return parseGribInWorker(file, file.name, signal, true);
}
