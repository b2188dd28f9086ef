import { createContext, useContext, useEffect, useId } from 'react';
import type { AnswerState } from './answer';

/** Receives the load state of one answer in a view, or null when the view no longer needs it. */
export type StateReporter = (answer: string, state: AnswerState | null, retry?: () => void) => void;

/** The reporter of the layer, tab or panel around a component. The shell provides it, and shows the state. */
export const ReportState = createContext<StateReporter>(() => {});

/** Reports the load state of data that this view shows. `retry` requests the data again. */
export function useReportState(state: AnswerState | null, retry?: () => void) {
  const answer = useId();
  const report = useContext(ReportState);
  useEffect(() => report(answer, state, retry), [report, answer, state, retry]);
  useEffect(() => () => report(answer, null), [report, answer]);
}
