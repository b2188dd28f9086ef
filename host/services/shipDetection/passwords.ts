import { loadPackage } from './packages';

/** The cameras' passwords. They are stored in the system's keyring, or only in memory where there is none. */
export interface Passwords {
  /** Null when there is none. */
  read(account: string): Promise<string | null>;
  /** False when the password is lost at the next restart, because there is no keyring. */
  keep(account: string, password: string): Promise<boolean>;
}

/** `packages` is the folder with the keyring's package. */
export function openPasswords(packages: string): Passwords {
  const inMemory = new Map<string, string>();
  const entryOf = (account: string) => {
    const { AsyncEntry } = loadPackage(packages, '@napi-rs/keyring');
    return new AsyncEntry('Brivanta camera', account, { linux: { store: 'secret-service' } });
  };
  return {
    async read(account) {
      try {
        return inMemory.get(account) ?? (await entryOf(account).getPassword());
      } catch {
        return null;
      }
    },
    async keep(account, password) {
      inMemory.set(account, password);
      try {
        await entryOf(account).setPassword(password);
        return true;
      } catch {
        return false;
      }
    },
  };
}
