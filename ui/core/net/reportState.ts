import { createContext, useContext, useEffect, useId } from 'react';
import type { AnswerState } from './answer';

/** Takes the current state of one answer, or null when it is no longer waited for. */
export type StateReporter = (answer: string, state: AnswerState | null, retry?: () => void) => void;

/** The shell gives one to each layer, tab and panel, so that its state is shown with it. */
export const ReportState = createContext<StateReporter>(() => {});

/** Reports the load state of something that this view shows. `retry` asks for it again. */
export function useReportState(state: AnswerState | null, retry?: () => void) {
  const answer = useId();
  const report = useContext(ReportState);
  useEffect(() => report(answer, state, retry), [report, answer, state, retry]);
  useEffect(() => () => report(answer, null), [report, answer]);
}
