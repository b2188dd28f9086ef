import { useTemporaryFlag } from './useTemporaryFlag';

async function copyTextToClipboard(text: string): Promise<boolean> {
  try {
    await navigator.clipboard.writeText(text);
    return true;
  } catch {
    return false;
  }
}

/**
 * `copy` copies a text to the clipboard and returns whether that worked. `copied` is true for two seconds after it has.
 */
export function useCopy() {
  const [copied, setCopied] = useTemporaryFlag();
  const copy = async (text: string) => {
    const isCopied = await copyTextToClipboard(text);
    setCopied(isCopied);
    return isCopied;
  };
  return { copied, copy };
}
