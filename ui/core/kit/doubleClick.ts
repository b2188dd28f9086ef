interface Press {
  at: number;
  x: number;
  y: number;
}

/** Time in which a press still counts as part of a double click: nobody reads so fast what a button has become. */
const DOUBLE_MS = 700;
const NEAR_PX = 25;

/** A browser counts two taps of a finger as a double click only when they come faster than a hasty thumb. */
export function isSecondPress(
  { detail, pointerType }: { detail: number; pointerType: string },
  { at, x, y }: Press,
  first: Press,
): boolean {
  const isSoonAndNear = at - first.at < DOUBLE_MS && Math.hypot(x - first.x, y - first.y) < NEAR_PX;
  return detail === 2 || ((detail > 2 || pointerType === 'touch') && isSoonAndNear);
}

/** The first press of a double click, and its target. The wait counts from it: who taps on and on is heard. */
let first: Press & { button: Element | null; name: string | null } = {
  at: Number.NEGATIVE_INFINITY,
  x: 0,
  y: 0,
  button: null,
  name: null,
};

/** The second press is meant for the same: a button that has taken its place meanwhile would undo what the first one did. */
function onClick(event: MouseEvent) {
  const button = event.target instanceof Element ? event.target.closest('button') : null;
  const name = button && (button.ariaLabel ?? button.textContent);
  const pointerType = event instanceof PointerEvent ? event.pointerType : '';
  const press = { at: event.timeStamp, x: event.clientX, y: event.clientY };
  const isSecond = isSecondPress({ detail: event.detail, pointerType }, press, first);
  if (!isSecond) first = { ...press, button, name };
  else if (button !== first.button && name !== first.name) event.stopImmediatePropagation();
}

/** Returns the clean-up. */
export function heedDoubleClicks(): () => void {
  const events = ['click', 'dblclick'] as const;
  for (const event of events) addEventListener(event, onClick, true);
  return () => {
    for (const event of events) removeEventListener(event, onClick, true);
  };
}
