import { vi } from 'vitest';

/** Gives a test the page's small store, and returns what it keeps. It refuses what has no room in it. */
export function stubStorage({ full = false, room = Infinity } = {}): Map<string, string> {
  const kept = new Map<string, string>();
  vi.stubGlobal('localStorage', {
    get length() {
      return kept.size;
    },
    key: (index: number) => [...kept.keys()][index] ?? null,
    getItem: (key: string) => kept.get(key) ?? null,
    removeItem: (key: string) => kept.delete(key),
    setItem(key: string, text: string) {
      const others = [...kept].map(([other, value]) => (other === key ? '' : value));
      if ([...others, text].join('').length > (full ? 0 : room)) throw new Error('QuotaExceededError');
      kept.set(key, text);
    },
  });
  return kept;
}
