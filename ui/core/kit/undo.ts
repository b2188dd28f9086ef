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
  /** What `UndoNotice` shows now. */
  notice: { text: Message; state: 'offered' | 'undone' | 'refused'; undoLabel?: Message | undefined } | null;
}

const MAX_DELETIONS = 50;

/** The deletions of this session that can be undone. */
export const useDeletions = create<DeletionsStore>()(() => ({ deletions: [], notice: null }));

/**
 * Offers to undo a deletion that has just happened. `undo` restores what was deleted without changing anything else,
 * and returns false if that is no longer possible. The button reads "Undo" unless `undoLabel` is given.
 */
export function offerUndo(text: Message, undo: () => unknown, undoLabel?: Message) {
  useDeletions.setState(({ deletions }) => ({
    deletions: [...deletions, { text, undo }].slice(-MAX_DELETIONS),
    notice: { text, state: 'offered', undoLabel },
  }));
}

/** Returns the list with removed items inserted again, each at the index that it had. */
export const putBack = <T>(list: readonly T[], removed: readonly [index: number, item: T][]): T[] =>
  removed.reduce((filled, [index, item]) => filled.toSpliced(index, 0, item), [...list]);

/** Undoes the last deletion. Returns false if there is none. */
export function undoLast(): boolean {
  const { deletions } = useDeletions.getState();
  const last = deletions.at(-1);
  if (!last) return false;
  useDeletions.setState({ deletions: deletions.slice(0, -1) });
  const showResult = (result: unknown) =>
    useDeletions.setState({ notice: { text: last.text, state: result === false ? 'refused' : 'undone' } });
  const result = last.undo();
  if (result instanceof Promise) {
    useDeletions.setState({ notice: null });
    result.then(showResult, () => showResult(false));
  } else showResult(result);
  return true;
}
