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

/** A second press of what opens or switches on would only close it again. */
const TOGGLES = '[aria-expanded], [aria-pressed]';

/** The second press is meant for the same: a button that has taken its place meanwhile would undo what the first one did. */
function onClick(event: MouseEvent) {
  const button = event.target instanceof Element ? event.target.closest('button') : null;
  const name = button && (button.ariaLabel ?? button.textContent);
  const pointerType = event instanceof PointerEvent ? event.pointerType : '';
  const press = { at: event.timeStamp, x: event.clientX, y: event.clientY };
  const isSecond = isSecondPress({ detail: event.detail, pointerType }, press, first);
  if (!isSecond) {
    first = { ...press, button, name };
    return;
  }
  // An icon with a new name does the opposite now; a text that changes can be the value that is being set.
  const isAnother = name !== first.name && (button !== first.button || !!button?.ariaLabel);
  if (isAnother || button?.matches(TOGGLES)) event.stopImmediatePropagation();
}

type Box = Pick<DOMRectReadOnly, 'left' | 'top' | 'right' | 'bottom'>;

/** Whether a button has come under the pointer since the press before, whose second half then hits it. */
export function isUnderSecondPress({ at, x, y }: Press, before: Press, boxBefore: Box | undefined): boolean {
  const isSoonAndNear = at - before.at < DOUBLE_MS && Math.hypot(x - before.x, y - before.y) < NEAR_PX;
  const wasThere =
    boxBefore && x >= boxBefore.left && x <= boxBefore.right && y >= boxBefore.top && y <= boxBefore.bottom;
  return isSoonAndNear && !wasThere;
}

/** The press before, and where the vital buttons lay: they respond to a press before there is a click. */
let before: { press: Press; boxes: Map<Element, Box> } | null = null;

/** Drops one press at most: a hand that goes on means it. */
function onPointerDown(event: PointerEvent) {
  const button = event.target instanceof Element ? event.target.closest('button[data-vital]') : null;
  const press = { at: event.timeStamp, x: event.clientX, y: event.clientY };
  if (button && before && isUnderSecondPress(press, before.press, before.boxes.get(button))) {
    before = null;
    event.stopImmediatePropagation();
    return;
  }
  const buttons = [...document.querySelectorAll('button[data-vital]')];
  before = { press, boxes: new Map(buttons.map((each) => [each, each.getBoundingClientRect()])) };
}

/** Returns the clean-up. */
export function heedDoubleClicks(): () => void {
  const events = ['click', 'dblclick'] as const;
  for (const event of events) addEventListener(event, onClick, true);
  addEventListener('pointerdown', onPointerDown, true);
  return () => {
    for (const event of events) removeEventListener(event, onClick, true);
    removeEventListener('pointerdown', onPointerDown, true);
  };
}
