/** Texts by key. Null stands for one that was removed, so that no older copy brings it back. */
export type SavedTexts = Record<string, string | null>;

/**
 * A second copy of what the sailor saves. Each change has a number one higher than the last, so that two copies can tell
 * which of them is newer.
 */
export interface SavedCopy {
  /** The number of its last change, 0 when it is empty. The texts come along when it is newer than `known`. */
  read(known: number): Promise<{ change: number; texts?: SavedTexts }>;
  /** Whole or not at all; rejects when refused. With `isAll`, whatever `texts` doesn't name is removed. */
  write(change: number, texts: SavedTexts, isAll: boolean): Promise<void>;
}
