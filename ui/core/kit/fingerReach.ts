import { drawnElements } from './drawnElements';

const CONTROLS =
  'button:not(:disabled), a[href], input:not(:disabled), summary, label, [role=tab], [role=option], .leaflet-marker-icon[role=button]';
/** What a finger surely meets. */
const FINGER_PX = 44;

/** How far a point lies from a control; infinite beyond a finger's width round its middle. */
export function awayFrom(
  { left, top, right, bottom }: Omit<DOMRectReadOnly, 'toJSON'>,
  x: number,
  y: number,
) {
  const beside = (from: number, to: number, at: number) => {
    const isNear = Math.abs(at - (from + to) / 2) <= Math.max(FINGER_PX, to - from) / 2;
    return isNear ? Math.max(from - at, at - to, 0) : Number.POSITIVE_INFINITY;
  };
  return Math.hypot(beside(left, right, x), beside(top, bottom, y));
}

const inside = (from: number, to: number, at: number) => Math.max(from + 1, Math.min(to - 1, at));

/** The control that a finger meant which came down beside it. */
function controlNear(x: number, y: number): HTMLElement | null {
  const near = drawnElements(document, CONTROLS)
    .map((control) => ({ control, box: control.getBoundingClientRect() }))
    .map(({ control, box }) => ({ control, box, away: awayFrom(box, x, y) }))
    .filter(({ away }) => away < FINGER_PX)
    .sort((a, b) => a.away - b.away)
    .find(({ control, box }) => {
      const top = document.elementFromPoint(inside(box.left, box.right, x), inside(box.top, box.bottom, y));
      return control.contains(top); // nothing lies over it
    });
  return near?.control instanceof HTMLElement ? near.control : null;
}

function onClick(event: MouseEvent) {
  const { target, clientX, clientY } = event;
  if (!(event instanceof PointerEvent) || event.pointerType !== 'touch' || !event.isTrusted) return;
  if (
    !(target instanceof Element) ||
    target.closest(`${CONTROLS}, [role=slider], canvas.leaflet-interactive`)
  )
    return;
  const control = controlNear(clientX, clientY);
  if (!control) return;
  event.preventDefault();
  event.stopImmediatePropagation();
  control.focus({ preventScroll: true });
  control.click();
}

/** Whatever can be pressed answers a finger on 44 × 44 px, also where less is drawn. Returns the clean-up. */
export function widenForFingers(): () => void {
  addEventListener('click', onClick, true);
  return () => removeEventListener('click', onClick, true);
}
