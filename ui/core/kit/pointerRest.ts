/** Where the pointer was last moved to or pressed, on the screen. */
const last = { x: Number.NaN, y: Number.NaN };

function onPointer({ screenX, screenY }: PointerEvent) {
  last.x = screenX;
  last.y = screenY;
}

/** Follows the pointer for `isPointerResting`. Returns the clean-up. */
export function watchPointer(): () => void {
  addEventListener('pointermove', onPointer, true);
  addEventListener('pointerdown', onPointer, true);
  return () => {
    removeEventListener('pointermove', onPointer, true);
    removeEventListener('pointerdown', onPointer, true);
  };
}

/**
 * Whether the pointer has "entered" an element without having moved, because the element has appeared under it. The browser sends the
 * element a `pointerenter` then too.
 */
export const isPointerResting = ({ screenX, screenY }: Pick<PointerEvent, 'screenX' | 'screenY'>) =>
  screenX === last.x && screenY === last.y;
