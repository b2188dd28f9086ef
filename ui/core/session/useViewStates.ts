import { create } from 'zustand';
import type { AnswerState } from '../net/answer';

export interface ViewState {
  state: AnswerState;
  /** Requests the data again. */
  retry?: () => void;
}

/** By answer: a view may wait for several. */
type Answers = Readonly<Record<string, ViewState>>;

/** The load states of layers, tabs and panels, by the id of the view. */
export const useViewStates = create<Readonly<Record<string, Answers>>>()(() => ({}));

/** Sets the state of one answer that a view waits for; null removes it. */
export function reportViewState(view: string, answer: string, state: AnswerState | null, retry?: () => void) {
  useViewStates.setState((views) => {
    const { [answer]: _, ...others } = views[view] ?? {};
    return { [view]: state ? { ...others, [answer]: { state, retry } } : others };
  });
}

/** The state with the highest weight stands for the whole view. */
const WEIGHT = { nothing: 0, ready: 1, nothingAtAll: 2, loading: 3, old: 4, failed: 5 };

function weight({ state }: ViewState): number {
  if (state.phase === 'nothing' && state.isOfAll) return WEIGHT.nothingAtAll;
  return WEIGHT[state.phase === 'ready' && state.isOld ? 'old' : state.phase];
}

const age = ({ state }: ViewState) =>
  state.phase === 'ready' ? -(state.fetchedAt ?? Number.POSITIVE_INFINITY) : 0;

/** The state to show for a view that waits for several answers: the worst one, and the oldest of those that are ready. */
export function combinedState(answers: Answers = {}): ViewState | null {
  const [first = null] = Object.values(answers).sort((a, b) => weight(b) - weight(a) || age(b) - age(a));
  return first;
}
