import type { DBSchema } from 'idb';
import { objectDatabase } from '../../../common/objectDatabase';
import type { SavedCopy } from '../../../common/savedTexts';
import { desktopBridge } from '../net/desktopBridge';

interface SavedSchema extends DBSchema {
  texts: { key: string; value: string | null };
  /** The number of the last change: the copy with the higher one is newer. */
  change: { key: 'last'; value: number };
}

const openSaved = objectDatabase<SavedSchema>('brivanta-saved', (db) => {
  db.createObjectStore('texts');
  db.createObjectStore('change');
});

/** Second copy of the program's `localStorage` entries in IndexedDB, for a page without a host. */
export const browserCopy: SavedCopy = {
  async read(revision) {
    const transaction = (await openSaved()).transaction(['texts', 'change']);
    const texts = transaction.objectStore('texts');
    const change = (await transaction.objectStore('change').get('last')) ?? 0;
    if (change <= revision) return { change };
    const [keys, values] = await Promise.all([texts.getAllKeys(), texts.getAll()]);
    return { change, texts: Object.fromEntries(keys.map((key, i) => [key, values[i] ?? null])) };
  },
  async write(change, texts, isAll) {
    // "strict" resolves only when the data is on the disk.
    const write = (await openSaved()).transaction(['texts', 'change'], 'readwrite', { durability: 'strict' });
    const store = write.objectStore('texts');
    const storedKeys = isAll ? await store.getAllKeys() : [];
    const removed = storedKeys.filter((key) => !Object.hasOwn(texts, key)).map((key) => [key, null] as const);
    await Promise.all([
      ...[...removed, ...Object.entries(texts)].map(([key, text]) => store.put(text, key)),
      write.objectStore('change').put(change, 'last'),
      write.done,
    ]);
  },
};

/** The second copy of the program's `localStorage` entries: a file of the host, or IndexedDB in a plain browser. */
export const savedCopy = (): SavedCopy => desktopBridge()?.saved ?? browserCopy;
