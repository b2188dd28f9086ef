import { useEffect, useEffectEvent } from 'react';

/** What Escape can end, the newest last. One list for the window, because each Escape ends only one thing. */
const activeTools: object[] = [];

/**
 * Ends a chart tool, popup or menu with Escape. Each press ends one thing: first what has the focus, then the newest of
 * these, and the open panel last. Every handler that ends something calls `preventDefault`, so that the next ones ignore
 * the press.
 */
export function useEscape(isInUse: boolean, end: () => void) {
  const onEscape = useEffectEvent((event: KeyboardEvent) => {
    // Fields and dialogs use Escape themselves.
    const isUsedElsewhere =
      event.target instanceof HTMLInputElement ||
      (event.target instanceof Element && event.target.closest('[aria-modal=true]'));
    if (event.defaultPrevented || isUsedElsewhere) return;
    event.preventDefault();
    end();
  });
  useEffect(() => {
    if (!isInUse) return;
    const tool = {};
    activeTools.push(tool);
    const onKey = (event: KeyboardEvent) => {
      if (event.key === 'Escape' && activeTools.at(-1) === tool) onEscape(event);
    };
    document.addEventListener('keydown', onKey);
    return () => {
      activeTools.splice(activeTools.indexOf(tool), 1);
      document.removeEventListener('keydown', onKey);
    };
  }, [isInUse]);
}
