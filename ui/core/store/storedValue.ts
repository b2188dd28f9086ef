import * as v from 'valibot';
import { defineTexts } from '../i18n/texts';
import { reportProblem, useProblems } from './problems';
import { readText, removeText, subscribeSavingState, writeText as writeToStore } from './smallStore';

export const storage = defineTexts({
  refused: [
    'Not saved: this computer has no room left for Brivanta. What you change now is lost when it closes.',
    "Non enregistré : cet ordinateur n'a plus de place pour Brivanta. Vos modifications seront perdues à la fermeture.",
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
    "The second copy of your logbooks can't be read. Until the next start each entry is kept once only.",
    'La seconde copie de vos journaux de bord est illisible. Jusqu’au prochain démarrage, chaque entrée n’est gardée qu’une fois.',
  ],
  setAside: [
    'Part of "{{key}}" could not be read. The stored text is kept as "{{aside}}".',
    'Une partie de « {{key}} » est illisible. Le texte enregistré est conservé sous « {{aside}} ».',
  ],
});

/** A value kept in the page's small store, checked when read. */
export interface Stored<T> {
  read(): T;
  /** False when the store refused; the sailor has then been told. */
  write(value: T): boolean;
  remove(): void;
}

subscribeSavingState((state) => {
  if (state === 'saved') useProblems.getState().putAway('second-copy');
  else reportProblem({ id: 'second-copy', text: storage[state] });
});

/** What opens an account stays on this computer: no backup takes it along. Its key says what it is. */
export const isSecret = (key: string) => /-(api-key|token|password)(-aside-\d+)?$/.test(key);

const passingKeys = new Set<string>();

/** Marks the key of what only holds now, as an alarm does: a backup must not raise it again weeks later. */
export function transientKey(key: string): string {
  passingKeys.add(key);
  return key;
}

export const isTransientKey = (key: string) => passingKeys.has(key);

let sealed = false;

/** From now on writes are dropped silently: the page is about to reload. Returns a function that lifts this. */
export function sealStorage(): () => void {
  sealed = true;
  return () => {
    sealed = false;
  };
}

function writeText(key: string, text: string): boolean {
  if (sealed) return true;
  try {
    writeToStore(key, text);
    return true;
  } catch {
    reportProblem({ id: 'storage', text: storage.refused });
    return false;
  }
}

/** Where a text is kept aside: under the first such key that is free, or that holds it already. */
function asideKey(key: string, text: string): string {
  let number = 1;
  for (;;) {
    const aside = `${key}-aside-${number++}`;
    const kept = readText(aside);
    if (kept === null || kept === text) return aside;
  }
}

/** So that the next write does not destroy an unreadable text. */
function setAside(key: string, text: string) {
  const aside = asideKey(key, text);
  if (readText(aside) === null && writeText(aside, text))
    reportProblem({ id: `storage:${key}`, text: storage.setAside, values: { key, aside } });
}

const openKeys = new Set<string>();

/** Marks the key of what is merely open: which layers, files and charts. What the sailor made isn't. */
export function workspaceKey(key: string): string {
  openKeys.add(key);
  return key;
}

/** The next start begins with nothing open. What was open is kept under keys of its own. */
export function resetWorkspace() {
  for (const key of openKeys) {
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
  if (!sealed) removeText(key);
}

/** A value kept as JSON. A stored value of another shape counts as absent and is set aside. */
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

/** A value that can be had again: one that can't be read or written is dropped without a word. */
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

/** A list kept as JSON, of which each record is checked for itself: the good ones are kept. */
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

/** A value kept as its bare text, such as "wind" or "en". */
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
