import { type RefObject, useLayoutEffect } from 'react';

function scrolledBox(element: HTMLElement | null): HTMLElement | null {
  for (let box = element?.parentElement; box; box = box.parentElement)
    if (/auto|scroll/.test(getComputedStyle(box).overflowY)) return box;
  return null;
}

/** Shows a view scrolled to where it was left. `keep` gets the place, in pixels, when the view goes. */
export function useKeptScroll(ref: RefObject<HTMLElement | null>, top: number, keep?: (top: number) => void) {
  // biome-ignore lint/correctness/useExhaustiveDependencies: only when the view comes and goes
  useLayoutEffect(() => {
    const box = scrolledBox(ref.current);
    if (!box) return;
    box.scrollTop = top;
    let now = top;
    const follow = () => {
      now = box.scrollTop;
    };
    box.addEventListener('scroll', follow, { passive: true });
    return () => {
      box.removeEventListener('scroll', follow);
      keep?.(now);
    };
  }, []);
}
