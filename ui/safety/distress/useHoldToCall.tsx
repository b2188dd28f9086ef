import {
  type KeyboardEvent,
  type MouseEvent,
  type PointerEvent,
  type SyntheticEvent,
  useEffect,
  useRef,
} from 'react';
import type { DscNature } from './distressSentences';
import { endHold, startHold, useVhfDsc } from './useVhfDsc';

const isPress = ({ key }: KeyboardEvent) => key === 'Enter' || key === ' ';

/**
 * What makes a button one to hold, by finger, mouse or key. Such a button is never disabled: it would not hear that it
 * is let go. It keeps the finger, also when one of them moves: a boat rolls, and an alarm pushes everything down.
 */
export function useHoldToCall(nature: DscNature) {
  useEffect(() => () => endHold(), []);
  const end = ({ timeStamp }: SyntheticEvent) => endHold(timeStamp);
  const isKey = useRef(false);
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
      if (isPress(event)) isKey.current = true;
      if (isPress(event) && !event.repeat) startHold(nature, event.timeStamp);
    },
    onKeyUp(event: KeyboardEvent) {
      end(event);
      setTimeout(() => (isKey.current = false)); // the key's own click comes before
    },
    // A screen reader's press is a click alone, and as short as can be: it is told so, or why no call can be made.
    onClick({ detail, timeStamp }: MouseEvent) {
      if (detail > 0 || isKey.current || useVhfDsc.getState().hold !== null) return;
      startHold(nature, timeStamp);
      endHold(timeStamp);
    },
    onBlur(event: SyntheticEvent) {
      end(event);
      isKey.current = false;
    },
    // A long touch would open the browser's menu, and end the hold.
    onContextMenu: (event: MouseEvent) => event.preventDefault(),
  };
}
