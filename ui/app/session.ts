import { openChartLibrary } from '../charts/openChartLibrary';
import { attempt } from '../core/kit/reportFaults';
import { keepOverlays } from '../core/session/overlays';
import { keepChartPlace } from '../core/session/useChartPlace';
import { watchTheDate } from '../core/session/watchTheDate';
import { sessionSteps } from './features';
import { initialState, useApp } from './state';

/** What goes on for as long as the window is open. Each begins at once and answers how it ends. */
const SESSION: readonly (() => () => void)[] = [
  keepOverlays,
  keepChartPlace,
  openChartLibrary,
  watchTheDate,
  ...sessionSteps,
];

/** Restores the last session and keeps this one, until the answer is called. */
export function openSession(): () => void {
  useApp.setState(initialState(), true);
  const ends = SESSION.map(attempt);
  return () => {
    for (const end of ends.reverse()) if (end) attempt(end);
  };
}
