import { createContext, useContext, useEffect, useId } from 'react';
import type { AnswerState } from './answer';

/**
 * Receives the load state of some of a view's data, or null when the view no longer needs them. `dataId` tells the data of one
 * request from those of others.
 */
export type StateReporter = (dataId: string, state: AnswerState | null, retry?: () => void) => void;

/** The reporter of the layer, tab or panel around a component. The shell provides it, and shows the state. */
export const ReportState = createContext<StateReporter>(() => {});

/** Reports the load state of data that this view shows. `retry` requests the data again. */
export function useReportState(state: AnswerState | null, retry?: () => void) {
  const dataId = useId();
  const report = useContext(ReportState);
  useEffect(() => report(dataId, state, retry), [report, dataId, state, retry]);
  useEffect(() => () => report(dataId, null), [report, dataId]);
}
