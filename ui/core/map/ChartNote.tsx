import type { ReactNode } from 'react';
import { createPortal } from 'react-dom';

/** Id of the element that holds the notes. The shell draws it. */
export const CHART_NOTES_ID = 'chart-notes';

/** Shows a note at the chart's lower edge, such as why a layer draws nothing. */
export function ChartNote({ children }: { children: ReactNode }) {
  const notes = document.getElementById(CHART_NOTES_ID);
  return notes && createPortal(children, notes);
}
