import { type RefObject, useLayoutEffect } from 'react';

/** The nearest ancestor that scrolls. */
function scrollContainer(element: HTMLElement | null): HTMLElement | null {
  for (let box = element?.parentElement; box; box = box.parentElement)
    if (/auto|scroll/.test(getComputedStyle(box).overflowY)) return box;
  return null;
}

/**
 * Restores a view's scroll position when it is mounted, or scrolls to the view's own top. `keep` gets the position, in px, when
 * it is unmounted.
 */
export function useKeptScroll(
  ref: RefObject<HTMLElement | null>,
  position: number | 'own top',
  keep?: (top: number) => void,
) {
  // biome-ignore lint/correctness/useExhaustiveDependencies: only when the view is mounted and unmounted
  useLayoutEffect(() => {
    const container = scrollContainer(ref.current);
    const view = ref.current;
    if (!view || !container) return;
    const ownTop = () =>
      container.scrollTop + view.getBoundingClientRect().top - container.getBoundingClientRect().top;
    const top = position === 'own top' ? ownTop() : position;
    container.scrollTop = top;
    let currentTop = top;
    const onScroll = () => {
      currentTop = container.scrollTop;
    };
    container.addEventListener('scroll', onScroll, { passive: true });
    return () => {
      container.removeEventListener('scroll', onScroll);
      keep?.(currentTop);
    };
  }, []);
}
