import { openDB } from 'idb';
import { serveCalls } from '../workerCalls';
import { compress, decompress, parseRecord, recordText } from './recordText';

/** A group of records in an object store, by its first and last key. */
export type RecordRange = readonly [store: string, firstKey: string, lastKey: string];

export interface CopyCall {
  work: 'copy' | 'restore';
  database: string;
  ranges: readonly RecordRange[];
  /** Address of the copy. */
  address: string;
}

/** Opens an existing database. Rejects if there is none, because an empty new one would lack its object stores. */
const openExisting = (name: string) =>
  openDB(name, undefined, { upgrade: (_db, _from, _to, change) => change.abort() });

async function request(address: string, options?: RequestInit): Promise<Response> {
  const response = await fetch(address, { cache: 'no-store', ...options });
  if (response.ok) return response;
  const { error } = await response.json().catch(() => ({ error: `HTTP ${response.status}` }));
  throw new Error(error);
}

// Encoding a large forecast file takes seconds, which would freeze the page.
serveCalls(async ({ work, database, ranges, address }: CopyCall): Promise<void> => {
  const db = await openExisting(database);
  try {
    if (work === 'copy') {
      const groups = await Promise.all(
        ranges.map(([store, first, last]) => db.getAll(store, IDBKeyRange.bound(first, last))),
      );
      if (groups[0]?.length === 0) return; // deleted meanwhile
      await request(address, { method: 'PUT', body: await compress(recordText(groups)) });
      return;
    }
    const groups = parseRecord(await decompress(await (await request(address)).blob())) as unknown[][];
    const write = db.transaction(
      ranges.map(([store]) => store),
      'readwrite',
    );
    const puts = ranges.flatMap(([store], i) =>
      (groups[i] ?? []).map((record) => write.objectStore(store).put(record)),
    );
    await Promise.all([...puts, write.done]);
  } finally {
    db.close();
  }
});
