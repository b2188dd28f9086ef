/** Texts by key. Null is a tombstone: it keeps an older copy from restoring the removed text. */
export type SavedTexts = Record<string, string | null>;

/** Second copy of the browser's small store. Revision numbers (`change`) tell which of the two copies is newer. */
export interface SavedCopy {
  /** Returns its revision, 0 when it is empty, and the texts only if that is newer than `knownRevision`. */
  read(knownRevision: number): Promise<{ change: number; texts?: SavedTexts }>;
  /** Writes atomically, and rejects on failure. With `isAll`, keys that aren't in `texts` are removed. */
  write(change: number, texts: SavedTexts, isAll: boolean): Promise<void>;
}
