import { type DBSchema, type IDBPDatabase, type IDBPTransaction, openDB, type StoreNames } from 'idb';
import { reviveDatabases } from './reviveDatabases';

/**
 * Minimum time between two attempts to repair the databases: several fail together, and on a full disk every tile request would
 * try.
 */
const RETRY_MS = 5000;
/** The latest attempt, shared by all databases of the page. */
let reviving: Promise<boolean> | null = null;

function revive(): Promise<boolean> {
  if (!reviving) {
    reviving = reviveDatabases();
    setTimeout(() => {
      reviving = null;
    }, RETRY_MS);
  }
  return reviving;
}

/** Migration step: adds stores or indexes. It runs once in each user's profile, so a released step must never be changed. */
type Step<Schema extends DBSchema> = (
  db: IDBPDatabase<Schema>,
  change: IDBPTransaction<Schema, StoreNames<Schema>[], 'versionchange'>,
) => void;

/**
 * Returns a function that opens an IndexedDB database, or returns the connection that is already open. The number of
 * migration steps is the database's version. After a failure, or when another window blocks it, the next call tries again.
 */
export function objectDatabase<Schema extends DBSchema>(
  name: string,
  ...steps: readonly Step<Schema>[]
): () => Promise<IDBPDatabase<Schema>> {
  let database: Promise<IDBPDatabase<Schema>> | undefined;
  const forget = () => {
    database = undefined;
  };

  function open(version?: number): Promise<IDBPDatabase<Schema>> {
    return new Promise((resolve, reject) => {
      let isLate = false;
      openDB<Schema>(name, version, {
        upgrade: (db, from, _to, change) => {
          // A full disk can leave an empty database behind.
          const done = db.objectStoreNames.length > 0 ? from : 0;
          for (const step of steps.slice(done)) step(db, change);
        },
        blocked() {
          isLate = true;
          reject(new Error('IDB open blocked'));
        },
        // Another window runs a newer version of the program and waits to migrate the database.
        blocking(_from, _to, event) {
          forget();
          (event.target as IDBDatabase).close();
        },
        terminated: forget,
      }).then((db) => (isLate ? db.close() : resolve(db)), reject);
    });
  }

  /** A newer version has migrated the database. It still has the stores of this version, so it can be used as it is. */
  const openNewer = (error: unknown) =>
    (error as Error).name === 'VersionError' ? open() : Promise.reject(error);

  return () => {
    database ??= open(steps.length)
      .catch(openNewer)
      .catch(async (error) => ((await revive()) ? open(steps.length) : Promise.reject(error)))
      .catch((error) => {
        forget();
        throw error;
      });
    return database;
  };
}
