/**
 * Makes double clicks harmless. Many people double-click on buttons out of habit, and the second click would undo the
 * first one, or hit whatever has appeared under the pointer since.
 */

interface Press {
  timeMs: number;
  x: number;
  y: number;
}

/** Maximum time between the presses of a double click. Reading a changed button and deciding takes longer. */
const DOUBLE_CLICK_MS = 700;
const NEAR_PX = 25;

const isSoonAndNear = (press: Press, previous: Press) =>
  press.timeMs - previous.timeMs < DOUBLE_CLICK_MS &&
  Math.hypot(press.x - previous.x, press.y - previous.y) < NEAR_PX;

/**
 * Whether a click is the second of a double click. `detail` is the browser's own count, which misses the slower double
 * taps of a finger.
 */
export function isSecondPress(
  { detail, pointerType }: { detail: number; pointerType: string },
  press: Press,
  first: Press,
): boolean {
  return detail === 2 || ((detail > 2 || pointerType === 'touch') && isSoonAndNear(press, first));
}

/** Buttons that a second click would close or switch off again. */
const TOGGLES = '[aria-expanded], [aria-pressed]';

/**
 * Returns a click listener that drops the second click of a double click on a toggle, and on a button that has
 * meanwhile replaced the first one.
 */
function dropSecondClicks() {
  const noPress: Press = { timeMs: Number.NEGATIVE_INFINITY, x: 0, y: 0 };
  /**
   * The last click that wasn't a second press. In a series of fast clicks the time is measured from it, so they aren't all
   * dropped.
   */
  let first: { press: Press; button: Element | null; name: string | null } = {
    press: noPress,
    button: null,
    name: null,
  };
  return (event: MouseEvent) => {
    const button = event.target instanceof Element ? event.target.closest('button') : null;
    const name = button && (button.ariaLabel ?? button.textContent);
    const pointerType = event instanceof PointerEvent ? event.pointerType : '';
    const press = { timeMs: event.timeStamp, x: event.clientX, y: event.clientY };
    if (!isSecondPress({ detail: event.detail, pointerType }, press, first.press)) {
      first = { press, button, name };
      return;
    }
    // A button whose `aria-label` has changed now does the opposite. If only its text has changed, that can be a value which
    // each press increases.
    const isOtherAction = name !== first.name && (button !== first.button || !!button?.ariaLabel);
    if (isOtherAction || button?.matches(TOGGLES)) event.stopImmediatePropagation();
  };
}

type Box = Pick<DOMRectReadOnly, 'left' | 'top' | 'right' | 'bottom'>;

/**
 * Whether a press hits a button only because the button has moved under the pointer since the previous press. `boxBefore` is
 * the button's box at that press; undefined if there was no such button yet.
 */
export function isUnderSecondPress(press: Press, previous: Press, boxBefore: Box | undefined): boolean {
  const { x, y } = press;
  const wasThere =
    boxBefore && x >= boxBefore.left && x <= boxBefore.right && y >= boxBefore.top && y <= boxBefore.bottom;
  return isSoonAndNear(press, previous) && !wasThere;
}

/**
 * Returns a pointerdown listener for vital buttons, which act before there is a click: drops a press on a button that has just
 * moved under the pointer. Never drops two in a row.
 */
function dropAccidentalPresses() {
  let previous: { press: Press; boxes: Map<Element, Box> } | null = null;
  return (event: PointerEvent) => {
    const button = event.target instanceof Element ? event.target.closest('button[data-vital]') : null;
    const press = { timeMs: event.timeStamp, x: event.clientX, y: event.clientY };
    if (button && previous && isUnderSecondPress(press, previous.press, previous.boxes.get(button))) {
      previous = null;
      event.stopImmediatePropagation();
      return;
    }
    const buttons = [...document.querySelectorAll('button[data-vital]')];
    previous = { press, boxes: new Map(buttons.map((each) => [each, each.getBoundingClientRect()])) };
  };
}

/** Ignores accidental second clicks in the whole window. Returns the clean-up. */
export function guardDoubleClicks(): () => void {
  const onClick = dropSecondClicks();
  const onPointerDown = dropAccidentalPresses();
  const clickEvents = ['click', 'dblclick'] as const;
  for (const event of clickEvents) addEventListener(event, onClick, true);
  addEventListener('pointerdown', onPointerDown, true);
  return () => {
    for (const event of clickEvents) removeEventListener(event, onClick, true);
    removeEventListener('pointerdown', onPointerDown, true);
  };
}
