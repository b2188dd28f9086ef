import { messageOf } from '../../../../common/messageOf';
import { storeGrib } from '../files/gribCache';
import type { GribFile } from './gribFile';
import { parseGrib2 } from './parseGrib2';
import { keepPossibleValues } from './possibleValues';

export interface GribRequest {
  data: Blob;
  filename: string;
  /** The file is also stored, which is told in a second answer. */
  isKept: boolean;
}

/** A message that the sailor is shown has to arrive word for word, so it isn't left to the error event. */
export type GribAnswer = { file: GribFile } | { message: string };
export type GribStored = { storedId: string | null };

async function answer({ data, filename }: GribRequest): Promise<GribAnswer> {
  try {
    return { file: keepPossibleValues(parseGrib2(new Uint8Array(await data.arrayBuffer()), filename)) };
  } catch (error) {
    return { message: messageOf(error) };
  }
}

addEventListener('message', async ({ data }: MessageEvent<GribRequest>) => {
  const found = await answer(data);
  const file = 'file' in found ? found.file : null;
  // The store has its copy before the values are handed over. What fails here, the page tries again, and tells.
  const kept = data.isKept && file?.timeSteps.length ? await storeGrib(file).catch(() => null) : null;
  const fields = file?.timeSteps.flatMap((step) => Object.values(step.fields)) ?? [];
  // Two fields can share one list of values, which can be handed over only once.
  postMessage(found, { transfer: [...new Set(fields.map((values) => values.buffer))] });
  const storedId = (await kept?.stored.catch(() => null)) ?? null;
  postMessage({ storedId } satisfies GribStored);
});
