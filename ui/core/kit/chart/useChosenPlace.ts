import { type KeyboardEvent, type PointerEvent, useState } from 'react';
import { nearestIndex } from './plot';

/**
 * Lets the pointer and the arrow keys select one of the positions along a drawing's x axis. `width` is the drawing's
 * width in the same units. Returns the selected index, or null, and the props of the `svg` element.
 */
export function useChosenPlace(places: readonly number[], width: number) {
  const [chosen, setChosen] = useState<number | null>(null);
  const choosePointed = (event: PointerEvent<SVGSVGElement>) => {
    const box = event.currentTarget.getBoundingClientRect();
    setChosen(nearestIndex(places, ((event.clientX - box.left) / box.width) * width));
  };
  const step = (event: KeyboardEvent) => {
    const direction = { ArrowRight: 1, ArrowLeft: -1 }[event.key];
    if (!direction) return;
    event.preventDefault();
    setChosen(Math.max(0, Math.min(places.length - 1, (chosen ?? -1) + direction)));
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
