import { create } from 'zustand';

interface Deletion {
  /** What was deleted: "Route Biscay deleted". */
  text: string;
  undo: () => void;
}

interface DeletionsStore {
  /** The newest last. */
  deletions: readonly Deletion[];
  /** What the notice says now. */
  told: { text: string; isUndone: boolean } | null;
}

const MOST = 50;

export const useDeletions = create<DeletionsStore>()(() => ({ deletions: [], told: null }));

/**
 * Whatever deletes something of the sailor's calls this once it is done. `undo` puts back what was taken away, and
 * leaves alone what has changed since.
 */
export function offerUndo(text: string, undo: () => void) {
  useDeletions.setState(({ deletions }) => ({
    deletions: [...deletions, { text, undo }].slice(-MOST),
    told: { text, isUndone: false },
  }));
}

/** Brings back what was deleted last. False when there is nothing to bring back. */
export function undoLast(): boolean {
  const { deletions } = useDeletions.getState();
  const last = deletions.at(-1);
  if (!last) return false;
  useDeletions.setState({ deletions: deletions.slice(0, -1), told: { text: last.text, isUndone: true } });
  last.undo();
  return true;
}
