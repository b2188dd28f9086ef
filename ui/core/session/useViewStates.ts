import { create } from 'zustand';
import type { AnswerState } from '../net/answer';

export interface ViewState {
  state: AnswerState;
  /** Requests the data again. */
  retry?: () => void;
}

/** The load states of one view's data, by the id of each request. */
type RequestStates = Readonly<Record<string, ViewState>>;

/** The load states of layers, tabs and panels, by the id of the view. */
export const useViewStates = create<Readonly<Record<string, RequestStates>>>()(() => ({}));

/** Sets the load state of some of a view's data; null removes it. */
export function reportViewState(view: string, dataId: string, state: AnswerState | null, retry?: () => void) {
  useViewStates.setState((views) => {
    const { [dataId]: _, ...others } = views[view] ?? {};
    return { [view]: state ? { ...others, [dataId]: { state, retry } } : others };
  });
}

/** The state with the highest weight is shown for the whole view. */
const WEIGHT = { nothing: 0, ready: 1, emptyView: 2, loading: 3, old: 4, failed: 5 };

function weight({ state }: ViewState): number {
  if (state.phase === 'nothing' && state.isViewEmpty) return WEIGHT.emptyView;
  return WEIGHT[state.phase === 'ready' && state.isOld ? 'old' : state.phase];
}

/** For sorting: higher for older data. Data without a time count as the newest. */
const age = ({ state }: ViewState) =>
  state.phase === 'ready' ? -(state.fetchedAt ?? Number.POSITIVE_INFINITY) : 0;

/** The state to show for a view with several requests: the worst one or, if all are ready, the oldest. */
export function combinedState(states: RequestStates = {}): ViewState | null {
  const [first = null] = Object.values(states).sort((a, b) => weight(b) - weight(a) || age(b) - age(a));
  return first;
}
