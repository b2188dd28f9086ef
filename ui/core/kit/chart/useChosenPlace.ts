import { type KeyboardEvent, type PointerEvent, useState } from 'react';
import { nearestIndex } from './plot';

/**
 * Lets the pointer and the arrow keys choose one of the places across a drawing that is `width` units wide. Returns the
 * index, null while none is chosen, and the properties that its `svg` needs.
 */
export function useChosenPlace(places: readonly number[], width: number) {
  const [chosen, setChosen] = useState<number | null>(null);
  const choosePointed = (event: PointerEvent<SVGSVGElement>) => {
    const box = event.currentTarget.getBoundingClientRect();
    setChosen(nearestIndex(places, ((event.clientX - box.left) / box.width) * width));
  };
  const step = (event: KeyboardEvent) => {
    const by = { ArrowRight: 1, ArrowLeft: -1 }[event.key];
    if (!by) return;
    event.preventDefault();
    setChosen(Math.max(0, Math.min(places.length - 1, (chosen ?? -1) + by)));
  };
  const properties = {
    tabIndex: 0,
    onKeyDown: step,
    onPointerMove: choosePointed,
    onPointerDown: choosePointed,
    onPointerLeave: () => setChosen(null),
  };
  return [chosen, properties] as const;
}
