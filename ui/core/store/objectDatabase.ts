import { type DBSchema, type IDBPDatabase, openDB } from 'idb';

/** One connection for everybody. An opening that fails, or is blocked by another window, is tried anew. */
export function objectDatabase<Schema extends DBSchema>(
  name: string,
  version: number,
  upgrade: (db: IDBPDatabase<Schema>) => void,
): () => Promise<IDBPDatabase<Schema>> {
  let database: Promise<IDBPDatabase<Schema>> | undefined;
  return () => {
    database ??= new Promise<IDBPDatabase<Schema>>((resolve, reject) => {
      openDB<Schema>(name, version, {
        upgrade,
        blocked: () => reject(new Error('IDB open blocked')),
        terminated: () => {
          database = undefined;
        },
      }).then(resolve, reject);
    }).catch((error) => {
      database = undefined;
      throw error;
    });
    return database;
  };
}
