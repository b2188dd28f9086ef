import {
  type KeyboardEvent,
  type MouseEvent,
  type PointerEvent,
  type SyntheticEvent,
  useEffect,
} from 'react';
import type { DscNature } from './distressSentences';
import { endHold, startHold } from './useVhfDsc';

const isPress = ({ key }: KeyboardEvent) => key === 'Enter' || key === ' ';

/**
 * What makes a button one to hold, by finger, mouse or key. Such a button is never disabled: it would not hear that it
 * is let go. It keeps the finger, also when one of them moves: a boat rolls, and an alarm pushes everything down.
 */
export function useHoldToCall(nature: DscNature) {
  useEffect(() => () => endHold(), []);
  const end = ({ timeStamp }: SyntheticEvent) => endHold(timeStamp);
  return {
    onPointerDown({ button, timeStamp, currentTarget, pointerId }: PointerEvent) {
      if (button !== 0) return;
      currentTarget.setPointerCapture(pointerId);
      startHold(nature, timeStamp);
    },
    onPointerUp: end,
    onPointerCancel: end,
    onLostPointerCapture: end,
    onKeyDown: (event: KeyboardEvent) =>
      isPress(event) && !event.repeat && startHold(nature, event.timeStamp),
    onKeyUp: end,
    onBlur: end,
    // A long touch would open the browser's menu, and end the hold.
    onContextMenu: (event: MouseEvent) => event.preventDefault(),
  };
}
