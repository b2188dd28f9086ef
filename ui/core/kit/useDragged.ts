import { type PointerEvent, useRef, useState } from 'react';

export interface Place {
  x: number;
  y: number;
}

export type Dragged = ReturnType<typeof useDragged>;

/** A press that moves less is a click. */
const CLICK_PX = 3;

/**
 * Lets a panel be dragged by its handle, within the element it floats in. `wasDragged` tells a click on
 * the handle from the end of a drag.
 */
export function useDragged(start: Place) {
  const [place, setPlace] = useState(start);
  const drag = useRef<{ pointer: Place; panel: Place; moved: boolean } | null>(null);
  const lastMoved = useRef(false);

  const handle = {
    onPointerDown(event: PointerEvent<HTMLElement>) {
      if (event.button !== 0) return;
      const onControl = (event.target as Element).closest('button, input, a');
      if (onControl && onControl !== event.currentTarget) return;
      event.currentTarget.setPointerCapture(event.pointerId);
      drag.current = { pointer: { x: event.clientX, y: event.clientY }, panel: place, moved: false };
      lastMoved.current = false;
    },
    onPointerMove(event: PointerEvent<HTMLElement>) {
      const from = drag.current;
      if (!from) return;
      const dx = event.clientX - from.pointer.x;
      const dy = event.clientY - from.pointer.y;
      from.moved ||= Math.abs(dx) > CLICK_PX || Math.abs(dy) > CLICK_PX;
      if (from.moved) setPlace(inside(event.currentTarget, { x: from.panel.x + dx, y: from.panel.y + dy }));
    },
    onPointerUp() {
      lastMoved.current = drag.current?.moved ?? false;
      drag.current = null;
    },
    onPointerCancel() {
      drag.current = null;
    },
  };
  return { place, setPlace, handle, wasDragged: () => lastMoved.current };
}

/** Keeps enough of a panel in sight to take hold of it again. */
function inside(handle: HTMLElement, { x, y }: Place): Place {
  const room = handle.closest('[data-floats]')?.parentElement;
  if (!room) return { x, y };
  const clamp = (value: number, max: number) => Math.max(0, Math.min(value, Math.max(0, max)));
  return { x: clamp(x, room.clientWidth - 60), y: clamp(y, room.clientHeight - 36) };
}
