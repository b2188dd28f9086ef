import { drawnElements } from './drawnElements';

/** Makes small controls easy to hit with a finger: a tap close beside one counts as a click on it. */

const CONTROLS =
  'button:not(:disabled), a[href], input:not(:disabled), summary, label, [role=tab], [role=option], .leaflet-marker-icon[role=button]';
/** Texts that a tap explains. A tap beside one is meant for it, not for a control farther off. */
const EXPLAINED = '[data-explained]';
/** Minimum size of a touch target that a finger hits reliably. */
const FINGER_PX = 44;

/** The distance from a point to a control in px; infinite outside the control's touch target. */
export function touchDistance(
  { left, top, right, bottom }: Omit<DOMRectReadOnly, 'toJSON'>,
  x: number,
  y: number,
) {
  const distanceAlong = (from: number, to: number, position: number) => {
    const isInTarget = Math.abs(position - (from + to) / 2) <= Math.max(FINGER_PX, to - from) / 2;
    return isInTarget ? Math.max(from - position, position - to, 0) : Number.POSITIVE_INFINITY;
  };
  return Math.hypot(distanceAlong(left, right, x), distanceAlong(top, bottom, y));
}

const clampInside = (from: number, to: number, position: number) =>
  Math.max(from + 1, Math.min(to - 1, position));

/** The nearest uncovered control or explained text whose touch target contains the point. */
function controlNear(x: number, y: number): HTMLElement | null {
  const nearest = drawnElements(document, `${CONTROLS}, ${EXPLAINED}`)
    .map((control) => ({ control, box: control.getBoundingClientRect() }))
    .map(({ control, box }) => ({ control, box, distancePx: touchDistance(box, x, y) }))
    .filter(({ distancePx }) => distancePx < FINGER_PX)
    .sort((a, b) => a.distancePx - b.distancePx)
    .find(({ control, box }) => {
      const insideX = clampInside(box.left, box.right, x);
      const insideY = clampInside(box.top, box.bottom, y);
      return control.contains(document.elementFromPoint(insideX, insideY));
    });
  return nearest?.control instanceof HTMLElement ? nearest.control : null;
}

/** Turns a tap beside a small control or an explained text into a click on it. */
function onClick(event: MouseEvent) {
  const { target, clientX, clientY } = event;
  if (!(event instanceof PointerEvent) || event.pointerType !== 'touch' || !event.isTrusted) return;
  if (
    !(target instanceof Element) ||
    target.closest(`${CONTROLS}, ${EXPLAINED}, [role=slider], canvas.leaflet-interactive`)
  )
    return;
  const control = controlNear(clientX, clientY);
  if (!control) return;
  event.preventDefault();
  event.stopImmediatePropagation();
  control.focus({ preventScroll: true });
  if (control.matches(EXPLAINED))
    control.dispatchEvent(new PointerEvent('click', { bubbles: true, pointerType: 'touch' }));
  else control.click();
}

/** Gives every control a touch target of at least 44 × 44 px, also where it is drawn smaller. Returns the clean-up. */
export function widenForFingers(): () => void {
  addEventListener('click', onClick, true);
  return () => removeEventListener('click', onClick, true);
}
