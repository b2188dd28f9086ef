const PROBE = 'brivanta-probe';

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

const CLASSES = [
  'IDBRequest',
  'IDBOpenDBRequest',
  'IDBDatabase',
  'IDBTransaction',
  'IDBObjectStore',
  'IDBIndex',
  'IDBCursor',
  'IDBCursorWithValue',
];

/** Whoever looks at an object's class or compares its methods sees no difference. */
function passForOwn(frame: Window) {
  const [theirs, own] = [frame, window] as unknown as Record<string, { prototype: object }>[];
  for (const name of CLASSES) {
    const prototype = theirs?.[name]?.prototype;
    if (!prototype) continue;
    for (const key of Reflect.ownKeys(prototype)) Reflect.deleteProperty(prototype, key);
    Object.setPrototypeOf(prototype, own?.[name]?.prototype ?? null);
  }
}

/**
 * After a full disk the browser may have begun its databases anew, and opens none for a page from before until that is
 * loaded again. A new frame gets them, empty: the page goes on with the frame's. False where that doesn't help.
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
  passForOwn(inner);
  Object.defineProperty(window, 'indexedDB', { value: inner.indexedDB, configurable: true });
  return true;
}
