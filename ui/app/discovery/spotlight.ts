import { create } from 'zustand';
import { parentOf } from '../../core/session/useSidebar';

/** Time for what the tag before has opened to be drawn. */
const HIGHLIGHT_DELAY_MS = 350;
const HIGHLIGHT_DURATION_MS = 3000;

type Find = () => Element | null;

/** Finds the control that has a ring round it, also when it is drawn anew. */
export const useSpotlight = create<{ find: Find | null }>()(() => ({ find: null }));

let timer: ReturnType<typeof setTimeout> | undefined;

/** A tab that isn't there now, for want of a route, is where the one that it stands in is: "tour-tab-route/weather". */
function markedElement(id: string): Element | null {
  const marked = document.querySelector(`[data-tour="${CSS.escape(id)}"]`);
  if (marked?.checkVisibility()) return marked;
  return id.includes('/') ? markedElement(parentOf(id)) : null;
}

/** Draws a ring round a control in a moment. Of several at once the last is shown. */
function highlight(find: Find) {
  clearTimeout(timer);
  timer = setTimeout(spotlight, HIGHLIGHT_DELAY_MS, find);
}

/** By its mark, the `data-tour`. */
export const highlightTourElement = (id: string) => highlight(() => markedElement(id));
export const highlightElement = (element: Element) =>
  highlight(() => (element.checkVisibility() ? element : null));

function spotlight(find: Find) {
  useSpotlight.setState({ find });
  timer = setTimeout(endSpotlight, HIGHLIGHT_DURATION_MS);
}

export function endSpotlight() {
  clearTimeout(timer);
  useSpotlight.setState({ find: null });
}
