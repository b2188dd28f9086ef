import { loadPackage } from './packages';

/** Cameras' passwords lie in the system's own store of secrets, and where there is none only in memory. */
export interface Passwords {
  /** Null when it isn't known. */
  read(account: string): Promise<string | null>;
  /** False when this computer has no store that outlives a restart. */
  keep(account: string, password: string): Promise<boolean>;
}

export function passwordsOf(packages: string): Passwords {
  const heard = new Map<string, string>();
  const entryOf = (account: string) => {
    const { AsyncEntry } = loadPackage(packages, '@napi-rs/keyring');
    return new AsyncEntry('Brivanta camera', account, { linux: { store: 'secret-service' } });
  };
  return {
    async read(account) {
      try {
        return heard.get(account) ?? (await entryOf(account).getPassword());
      } catch {
        return null;
      }
    },
    async keep(account, password) {
      heard.set(account, password);
      try {
        await entryOf(account).setPassword(password);
        return true;
      } catch {
        return false;
      }
    },
  };
}
