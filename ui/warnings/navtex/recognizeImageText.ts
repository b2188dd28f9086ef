import languagePath from '@tesseract.js-data/eng/4.0.0_best_int/eng.traineddata.gz?url';
import workerPath from 'tesseract.js/dist/worker.min.js?url';
import corePath from 'tesseract.js-core/tesseract-core-simd-lstm.wasm.js?url';

const absoluteUrl = (path: string) => new URL(path, location.href).href;

/** The characters of NAVTEX, and the star that receivers print for one that they couldn't read. */
const CHARACTERS = `ABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789-?:$!&#'().,;/=+"* `;

/** Reads the text in an image (OCR). All files come from the program's own server, because there may be no network. */
export async function recognizeImageText(image: Blob): Promise<string> {
  const { createWorker, OEM, PSM } = (await import('tesseract.js')).default;
  let reportError: (reason: unknown) => void = () => {};
  const error = new Promise<never>((_, reject) => {
    reportError = reject;
  });
  const starting = createWorker('eng', OEM.LSTM_ONLY, {
    workerPath: absoluteUrl(workerPath),
    corePath: absoluteUrl(corePath),
    // The library appends a file name of its own, which "#" makes ineffective.
    langPath: `${absoluteUrl(languagePath)}#`,
    cacheMethod: 'none',
    workerBlobURL: false,
    errorHandler: reportError,
  });
  const worker = await Promise.race([starting, error]);
  try {
    await worker.setParameters({
      tessedit_char_whitelist: CHARACTERS,
      tessedit_pageseg_mode: PSM.SINGLE_BLOCK,
      preserve_interword_spaces: '0',
    });
    const { data } = await Promise.race([worker.recognize(image), error]);
    return data.text;
  } finally {
    await worker.terminate();
  }
}
