import { useEffect, useEffectEvent } from 'react';

const CLEARED = 'chart-cleared';

/** Whether the chart was cleared since the page was loaded. */
let wasCleared = false;

/** Folds all panels and closes dialogs and popups, so that something urgent on the chart is seen. */
export function clearChart() {
  wasCleared = true;
  document.dispatchEvent(new Event(CLEARED));
}

/**
 * Whether the chart was cleared and the user hasn't pressed anything since the page was loaded. Panels that open by themselves
 * stay folded then.
 */
export const staysClear = () => wasCleared && !navigator.userActivation.hasBeenActive;

/** Calls `close` when the chart is cleared: for what covers the chart or takes some of its height. */
export function useWhenCleared(close: () => void) {
  const onCleared = useEffectEvent(close);
  useEffect(() => {
    if (staysClear()) onCleared();
    document.addEventListener(CLEARED, onCleared);
    return () => document.removeEventListener(CLEARED, onCleared);
  }, []);
}
