import { type DBSchema, type IDBPDatabase, type IDBPTransaction, openDB, type StoreNames } from 'idb';
import { reviveDatabases } from './reviveDatabases';

/** Several databases fail together, and on a full disk each tile asks. */
const TRY_AGAIN_MS = 5000;
let reviving: Promise<boolean> | null = null;

function revive(): Promise<boolean> {
  if (!reviving) {
    reviving = reviveDatabases();
    setTimeout(() => {
      reviving = null;
    }, TRY_AGAIN_MS);
  }
  return reviving;
}

/** Adds stores, and indexes to earlier ones. It runs once for each profile, so it never changes after its delivery. */
type Step<Schema extends DBSchema> = (
  db: IDBPDatabase<Schema>,
  change: IDBPTransaction<Schema, StoreNames<Schema>[], 'versionchange'>,
) => void;

/**
 * One connection for everybody. The first step makes the stores of a new database; each later one adds what the program
 * has come to need, and leaves what is there. An opening that fails, or is blocked by another window, is tried anew.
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
          for (const step of steps.slice(from)) step(db, change);
        },
        blocked() {
          isLate = true;
          reject(new Error('IDB open blocked'));
        },
        // A newer program in another window has something to add, and waits.
        blocking(_from, _to, event) {
          forget();
          (event.target as IDBDatabase).close();
        },
        terminated: forget,
      }).then((db) => (isLate ? db.close() : resolve(db)), reject);
    });
  }

  /** That newer program has the stores of this one too. */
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
