import { create } from 'zustand';
import type { AnswerState } from '../net/answer';

interface Told {
  state: AnswerState;
  /** Asks for it again. */
  retry?: () => void;
}

/** How it stands with what each layer, tab and panel shows: by its id, then by the answer that it waits for. */
export const useViewStates = create<Readonly<Record<string, Readonly<Record<string, Told>>>>>()(() => ({}));

export function tellViewState(view: string, answer: string, state: AnswerState | null, retry?: () => void) {
  useViewStates.setState((views) => {
    const { [answer]: _, ...others } = views[view] ?? {};
    return { [view]: state ? { ...others, [answer]: { state, retry } } : others };
  });
}

/** What the sailor must know first weighs most: a layer can wait for several answers. */
const weightOf = ({ state }: Told) =>
  state.phase === 'ready' ? (state.isOld ? 2 : 1) : { nothing: 0, loading: 3, failed: 4 }[state.phase];

/** How it stands with a view on the whole; null when it has told nothing. */
export function stateOf(told: Readonly<Record<string, Told>> = {}): Told | null {
  return Object.values(told).reduce<Told | null>(
    (worst, next) => (worst && weightOf(worst) >= weightOf(next) ? worst : next),
    null,
  );
}
