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
 * Event handlers for a button that makes a distress call when it is held by finger, mouse or key. Never disable such a
 * button: it would miss its release. It captures the pointer, because a finger slips when the boat rolls, and the
 * button itself moves when an alarm's strip appears.
 */
export function useHoldToCall(nature: DscNature) {
  useEffect(() => () => endHold(), []);
  const end = ({ timeStamp }: SyntheticEvent) => endHold(timeStamp);
  const isKeyPress = useRef(false);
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
      if (isPress(event)) isKeyPress.current = true;
      if (isPress(event) && !event.repeat) startHold(nature, event.timeStamp);
    },
    onKeyUp(event: KeyboardEvent) {
      end(event);
      // Runs after the click event that the key triggers.
      setTimeout(() => {
        isKeyPress.current = false;
      });
    },
    // A screen reader sends only a click. It is handled as a short press, which announces how to make a call or why
    // none can be made.
    onClick({ detail, timeStamp }: MouseEvent) {
      if (detail > 0 || isKeyPress.current || useVhfDsc.getState().hold !== null) return;
      startHold(nature, timeStamp);
      endHold(timeStamp);
    },
    onBlur(event: SyntheticEvent) {
      end(event);
      isKeyPress.current = false;
    },
    // Otherwise a long touch opens the browser's context menu, which ends the hold.
    onContextMenu: (event: MouseEvent) => event.preventDefault(),
  };
}
