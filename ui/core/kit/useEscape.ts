import { useEffect, useEffectEvent } from 'react';

/**
 * Escape ends a tool. One Escape ends one thing, the innermost first: whoever has ended something calls `preventDefault`,
 * the tools come after what has the keyboard, and the open panel comes last.
 */
export function useEscape(isInUse: boolean, end: () => void) {
  const onEscape = useEffectEvent((event: KeyboardEvent) => {
    const isTyping = event.target instanceof HTMLInputElement; // there Escape ends the typing
    if (event.key !== 'Escape' || event.defaultPrevented || isTyping) return;
    event.preventDefault();
    end();
  });
  useEffect(() => {
    if (!isInUse) return;
    document.addEventListener('keydown', onEscape);
    return () => document.removeEventListener('keydown', onEscape);
  }, [isInUse]);
}
