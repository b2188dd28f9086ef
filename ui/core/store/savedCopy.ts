import type { DBSchema } from 'idb';
import { objectDatabase } from '../../../common/objectDatabase';
import type { SavedCopy } from '../../../common/savedTexts';
import { desktopBridge } from '../net/desktopBridge';

interface SavedSchema extends DBSchema {
  texts: { key: string; value: string | null };
  change: { key: 'last'; value: number };
}

const openSaved = objectDatabase<SavedSchema>('brivanta-saved', (db) => {
  db.createObjectStore('texts');
  db.createObjectStore('change');
});

/** For a page without a host. Strict: a write counts when it is on the disk. */
export const browserCopy: SavedCopy = {
  async read(known) {
    const saved = (await openSaved()).transaction(['texts', 'change']);
    const texts = saved.objectStore('texts');
    const change = (await saved.objectStore('change').get('last')) ?? 0;
    if (change <= known) return { change };
    const [keys, values] = await Promise.all([texts.getAllKeys(), texts.getAll()]);
    return { change, texts: Object.fromEntries(keys.map((key, i) => [key, values[i] ?? null])) };
  },
  async write(change, texts, isAll) {
    const write = (await openSaved()).transaction(['texts', 'change'], 'readwrite', { durability: 'strict' });
    const store = write.objectStore('texts');
    const known = isAll ? await store.getAllKeys() : [];
    const removed = known.filter((key) => !Object.hasOwn(texts, key)).map((key) => [key, null] as const);
    await Promise.all([
      ...[...removed, ...Object.entries(texts)].map(([key, text]) => store.put(text, key)),
      write.objectStore('change').put(change, 'last'),
      write.done,
    ]);
  },
};

/** The host keeps the second copy; in a plain browser the object database does. */
export const savedCopy = (): SavedCopy => desktopBridge()?.saved ?? browserCopy;
