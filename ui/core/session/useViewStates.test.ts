import { expect, test } from 'vitest';
import type { AnswerState } from '../net/answer';
import { combinedState, reportViewState, useViewStates } from './useViewStates';

const ready = (fetchedAt: number | null, isOld = false): AnswerState => ({
  phase: 'ready',
  fetchedAt,
  isOld,
});
const EMPTY_VIEW: AnswerState = { phase: 'nothing', isViewEmpty: true };
const failed: AnswerState = { phase: 'failed', reason: 'no answer' };

const wind = ready(2);

test.each<{ state: string; waves: AnswerState; shown: AnswerState }>([
  { state: 'failed', waves: failed, shown: failed },
  { state: 'stale', waves: ready(1, true), shown: ready(1, true) },
  { state: 'still loading', waves: { phase: 'loading' }, shown: { phase: 'loading' } },
  { state: 'older than the wind', waves: ready(1), shown: ready(1) },
  { state: 'ready without a fetch time', waves: ready(null), shown: wind },
  { state: 'empty at this place', waves: { phase: 'nothing' }, shown: wind },
  { state: 'empty, so that the view shows nothing at all', waves: EMPTY_VIEW, shown: EMPTY_VIEW },
])(
  'a view whose wind is ready and whose waves are $state shows the state that matters more',
  ({ waves, shown }) => {
    reportViewState('weather', 'wind', wind);
    reportViewState('weather', 'waves', waves);
    expect(combinedState(useViewStates.getState().weather)?.state).toEqual(shown);
    reportViewState('weather', 'waves', null);
    expect(combinedState(useViewStates.getState().weather)?.state).toEqual(wind);
  },
);
