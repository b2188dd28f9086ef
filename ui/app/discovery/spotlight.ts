import { create } from 'zustand';

/** Time for what the tag before has opened to be drawn. */
const HIGHLIGHT_DELAY_MS = 350;
const HIGHLIGHT_DURATION_MS = 3000;

/** The mark of the control that has a ring round it: its `data-tour`. */
export const useSpotlight = create<{ id: string | null }>()(() => ({ id: null }));

let timer: ReturnType<typeof setTimeout> | undefined;

/** Draws a ring round a control in a moment. Of several at once the last is shown. */
export function highlightTourElement(id: string) {
  clearTimeout(timer);
  timer = setTimeout(spotlightTourElement, HIGHLIGHT_DELAY_MS, id);
}

function spotlightTourElement(id: string) {
  useSpotlight.setState({ id });
  timer = setTimeout(endSpotlight, HIGHLIGHT_DURATION_MS);
}

export function endSpotlight() {
  clearTimeout(timer);
  useSpotlight.setState({ id: null });
}
