interface Followed {
  onMove: (event: PointerEvent) => void;
  /** Without an event when the press was broken off. */
  onEnd: (event: PointerEvent | null) => void;
}

/** Follows a press until the pointer is let go, wherever on the screen that is. */
export function followPointer(
  element: Element,
  press: PointerEvent,
  signal: AbortSignal,
  followed: Followed,
) {
  const { pointerId } = press;
  const ended = new AbortController();
  const end = (event: PointerEvent | null) => {
    if (ended.signal.aborted) return;
    ended.abort();
    followed.onEnd(event);
  };
  const on = (type: string, listen: (event: PointerEvent) => void) =>
    element.addEventListener(
      type,
      (event) => (event as PointerEvent).pointerId === pointerId && listen(event as PointerEvent),
      { signal: ended.signal },
    );
  element.setPointerCapture(pointerId);
  on('pointermove', followed.onMove);
  on('pointerup', end);
  on('pointercancel', () => end(null));
  signal.addEventListener('abort', () => end(null), { signal: ended.signal });
}

/** The release at the end of a drag counts as a click, too: nobody is to hear of it. */
export function swallowClick(element: Element) {
  const swallowed = new AbortController();
  const stop = (event: Event) => {
    event.stopPropagation();
    swallowed.abort();
  };
  element.addEventListener('click', stop, { capture: true, signal: swallowed.signal });
  setTimeout(() => swallowed.abort(), 100); // the click comes at once, or not at all
}
