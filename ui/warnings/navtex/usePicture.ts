import { create } from 'zustand';
import { errorMessage } from '../../core/i18n/textError';
import type { Text, Values } from '../../core/i18n/texts';
import { navtex } from '../navtexTexts';
import { cleanOcrNavtexText } from './cleanOcrNavtexText';
import { recordNavtexText, setText, useNavtex } from './useNavtex';

interface Picture {
  isReading: boolean;
  /** Address of the image that is being read, or was just read. */
  preview: string | null;
  problem: { text: Text; values?: Values } | null;
}

/** State of the text recognition in a photo of a NAVTEX receiver's screen. */
export const usePicture = create<Picture>()(() => ({ isReading: false, preview: null, problem: null }));
const set = usePicture.setState;

const MIN_CHARACTERS = 10;
const PREVIEW_MS = 3000;

/** Reads the NAVTEX messages in an image, and shows them. */
export async function readNavtexImage(image: Blob): Promise<void> {
  if (usePicture.getState().isReading) return;
  const preview = URL.createObjectURL(image);
  set({ isReading: true, preview, problem: null });
  try {
    const { recognizeImageText } = await import('./recognizeImageText');
    const text = cleanOcrNavtexText(await recognizeImageText(image));
    if (text.length > MIN_CHARACTERS) {
      setText(text);
      useNavtex.setState({ shownMessages: recordNavtexText(text, 'picture') });
    } else set({ problem: { text: navtex.ocrNothing } });
  } catch (error) {
    set({ problem: { text: navtex.ocrFailed, values: { reason: errorMessage(error) } } });
  }
  set({ isReading: false });
  setTimeout(() => {
    URL.revokeObjectURL(preview);
    set((state) => (state.preview === preview ? { preview: null } : state));
  }, PREVIEW_MS);
}
