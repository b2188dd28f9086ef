import languagePath from '@tesseract.js-data/eng/4.0.0_best_int/eng.traineddata.gz?url';
import workerPath from 'tesseract.js/dist/worker.min.js?url';
import corePath from 'tesseract.js-core/tesseract-core-simd-lstm.wasm.js?url';

const onThisServer = (path: string) => new URL(path, location.href).href;

/** All that NAVTEX can send, and the star that a receiver prints for what it didn't understand. */
const CHARACTERS = `ABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789-?:$!&#'().,;/=+"* `;

/** The text of a picture. The reader and its language come from the program's own server: there may be no network. */
export async function recognizeImageText(image: Blob): Promise<string> {
  const { createWorker, OEM, PSM } = (await import('tesseract.js')).default;
  let fail: (reason: unknown) => void = () => {};
  const failed = new Promise<never>((_, reject) => {
    fail = reject;
  });
  const started = createWorker('eng', OEM.LSTM_ONLY, {
    workerPath: onThisServer(workerPath),
    corePath: onThisServer(corePath),
    // It adds the file's usual name, which the fragment swallows.
    langPath: `${onThisServer(languagePath)}#`,
    cacheMethod: 'none',
    workerBlobURL: false,
    errorHandler: fail,
  });
  const worker = await Promise.race([started, failed]);
  try {
    await worker.setParameters({
      tessedit_char_whitelist: CHARACTERS,
      tessedit_pageseg_mode: PSM.SINGLE_BLOCK,
      preserve_interword_spaces: '0',
    });
    const { data } = await Promise.race([worker.recognize(image), failed]);
    return data.text;
  } finally {
    await worker.terminate();
  }
}
