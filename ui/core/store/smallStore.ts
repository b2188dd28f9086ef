import type { SavedCopy, SavedTexts } from '../../../common/savedTexts';

/**
 * The small store: texts in the browser's localStorage, with a second copy. In the desktop program that is a file of the host, in
 * a plain browser it is in IndexedDB (`savedCopy.ts`). Most callers use the store through `storedValue`.
 */

/** State of the second copy. */
export type SavingState = 'saved' | Refusal | 'unreadable';

/** Why a write failed: the disk is full ("refused"), or can't be written at all. */
export type Refusal = 'refused' | 'unwritable';

/** Classifies the error of a failed write. */
export const refusalOf = (error: unknown): Refusal =>
  /EROFS|EACCES|EPERM|EIO|read-only/i.test(String(error)) ? 'unwritable' : 'refused';

const OURS = 'brivanta-';
/** Key of the revision counter. Without the usual prefix, so that it isn't copied or backed up itself. */
const REVISION = 'change-of-brivanta';
/** Key whose change notifies other windows that a backup was restored. */
const RESTORED = 'restored-of-brivanta';
const RETRY_MS = 5000;

// The state of the second copy is global, because the page has only one localStorage.
/** The second copy. Null until `openSmallStore` has compared it with localStorage. */
let copy: SavedCopy | null = null;
const unsavedKeys = new Set<string>();
let isAllUnsaved = false;
/** The last write in the queue. */
let saving = Promise.resolve();
let retryTimer: ReturnType<typeof setTimeout> | undefined;
let state: SavingState = 'saved';
let onState: (state: SavingState) => void = () => {};

/** The text under a key; null when there is none, or localStorage is unavailable. */
export function readText(key: string): string | null {
  try {
    return localStorage.getItem(key);
  } catch {
    return null;
  }
}

/** Stores a text and starts updating the second copy. Throws when localStorage is full. */
export function writeText(key: string, text: string): void {
  // What only follows another window isn't written back: one from before an update leaves out what it doesn't know, and the two would write in
  // turn for ever.
  if (followed?.key === key && followed.eventPhase !== Event.NONE) return;
  if (localStorage.getItem(key) === text) return;
  localStorage.setItem(key, text);
  markChanged(key);
}

/** Removes a text, also from the second copy. */
export function removeText(key: string): void {
  if (readText(key) === null) return;
  localStorage.removeItem(key);
  markChanged(key);
}

/** The keys of all the program's texts. */
export const savedKeys = () =>
  Array.from({ length: localStorage.length }, (_, i) => localStorage.key(i) ?? '').filter((key) =>
    key.startsWith(OURS),
  );

/**
 * Compares localStorage with its second copy and brings both to the newer state: the browser may have lost the last seconds
 * or evicted everything. Await it before anything reads the store.
 */
export async function openSmallStore(second: SavedCopy): Promise<void> {
  try {
    const revision = storedRevision();
    const { change: copyRevision, texts } = await second.read(revision);
    if (texts) restoreTexts(copyRevision, texts);
    copy = second;
    if (copyRevision < revision || (copyRevision === 0 && savedKeys().length)) {
      isAllUnsaved = true;
      void save();
    }
  } catch (error) {
    console.error('[saved]', error);
    setState('unreadable');
  }
}

/** Sets the one listener for the state of the second copy. It is called at once and at every change. */
export function subscribeSavingState(listener: (state: SavingState) => void): void {
  onState = listener;
  onState(state);
}

/** The last change in another window that this one has followed, or is just following. */
let followed: StorageEvent | null = null;

/** Subscribes to changes that other windows make under a key, with the new text. Returns the unsubscribe function. */
export function followOtherWindows(key: string, changed: (text: string | null) => void): () => void {
  const listen = (event: StorageEvent) => {
    if (event.key !== key) return;
    followed = event;
    changed(event.newValue);
  };
  addEventListener('storage', listen);
  return () => removeEventListener('storage', listen);
}

/** Sends a text to other windows, which receive it with `followOtherWindows`. It has no second copy. */
export function sendToOtherWindows(key: string, text: string): void {
  try {
    localStorage.setItem(key, text);
  } catch {
    // localStorage is full: the message is lost.
  }
}

/** Notifies other windows that a backup was restored: they still hold the old values in memory, and would write them back. */
export const announceRestore = () => localStorage.setItem(RESTORED, String(Date.now()));
/** Subscribes to backups that another window restores. Returns the unsubscribe function. */
export const onRestoreElsewhere = (act: () => void) => followOtherWindows(RESTORED, act);

/** Waits until all earlier writes are in the second copy. Rejects if they could not be written. */
export async function flushSecondCopy(): Promise<void> {
  await save();
  if (state !== 'saved') throw new Error(state === 'refused' ? 'Disk full' : `Second copy: ${state}`);
}

const storedRevision = () => Number(readText(REVISION)) || 0;

/** Replaces the texts in localStorage by those of the second copy. */
function restoreTexts(revision: number, texts: SavedTexts) {
  // The old ones are removed first, or a full store has no room for the new ones.
  for (const key of Object.keys(texts)) localStorage.removeItem(key);
  for (const [key, text] of Object.entries(texts)) if (text !== null) localStorage.setItem(key, text);
  localStorage.setItem(REVISION, String(revision));
}

function markChanged(key: string) {
  if (!copy) return;
  unsavedKeys.add(key);
  void save();
  localStorage.setItem(REVISION, String(storedRevision() + 1));
}

/**
 * Queues a write to the second copy. Each write reads the changed texts only when it begins, because another window may
 * have changed them since.
 */
function save(): Promise<void> {
  saving = saving.then(saveChanged);
  return saving;
}

async function saveChanged() {
  if (!copy || !(isAllUnsaved || unsavedKeys.size)) return;
  clearTimeout(retryTimer);
  const isAll = isAllUnsaved;
  const keys = isAll ? savedKeys() : [...unsavedKeys];
  isAllUnsaved = false;
  unsavedKeys.clear();
  try {
    const texts = Object.fromEntries(keys.map((key) => [key, readText(key)]));
    await copy.write(storedRevision(), texts, isAll);
    setState('saved');
  } catch (error) {
    console.error('[saved]', error);
    isAllUnsaved ||= isAll;
    for (const key of keys) unsavedKeys.add(key);
    retryTimer = setTimeout(save, RETRY_MS);
    setState(refusalOf(error));
  }
}

function setState(next: SavingState) {
  if (next === state) return;
  state = next;
  onState(state);
}
