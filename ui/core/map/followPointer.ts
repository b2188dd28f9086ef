interface DragHandlers {
  onMove: (event: PointerEvent) => void;
  /** Called with null if the drag was cancelled. */
  onEnd: (event: PointerEvent | null) => void;
}

/** Tracks a drag from its `pointerdown` event until the pointer is released, also outside the element. */
export function followPointer(
  element: Element,
  press: PointerEvent,
  signal: AbortSignal,
  handlers: DragHandlers,
) {
  const { pointerId } = press;
  const ended = new AbortController();
  const end = (event: PointerEvent | null) => {
    if (ended.signal.aborted) return;
    ended.abort();
    handlers.onEnd(event);
  };
  const on = (type: string, listener: (event: PointerEvent) => void) =>
    element.addEventListener(
      type,
      (event) => {
        if ((event as PointerEvent).pointerId === pointerId) listener(event as PointerEvent);
      },
      { signal: ended.signal },
    );
  element.setPointerCapture(pointerId);
  on('pointermove', handlers.onMove);
  on('pointerup', end);
  on('pointercancel', () => end(null));
  signal.addEventListener('abort', () => end(null), { signal: ended.signal });
}

/** Suppresses the click that browsers fire when the pointer is released at the end of a drag. */
export function swallowClick(element: Element) {
  const ended = new AbortController();
  const onClick = (event: Event) => {
    event.stopPropagation();
    ended.abort();
  };
  element.addEventListener('click', onClick, { capture: true, signal: ended.signal });
  setTimeout(() => ended.abort(), 100); // browsers fire the click immediately, if at all
}
