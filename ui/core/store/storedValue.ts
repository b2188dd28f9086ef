import * as v from 'valibot';
import { defineTexts } from '../i18n/texts';
import { reportProblem, useProblems } from './problems';
import { readText, removeText, subscribeSavingState, writeText as writeToStore } from './smallStore';

export const storage = defineTexts({
  refused: [
    'Not saved: this computer has no room left for Brivanta. What you change now is lost when it closes.',
    'Non enregistré : cet ordinateur n’a plus de place pour Brivanta. Vos modifications seront perdues à la fermeture.',
  ],
  unwritable: [
    'Not saved: nothing can be written to this disk. It may be failing. What you change now is lost when Brivanta closes.',
    'Non enregistré : rien ne peut être écrit sur ce disque, peut-être défaillant. Vos modifications seront perdues à la fermeture de Brivanta.',
  ],
  unreadable: [
    "The second copy of your routes and settings can't be read. What you change now may be lost.",
    'La seconde copie de vos routes et réglages est illisible. Vos modifications pourraient être perdues.',
  ],
  logsUnreadable: [
    "The second copy of your logbooks can't be read. Until the next start, entries are saved in one place only.",
    'La seconde copie de vos journaux de bord est illisible. Jusqu’au prochain démarrage, les entrées ne sont enregistrées qu’à un seul endroit.',
  ],
  setAside: [
    'Part of "{{key}}" could not be read. The stored text is kept as "{{aside}}".',
    'Une partie de « {{key}} » est illisible. Le texte enregistré est conservé sous « {{aside}} ».',
  ],
});

/** Access to one value in the browser's storage, validated when it is read. */
export interface Stored<T> {
  read(): T;
  /** False when the store is full. */
  write(value: T): boolean;
  remove(): void;
}

subscribeSavingState((state) => {
  if (state === 'saved') useProblems.getState().putAway('second-copy');
  else reportProblem({ id: 'second-copy', text: storage[state] });
});

/** Whether a key holds a password, token or API key. Backups leave these out. */
export const isSecret = (key: string) => /-(api-key|token|password)(-aside-\d+)?$/.test(key);

const transientKeys = new Set<string>();

/**
 * Marks a key whose value is only valid for the moment, such as a running alarm, or for this computer, such as the list of its
 * charts, and returns it. Backups leave it out: a restored one would raise the alarm again weeks later, or name missing files.
 */
export function transientKey(key: string): string {
  transientKeys.add(key);
  return key;
}

export const isTransientKey = (key: string) => transientKeys.has(key.replace(/-aside-\d+$/, ''));

/** True while `sealStorage` drops writes. */
let isSealed = false;

/**
 * Drops all writes except those of cached values, without an error, because the page is about to reload. Returns a function that
 * ends this.
 */
export function sealStorage(): () => void {
  isSealed = true;
  return () => {
    isSealed = false;
  };
}

/** False when the store is full; the sailor is then notified. */
function writeText(key: string, text: string): boolean {
  if (isSealed) return true;
  try {
    writeToStore(key, text);
    return true;
  } catch {
    reportProblem({ id: 'storage', text: storage.refused });
    return false;
  }
}

/** The key for a backup of a text: "KEY-aside-1" or the next number that is free or holds the same text already. */
function asideKey(key: string, text: string): string {
  for (let number = 1; ; number++) {
    const aside = `${key}-aside-${number}`;
    const asideText = readText(aside);
    if (asideText === null || asideText === text) return aside;
  }
}

/** Copies an unreadable text to a key of its own before the next write replaces it, and notifies the sailor. */
function setAside(key: string, text: string) {
  const aside = asideKey(key, text);
  if (readText(aside) === null && writeText(aside, text))
    reportProblem({ id: `storage:${key}`, text: storage.setAside, values: { key, aside } });
}

const workspaceKeys = new Set<string>();

/** Marks a key that stores what is open (layers, files, charts), as opposed to the sailor's own data, and returns it. */
export function workspaceKey(key: string): string {
  workspaceKeys.add(key);
  return key;
}

/** Makes the next start begin with nothing open, for a page that fails at each start. The old values are set aside. */
export function resetWorkspace() {
  for (const key of workspaceKeys) {
    const text = readText(key);
    if (text !== null && writeText(asideKey(key, text), text)) remove(key);
  }
}

function parse(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return undefined;
  }
}

function remove(key: string) {
  if (!isSealed) removeText(key);
}

/** A value stored as JSON. One that doesn't match the schema is set aside, and `read` returns the fallback. */
export function storedValue<T>(key: string, schema: v.GenericSchema<unknown, T>, fallback: T): Stored<T> {
  return {
    read() {
      const text = readText(key);
      if (text === null) return fallback;
      const result = v.safeParse(schema, parse(text));
      if (result.success) return result.output;
      setAside(key, text);
      return fallback;
    },
    write: (value) => writeText(key, JSON.stringify(value)),
    remove: () => remove(key),
  };
}

/** A cached value that can be fetched again: kept in localStorage only, and fails silently. */
export function cachedValue<T>(key: string, schema: v.GenericSchema<unknown, T>, fallback: T): Stored<T> {
  return {
    read() {
      const result = v.safeParse(schema, parse(readText(key) ?? ''));
      return result.success ? result.output : fallback;
    },
    write(value) {
      try {
        localStorage.setItem(key, JSON.stringify(value));
        return true;
      } catch {
        return false;
      }
    },
    remove: () => remove(key),
  };
}

/** A list stored as JSON. `read` returns the records that match the schema; if there are others, the text is set aside. */
export function storedList<T>(key: string, record: v.GenericSchema<unknown, T>): Stored<T[]> {
  return {
    read() {
      const text = readText(key);
      if (text === null) return [];
      const list = parse(text);
      const records = Array.isArray(list) ? list.map((item) => v.safeParse(record, item)) : [];
      if (!Array.isArray(list) || records.some((r) => !r.success)) setAside(key, text);
      return records.flatMap((r) => (r.success ? [r.output] : []));
    },
    write: (list) => writeText(key, JSON.stringify(list)),
    remove: () => remove(key),
  };
}

/** A value stored as plain text, such as "wind" or "en". */
export function storedText<T extends string>(
  key: string,
  schema: v.GenericSchema<unknown, T>,
  fallback: T,
): Stored<T> {
  return {
    read() {
      const result = v.safeParse(schema, readText(key));
      return result.success ? result.output : fallback;
    },
    write: (value) => writeText(key, value),
    remove: () => remove(key),
  };
}
