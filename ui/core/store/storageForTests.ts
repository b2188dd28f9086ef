import { vi } from 'vitest';

/** Stubs localStorage for a test and returns its content. A write throws when all texts together exceed `room` characters. */
export function stubStorage({ full = false, room = Infinity } = {}): Map<string, string> {
  const texts = new Map<string, string>();
  vi.stubGlobal('localStorage', {
    get length() {
      return texts.size;
    },
    key: (index: number) => [...texts.keys()][index] ?? null,
    getItem: (key: string) => texts.get(key) ?? null,
    removeItem: (key: string) => texts.delete(key),
    setItem(key: string, text: string) {
      const after = new Map(texts).set(key, text);
      if ([...after.values()].join('').length > (full ? 0 : room)) throw new Error('QuotaExceededError');
      texts.set(key, text);
    },
  });
  return texts;
}
