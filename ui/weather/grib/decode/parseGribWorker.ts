import { messageOf } from '../../../../common/messageOf';
import type { GribFile } from './gribFile';
import { parseGrib2 } from './parseGrib2';

export interface GribRequest {
  data: Blob;
  filename: string;
}

/** A message that the sailor is shown has to arrive word for word, so it isn't left to the error event. */
export type GribAnswer = { file: GribFile } | { message: string };

async function answer({ data, filename }: GribRequest): Promise<GribAnswer> {
  try {
    return { file: parseGrib2(new Uint8Array(await data.arrayBuffer()), filename) };
  } catch (error) {
    return { message: messageOf(error) };
  }
}

addEventListener('message', async ({ data }: MessageEvent<GribRequest>) => {
  const found = await answer(data);
  const fields = 'file' in found ? found.file.timeSteps.flatMap((step) => Object.values(step.fields)) : [];
  // Two fields can share one list of values, which can be handed over only once.
  postMessage(found, { transfer: [...new Set(fields.map((values) => values.buffer))] });
});
