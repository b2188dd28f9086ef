import type { SavedCopy, SavedTexts } from '../../../common/savedTexts';

/** State of the second copy of what is written here. */
export type SavingState = 'saved' | Refusal | 'unreadable';

/** Why nothing can be saved: the disk is full, or can't be written at all. */
export type Refusal = 'refused' | 'unwritable';

export const refusalOf = (error: unknown): Refusal =>
  /EROFS|EACCES|EPERM|EIO|read-only/i.test(String(error)) ? 'unwritable' : 'refused';

const OURS = 'brivanta-';
/** Key of the revision counter. It is no text of the sailor's, so its name doesn't begin as theirs do. */
const CHANGE = 'change-of-brivanta';
/** Tells other windows that a backup was put back. */
const RESTORED = 'restored-of-brivanta';
const TRY_AGAIN_MS = 5000;

let copy: SavedCopy | null = null;
const unsaved = new Set<string>();
let isAllUnsaved = false;
let saving = Promise.resolve();
let nextTry: ReturnType<typeof setTimeout> | undefined;
let state: SavingState = 'saved';
let tell: (state: SavingState) => void = () => {};

/** The text under a key; null when there is none, or no store. */
export function readText(key: string): string | null {
  try {
    return localStorage.getItem(key);
  } catch {
    return null;
  }
}

/** Throws when the store is full. The second copy follows at once. */
export function writeText(key: string, text: string): void {
  if (localStorage.getItem(key) === text) return;
  localStorage.setItem(key, text);
  changed(key);
}

export function removeText(key: string): void {
  if (readText(key) === null) return;
  localStorage.removeItem(key);
  changed(key);
}

/** The keys of all that the program keeps here. */
export const savedKeys = () =>
  Array.from({ length: localStorage.length }, (_, i) => localStorage.key(i) ?? '').filter((key) =>
    key.startsWith(OURS),
  );

/**
 * Compares the page's small store with its second copy, and goes on with the newer of the two. The browser may have lost
 * its last seconds, or thrown all of it away. Nothing may read the store before.
 */
export async function openSmallStore(second: SavedCopy): Promise<void> {
  try {
    const own = lastChange();
    const { change, texts } = await second.read(own);
    if (texts) adopt(change, texts);
    copy = second;
    if (change < own || (change === 0 && savedKeys().length)) {
      isAllUnsaved = true;
      void save();
    }
  } catch (error) {
    console.error('[saved]', error);
    now('unreadable');
  }
}

/** Calls the listener at once and at every change. */
export function subscribeSavingState(listener: (state: SavingState) => void): void {
  tell = listener;
  tell(state);
}

/** Subscribes to changes that other windows make under a key, with the new text. Returns the unsubscribe function. */
export function followOtherWindows(key: string, changed: (text: string | null) => void): () => void {
  const listen = (event: StorageEvent) => {
    if (event.key === key) changed(event.newValue);
  };
  addEventListener('storage', listen);
  return () => removeEventListener('storage', listen);
}

/** They hear it as a change of this key, which is kept for nobody else. */
export function tellOtherWindows(key: string, text: string): void {
  try {
    localStorage.setItem(key, text);
  } catch {
    // A full store tells nobody.
  }
}

/** Other windows still hold what a restored backup has replaced, and would write it back. */
export const announceRestore = () => localStorage.setItem(RESTORED, String(Date.now()));
export const onRestoreElsewhere = (act: () => void) => followOtherWindows(RESTORED, act);

/** Rejects when the second copy refuses what was written so far. */
export async function flushSecondCopy(): Promise<void> {
  await save();
  if (state !== 'saved') throw new Error('The second copy is refused');
}

const lastChange = () => Number(readText(CHANGE)) || 0;

function adopt(change: number, texts: SavedTexts) {
  // First out with the old, or a full store has no room for the new.
  for (const key of Object.keys(texts)) localStorage.removeItem(key);
  for (const [key, text] of Object.entries(texts)) if (text !== null) localStorage.setItem(key, text);
  localStorage.setItem(CHANGE, String(change));
}

function changed(key: string) {
  if (!copy) return;
  unsaved.add(key);
  void save();
  localStorage.setItem(CHANGE, String(lastChange() + 1));
}

/** Writes are serialised. Each takes along all that has changed since, as it stands then: another window writes too. */
function save(): Promise<void> {
  saving = saving.then(saveChanged);
  return saving;
}

async function saveChanged() {
  if (!copy || !(isAllUnsaved || unsaved.size)) return;
  clearTimeout(nextTry);
  const isAll = isAllUnsaved;
  const keys = isAll ? savedKeys() : [...unsaved];
  isAllUnsaved = false;
  unsaved.clear();
  try {
    await copy.write(lastChange(), Object.fromEntries(keys.map((key) => [key, readText(key)])), isAll);
    now('saved');
  } catch (error) {
    console.error('[saved]', error);
    isAllUnsaved ||= isAll;
    for (const key of keys) unsaved.add(key);
    nextTry = setTimeout(save, TRY_AGAIN_MS);
    now(refusalOf(error));
  }
}

function now(next: SavingState) {
  if (next === state) return;
  state = next;
  tell(state);
}
