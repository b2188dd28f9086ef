import { create } from 'zustand';
import { parentOf } from '../../core/session/useSidebar';

/** Delay before the ring round a control is drawn, because the control's panel may still be opening. */
const HIGHLIGHT_DELAY_MS = 350;
const HIGHLIGHT_DURATION_MS = 3000;

type Find = () => Element | null;

/** The highlighted control. `find` is a function, because the control's element can be replaced meanwhile. */
export const useSpotlight = create<{ find: Find | null }>()(() => ({ find: null }));

/** Timer for the ring's delay, and then for its duration. */
let timer: ReturnType<typeof setTimeout> | undefined;

/**
 * The visible element with that `data-tour`. If it is a hidden inner tab ("tour-tab-route/weather"), the element of its parent.
 */
function markedElement(id: string): Element | null {
  const marked = document.querySelector(`[data-tour="${CSS.escape(id)}"]`);
  if (marked?.checkVisibility()) return marked;
  return id.includes('/') ? markedElement(parentOf(id)) : null;
}

/** Shows the ring after a short delay. A later call replaces an earlier one. */
function highlight(find: Find) {
  clearTimeout(timer);
  timer = setTimeout(startSpotlight, HIGHLIGHT_DELAY_MS, find);
}

/** Draws a ring round the element with that `data-tour` for three seconds. */
export const highlightTourElement = (id: string) => highlight(() => markedElement(id));
export const highlightElement = (element: Element) =>
  highlight(() => (element.checkVisibility() ? element : null));

function startSpotlight(find: Find) {
  useSpotlight.setState({ find });
  timer = setTimeout(endSpotlight, HIGHLIGHT_DURATION_MS);
}

export function endSpotlight() {
  clearTimeout(timer);
  useSpotlight.setState({ find: null });
}
