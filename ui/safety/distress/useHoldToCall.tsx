import {
  type KeyboardEvent,
  type MouseEvent,
  type PointerEvent,
  type SyntheticEvent,
  useEffect,
  useRef,
} from 'react';
import type { DscNature } from './distressSentences';
import { endHold, startHold } from './useVhfDsc';

const isPress = ({ key }: KeyboardEvent) => key === 'Enter' || key === ' ';

/** A key's own click comes at once. */
const KEY_CLICK_MS = 100;

/**
 * What makes a button one to hold, by finger, mouse or key. Such a button is never disabled: it would not hear that it
 * is let go. It keeps the finger, also when one of them moves: a boat rolls, and an alarm pushes everything down.
 */
export function useHoldToCall(nature: DscNature) {
  useEffect(() => () => endHold(), []);
  const end = ({ timeStamp }: SyntheticEvent) => endHold(timeStamp);
  const keyAt = useRef(Number.NEGATIVE_INFINITY);
  return {
    onPointerDown({ button, timeStamp, currentTarget, pointerId }: PointerEvent) {
      if (button !== 0) return;
      currentTarget.setPointerCapture(pointerId);
      startHold(nature, timeStamp);
    },
    onPointerUp: end,
    onPointerCancel: end,
    onLostPointerCapture: end,
    onKeyDown(event: KeyboardEvent) {
      keyAt.current = event.timeStamp;
      if (isPress(event) && !event.repeat) startHold(nature, event.timeStamp);
    },
    onKeyUp(event: KeyboardEvent) {
      keyAt.current = event.timeStamp;
      end(event);
    },
    // A screen reader's press is a click alone, and as short as can be: it is told so, or why no call can be made.
    onClick({ detail, timeStamp }: MouseEvent) {
      if (detail > 0 || timeStamp - keyAt.current < KEY_CLICK_MS) return;
      startHold(nature, timeStamp);
      endHold(timeStamp);
    },
    onBlur: end,
    // A long touch would open the browser's menu, and end the hold.
    onContextMenu: (event: MouseEvent) => event.preventDefault(),
  };
}
