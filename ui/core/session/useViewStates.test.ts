import { expect, test } from 'vitest';
import type { AnswerState } from '../net/answer';
import { combinedState, reportViewState, useViewStates } from './useViewStates';

const found = (fetchedAt: number | null, isOld = false): AnswerState => ({
  phase: 'ready',
  fetchedAt,
  isOld,
});
const NOTHING_AT_ALL: AnswerState = { phase: 'nothing', isOfAll: true };
const failed: AnswerState = { phase: 'failed', reason: 'no answer' };

test.each<{ why: string; wind: AnswerState; waves: AnswerState; shown: AnswerState }>([
  { why: 'lacks its waves', wind: found(2), waves: failed, shown: failed },
  { why: 'has old waves', wind: found(2), waves: found(1, true), shown: found(1, true) },
  { why: 'waits for its waves', wind: found(2), waves: { phase: 'loading' }, shown: { phase: 'loading' } },
  { why: 'has older waves', wind: found(2), waves: found(1), shown: found(1) },
  { why: 'has waves of no certain time', wind: found(2), waves: found(null), shown: found(2) },
  { why: 'has no waves to show', wind: found(2), waves: { phase: 'nothing' }, shown: found(2) },
  {
    why: 'has waves, and nothing to show in all',
    wind: found(2),
    waves: NOTHING_AT_ALL,
    shown: NOTHING_AT_ALL,
  },
])('a layer that $why says so', ({ wind, waves, shown }) => {
  reportViewState('weather', 'wind', wind);
  reportViewState('weather', 'waves', waves);
  expect(combinedState(useViewStates.getState().weather)?.state).toEqual(shown);
  reportViewState('weather', 'waves', null);
  expect(combinedState(useViewStates.getState().weather)?.state).toEqual(wind);
});
