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
  before: Press,
): boolean {
  const isSoonAndNear = at - before.at < DOUBLE_MS && Math.hypot(x - before.x, y - before.y) < NEAR_PX;
  return detail > 1 || (pointerType === 'touch' && isSoonAndNear);
}

/** Target of the first press of a double click. */
let first: { button: Element | null; name: string | null } = { button: null, name: null };
let last: Press = { at: Number.NEGATIVE_INFINITY, x: 0, y: 0 };

/** The second press is meant for the same: a button that has taken its place meanwhile would undo what the first one did. */
function onClick(event: MouseEvent) {
  const button = event.target instanceof Element ? event.target.closest('button') : null;
  const name = button && (button.ariaLabel ?? button.textContent);
  const pointerType = event instanceof PointerEvent ? event.pointerType : '';
  const press = { at: event.timeStamp, x: event.clientX, y: event.clientY };
  const isSecond = isSecondPress({ detail: event.detail, pointerType }, press, last);
  last = press;
  if (!isSecond) first = { button, name };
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
