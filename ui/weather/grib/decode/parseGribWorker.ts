import { messageOf } from '../../../../common/messageOf';
import { storeGrib } from '../files/gribCache';
import type { GribFile } from './gribFile';
import { parseGrib2 } from './parseGrib2';
import { removeImpossibleValues } from './possibleValues';

/** Message to the worker that decodes GRIB files. */
export interface GribRequest {
  data: Blob;
  filename: string;
  /** Whether the worker also stores the file. */
  isKept: boolean;
}

/**
 * The decoded file, or the message of an error. The message is sent as data, because the worker's `error` event would change
 * its text.
 */
export type GribResult = { file: GribFile } | { message: string };
/** The second message, after the decoded file: the key under which it is stored, or null if it isn't. */
export type GribStored = { storedId: string | null };

async function parse({ data, filename }: GribRequest): Promise<GribResult> {
  try {
    return { file: removeImpossibleValues(parseGrib2(new Uint8Array(await data.arrayBuffer()), filename)) };
  } catch (error) {
    return { message: messageOf(error) };
  }
}

addEventListener('message', async ({ data }: MessageEvent<GribRequest>) => {
  const result = await parse(data);
  const file = 'file' in result ? result.file : null;
  // The database copies the values before they are transferred. If storing fails, the page tries again and reports it.
  const writing = data.isKept && file?.timeSteps.length ? await storeGrib(file).catch(() => null) : null;
  const fields = file?.timeSteps.flatMap((step) => Object.values(step.fields)) ?? [];
  // Two fields can share one array, which can be transferred only once.
  postMessage(result, { transfer: [...new Set(fields.map((values) => values.buffer))] });
  const storedId = (await writing?.stored.catch(() => null)) ?? null;
  postMessage({ storedId } satisfies GribStored);
});
