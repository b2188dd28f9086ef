import { useTemporaryFlag } from './useTemporaryFlag';

async function copyTextToClipboard(text: string): Promise<boolean> {
  try {
    await navigator.clipboard.writeText(text);
    return true;
  } catch {
    return false;
  }
}

/** Copies a text, and returns whether the clipboard took it; `copied` is then true for a moment. */
export function useCopy() {
  const [copied, setCopied] = useTemporaryFlag();
  const copy = async (text: string) => {
    const taken = await copyTextToClipboard(text);
    setCopied(taken);
    return taken;
  };
  return { copied, copy };
}
