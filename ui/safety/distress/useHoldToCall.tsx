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
      // The click that the key causes comes first.
      setTimeout(() => {
        isKey.current = false;
      });
    },
    // A screen reader presses with a click alone. That counts as a short press, so that it announces how to call,
    // or why not.
    onClick({ detail, timeStamp }: MouseEvent) {
      if (detail > 0 || isKey.current || useVhfDsc.getState().hold !== null) return;
      startHold(nature, timeStamp);
      endHold(timeStamp);
    },
    onBlur(event: SyntheticEvent) {
      end(event);
      isKey.current = false;
    },
    // Otherwise a long touch opens the browser's context menu, which ends the hold.
    onContextMenu: (event: MouseEvent) => event.preventDefault(),
  };
}
