/** Name of the empty database that is opened to test whether IndexedDB works. */
const PROBE = 'brivanta-probe';

/** Whether the browser can open a database at all. */
const canOpen = (factory: IDBFactory) =>
  new Promise<boolean>((resolve) => {
    try {
      const request = factory.open(PROBE);
      request.onerror = () => resolve(false);
      request.onsuccess = () => {
        request.result.close();
        resolve(true);
      };
    } catch {
      resolve(false);
    }
  });

const DATABASE_CLASSES = [
  'IDBRequest',
  'IDBOpenDBRequest',
  'IDBDatabase',
  'IDBTransaction',
  'IDBObjectStore',
  'IDBIndex',
  'IDBCursor',
  'IDBCursorWithValue',
];

/** Gives the frame's database objects the prototypes of the page's classes, because `idb` tests them with `instanceof`. */
function adoptPrototypes(frame: Window) {
  const classesOf = (view: unknown) => view as Record<string, { prototype: object } | undefined>;
  for (const name of DATABASE_CLASSES) {
    const prototype = classesOf(frame)[name]?.prototype;
    if (!prototype) continue;
    for (const key of Reflect.ownKeys(prototype)) Reflect.deleteProperty(prototype, key);
    Object.setPrototypeOf(prototype, classesOf(window)[name]?.prototype ?? null);
  }
}

/**
 * Makes IndexedDB work again without reloading the page, which would stop the alarms. After a full disk the browser may have
 * reset its databases and refuse to open any for pages loaded before. A new frame can open them, empty, so the page
 * takes over the frame's `indexedDB`. Returns false when that doesn't help or isn't needed.
 */
export async function reviveDatabases(): Promise<boolean> {
  if (!globalThis.document || (await canOpen(indexedDB))) return false;
  const frame = document.createElement('iframe');
  frame.hidden = true;
  document.documentElement.append(frame);
  const inner = frame.contentWindow as (Window & { indexedDB: IDBFactory }) | null;
  if (!inner || !(await canOpen(inner.indexedDB))) {
    frame.remove();
    return false;
  }
  adoptPrototypes(inner);
  Object.defineProperty(window, 'indexedDB', { value: inner.indexedDB, configurable: true });
  return true;
}
