import { createContext, useContext, useEffect, useId } from 'react';
import type { Answer, AnswerState } from './answer';

type Report = (state: AnswerState | null) => void;

/**
 * Takes how it stands with what a layer or panel shows; null when it asks for nothing any more. The shell gives each
 * its own function, the same one for as long as it is shown.
 */
export const ReportState = createContext<Report>(() => {});

/** What each question of one layer has come to, by the layer's function. */
const questions = new WeakMap<Report, Map<string, AnswerState>>();

const URGENCY = { nothing: 0, ready: 1, loading: 2, old: 3, failed: 4 };
const urgency = (state: AnswerState) => URGENCY[state.phase === 'ready' && state.isOld ? 'old' : state.phase];
const fetchedAt = (state: AnswerState) => (state.phase === 'ready' ? (state.fetchedAt ?? 0) : 0);

/** Of several questions' states the one to show: a layer that lacks its waves isn't ready because it has its wind. */
export function stateToShow(states: Iterable<AnswerState>): AnswerState | null {
  const [first = null] = [...states].sort(
    (a, b) => urgency(b) - urgency(a) || fetchedAt(a) - fetchedAt(b), // the oldest of two that are ready
  );
  return first;
}

function tell(report: Report, question: string, state: AnswerState | null) {
  const known = questions.get(report) ?? new Map<string, AnswerState>();
  questions.set(report, known);
  if (state) known.set(question, state);
  else known.delete(question);
  report(stateToShow(known.values()));
}

/**
 * Tells the layer or panel that a view stands in how it stands with one thing that the view shows; null when it asks
 * for nothing. `useAnswer` does so by itself.
 */
export function useReportState(answer: Answer<unknown> | AnswerState | null): void {
  const report = useContext(ReportState);
  const question = useId();
  const state = answer && JSON.stringify(answer, ['phase', 'reason', 'fetchedAt', 'isOld']);
  useEffect(() => {
    tell(report, question, state === null ? null : JSON.parse(state));
  }, [report, question, state]);
  useEffect(() => () => tell(report, question, null), [report, question]);
}
