import { create } from 'zustand';
import type { Message } from '../i18n/texts';

interface Deletion {
  /** What was deleted: "Route Biscay deleted". */
  text: Message;
  undo: () => unknown;
}

interface DeletionsStore {
  /** The newest last. */
  deletions: readonly Deletion[];
  /** What the notice says now. */
  told: { text: Message; state: 'offered' | 'undone' | 'refused' } | null;
}

const MOST = 50;

export const useDeletions = create<DeletionsStore>()(() => ({ deletions: [], told: null }));

/**
 * Whatever deletes something of the sailor's calls this once it is done. `undo` puts back what was taken away, and
 * leaves alone what has changed since. It returns false when nothing came back.
 */
export function offerUndo(text: Message, undo: () => unknown) {
  useDeletions.setState(({ deletions }) => ({
    deletions: [...deletions, { text, undo }].slice(-MOST),
    told: { text, state: 'offered' },
  }));
}

/** Each at the index that it had. */
export const putBack = <T>(list: readonly T[], removed: readonly [index: number, item: T][]): T[] =>
  removed.reduce((filled, [index, item]) => filled.toSpliced(index, 0, item), [...list]);

/** Brings back what was deleted last. False when there is nothing to bring back. */
export function undoLast(): boolean {
  const { deletions } = useDeletions.getState();
  const last = deletions.at(-1);
  if (!last) return false;
  useDeletions.setState({ deletions: deletions.slice(0, -1) });
  const tell = (result: unknown) =>
    useDeletions.setState({ told: { text: last.text, state: result === false ? 'refused' : 'undone' } });
  const result = last.undo();
  if (result instanceof Promise) {
    useDeletions.setState({ told: null });
    result.then(tell, () => tell(false));
  } else tell(result);
  return true;
}
