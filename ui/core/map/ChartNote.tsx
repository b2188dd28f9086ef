import type { ReactNode } from 'react';
import { createPortal } from 'react-dom';

/** Where the chart says what it can't draw. */
export const CHART_NOTES_ID = 'chart-notes';

/** Something that the chart itself must say, at its lower edge. */
export function ChartNote({ children }: { children: ReactNode }) {
  const notes = document.getElementById(CHART_NOTES_ID);
  return notes && createPortal(children, notes);
}
