import { type PointerEvent as ReactPointerEvent, useCallback, useLayoutEffect, useRef } from 'react';
import { boxIn, notifyMove, roomForPanels, useChartRoom } from './chartRoom';
import { GAP_PX, type Place, placeInside, USEFUL_PX } from './freePlace';

/** Drag threshold: a press that moves less is a click. */
const CLICK_PX = 3;

/**
 * Drags something until the pointer is released. `onMove` gets its new place, `onEnd` whether it moved at all. The listeners
 * are on the window, so the drag continues if the pressed element is re-rendered.
 */
export function startDrag(
  { clientX, clientY, pointerId }: ReactPointerEvent,
  start: Place,
  onMove: (place: Place) => void,
  onEnd?: (hasMoved: boolean) => void,
) {
  let hasMoved = false;
  const move = (event: PointerEvent) => {
    if (event.pointerId !== pointerId) return;
    const dx = event.clientX - clientX;
    const dy = event.clientY - clientY;
    hasMoved ||= Math.hypot(dx, dy) > CLICK_PX;
    if (hasMoved) onMove({ x: start.x + dx, y: start.y + dy });
  };
  const end = (event: PointerEvent) => {
    if (event.pointerId !== pointerId) return;
    window.removeEventListener('pointermove', move);
    window.removeEventListener('pointerup', end);
    window.removeEventListener('pointercancel', end);
    onEnd?.(hasMoved);
    notifyMove();
  };
  window.addEventListener('pointermove', move);
  window.addEventListener('pointerup', end);
  window.addEventListener('pointercancel', end);
}

/**
 * Lets the user drag an element over the chart, and keeps it inside the chart when either is resized.
 * `ref` goes onto the element, `handle` onto the part by which it is dragged. Without a place the style sheet positions
 * it. At least `minPx` of its height stay visible.
 */
export function useFloating<Element extends HTMLElement>(
  place: Place | null,
  onDrag: (place: Place) => void,
  minPx = USEFUL_PX,
) {
  const room = useChartRoom((s) => s.room);
  const ref = useRef<Element>(null);
  const { x, y } = place ?? {};
  useLayoutEffect(() => {
    const element = ref.current;
    if (!room || !element || x === undefined || y === undefined) return;
    const position = () => {
      element.style.removeProperty('--free-height');
      const { width, height } = boxIn(room, element);
      const free = roomForPanels(room);
      const inside = placeInside({ x, y, width, height }, free, minPx);
      element.style.left = `${inside.x}px`;
      element.style.top = `${inside.y}px`;
      const heightPx = Math.max(
        free.height - GAP_PX - inside.y,
        Math.min(USEFUL_PX, room.clientHeight - GAP_PX - inside.y),
      );
      element.style.setProperty('--free-height', `${heightPx}px`);
      notifyMove();
    };
    position();
    const observer = new ResizeObserver(position);
    observer.observe(room);
    observer.observe(element);
    return () => {
      observer.disconnect();
      element.style.left = '';
      element.style.top = '';
      element.style.removeProperty('--free-height');
      notifyMove();
    };
  }, [room, x, y, minPx]);
  const onPointerDown = useCallback(
    (event: ReactPointerEvent) => {
      const isControl = (event.target as HTMLElement).closest('button, input, a');
      if (event.button !== 0 || isControl || !room || !ref.current) return;
      startDrag(event, boxIn(room, ref.current), onDrag);
    },
    [room, onDrag],
  );
  return { ref, handle: { onPointerDown } };
}
