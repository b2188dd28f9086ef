import { vi } from 'vitest';

/** Gives a test the page's small store, and returns what it keeps. A full one refuses every write. */
export function stubStorage({ full = false } = {}): Map<string, string> {
  const kept = new Map<string, string>();
  vi.stubGlobal('localStorage', {
    getItem: (key: string) => kept.get(key) ?? null,
    removeItem: (key: string) => kept.delete(key),
    setItem(key: string, text: string) {
      if (full) throw new Error('QuotaExceededError');
      kept.set(key, text);
    },
  });
  return kept;
}
