import { useEffect, useEffectEvent } from 'react';

/** What an Escape can end now, the newest last. */
const inUse: object[] = [];

/**
 * Escape ends a tool. One Escape ends one thing, the innermost first: whoever has ended something calls `preventDefault`,
 * the tools come after what has the keyboard, the newest of them first, and the open panel comes last.
 */
export function useEscape(isInUse: boolean, end: () => void) {
  const onEscape = useEffectEvent((event: KeyboardEvent) => {
    // In a field Escape ends the typing, in a dialog the dialog.
    const isElsewhere =
      event.target instanceof HTMLInputElement ||
      (event.target instanceof Element && event.target.closest('[aria-modal=true]'));
    if (event.defaultPrevented || isElsewhere) return;
    event.preventDefault();
    end();
  });
  useEffect(() => {
    if (!isInUse) return;
    const own = {};
    inUse.push(own);
    const onKey = (event: KeyboardEvent) => event.key === 'Escape' && inUse.at(-1) === own && onEscape(event);
    document.addEventListener('keydown', onKey);
    return () => {
      inUse.splice(inUse.indexOf(own), 1);
      document.removeEventListener('keydown', onKey);
    };
  }, [isInUse]);
}
