/** Texts by key. Null is a tombstone: no older copy brings the removed text back. */
export type SavedTexts = Record<string, string | null>;

/** A second copy of what the sailor saves. Revision numbers tell which of the two copies is newer. */
export interface SavedCopy {
  /** Its revision, 0 when it is empty, with the texts when it is newer than `known`. */
  read(known: number): Promise<{ change: number; texts?: SavedTexts }>;
  /** Atomic; rejects when refused. With `isAll`, whatever `texts` doesn't name is removed. */
  write(change: number, texts: SavedTexts, isAll: boolean): Promise<void>;
}
