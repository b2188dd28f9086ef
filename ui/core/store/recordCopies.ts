import type { DBSchema, IDBPDatabase } from 'idb';
import * as v from 'valibot';
import { COPIES_PATH } from '../../../common/recordCopies';
import { serialQueue } from '../../../common/serialQueue';
import { desktopBridge } from '../net/desktopBridge';
import { callWorker } from '../workerCalls';
import type { CopyCall, RecordRange } from './recordCopyWorker';

/** Large records of a database of which the host has copies, because the browser can lose its databases on a full disk. */
interface CopiedRecords<Schema extends DBSchema> {
  /** Name of the copies' folder. */
  kind: string;
  open(): Promise<IDBPDatabase<Schema>>;
  ids(db: IDBPDatabase<Schema>): Promise<string[]>;
  /** The records that belong to an id. The first range has at least one. */
  ranges(id: string): readonly RecordRange[];
}

const callCopyWorker = callWorker<CopyCall>(
  'Copies',
  () => new Worker(new URL('./recordCopyWorker.ts', import.meta.url), { type: 'module' }),
);

const RETRY_MS = 30_000;

/** Keeps the host's copies of some records. In a plain browser there are none, and only `open` does anything. */
export function recordCopies<Schema extends DBSchema>(records: CopiedRecords<Schema>) {
  const { kind, open, ids, ranges } = records;
  const folder = COPIES_PATH + kind;
  const addressOf = (id: string) => `${folder}/${encodeURIComponent(id)}`;
  /** Runs one request at a time, so that a copy isn't written after its deletion. */
  const inOrder = serialQueue();
  const call = (work: CopyCall['work'], db: IDBPDatabase<Schema>, id: string) =>
    inOrder(() =>
      callCopyWorker<void>({ work, database: db.name, ranges: ranges(id), address: addressOf(id) }),
    );
  const remove = async (address: string) => {
    if (desktopBridge()) await inOrder(() => fetch(address, { method: 'DELETE' }));
  };

  /** The database in which lost records were restored last. */
  let whole: { db: IDBPDatabase<Schema>; restored: Promise<void> } | undefined;

  /** Restores what only the host has, and copies what only the database has. */
  async function restoreLost(db: IDBPDatabase<Schema>) {
    if (!desktopBridge()) return;
    const response = await inOrder(() => fetch(folder, { cache: 'no-store' }));
    const copied = v.parse(v.array(v.string()), await response.json());
    const stored = await ids(db);
    for (const id of copied) if (!stored.includes(id)) await call('restore', db, id);
    for (const id of stored) if (!copied.includes(id)) call('copy', db, id).catch(() => {});
  }

  return {
    /** Opens the database, after restoring what it has lost. */
    async open(): Promise<IDBPDatabase<Schema>> {
      const db = await open();
      if (whole?.db !== db) {
        const restored = restoreLost(db).catch((error) => {
          console.error(`[copies] ${kind}`, error); // such as a disk that is still full
          setTimeout(() => {
            whole = undefined;
          }, RETRY_MS);
        });
        whole = { db, restored };
      }
      await whole.restored;
      return db;
    },
    /** Copies a record that was written. Rejects if the host can't store it. */
    async copy(id: string): Promise<void> {
      if (desktopBridge()) await call('copy', await open(), id);
    },
    /** Deletes the copy of a record that was deleted. */
    remove: (id: string) => remove(addressOf(id)),
    /** Deletes all copies. The next start makes new ones. */
    removeAll: () => remove(folder),
  };
}
