import { create } from 'zustand';
import type { AnswerState } from '../net/answer';

export interface ViewState {
  state: AnswerState;
  /** Asks for it again. */
  retry?: () => void;
}

type Answers = Readonly<Record<string, ViewState>>;

/** The load state of what each layer, tab and panel shows: by its id, then by the answer that it waits for. */
export const useViewStates = create<Readonly<Record<string, Answers>>>()(() => ({}));

export function reportViewState(view: string, answer: string, state: AnswerState | null, retry?: () => void) {
  useViewStates.setState((views) => {
    const { [answer]: _, ...others } = views[view] ?? {};
    return { [view]: state ? { ...others, [answer]: { state, retry } } : others };
  });
}

const WEIGHT = { nothing: 0, ready: 1, nothingAtAll: 2, loading: 3, old: 4, failed: 5 };

function weight({ state }: ViewState): number {
  if (state.phase === 'nothing' && state.isOfAll) return WEIGHT.nothingAtAll;
  return WEIGHT[state.phase === 'ready' && state.isOld ? 'old' : state.phase];
}

const age = ({ state }: ViewState) =>
  state.phase === 'ready' ? -(state.fetchedAt ?? Number.POSITIVE_INFINITY) : 0;

/**
 * The combined state of a view that waits for several answers: one that lacks its waves isn't ready because it has
 * its wind.
 */
export function combinedState(answers: Answers = {}): ViewState | null {
  const [first = null] = Object.values(answers).sort((a, b) => weight(b) - weight(a) || age(b) - age(a));
  return first;
}
