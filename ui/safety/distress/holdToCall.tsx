import type { KeyboardEvent, MouseEvent, PointerEvent } from 'react';
import type { DscNature } from './distressSentences';
import { endHold, startHold } from './useVhfDsc';

const isPress = ({ key }: KeyboardEvent) => key === 'Enter' || key === ' ';

/** What makes a button one to hold, by finger, mouse or key. */
export const holdToCall = (nature: DscNature) => ({
  onPointerDown: ({ button }: PointerEvent) => button === 0 && startHold(nature),
  onPointerUp: endHold,
  onPointerLeave: endHold,
  onPointerCancel: endHold,
  onKeyDown: (event: KeyboardEvent) => isPress(event) && !event.repeat && startHold(nature),
  onKeyUp: endHold,
  onBlur: endHold,
  // A long touch would open the browser's menu, and end the hold.
  onContextMenu: (event: MouseEvent) => event.preventDefault(),
});
