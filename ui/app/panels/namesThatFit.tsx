import { createContext, useCallback, useState } from 'react';

/** Which panels show their name beside their icon in the row of panel heads: all, only the open one, or none. */
export type Names = 'all' | 'open' | 'none';

const NAMES: readonly Names[] = ['all', 'open', 'none'];

export const NamesShown = createContext<Names>('all');

/** Finds how many names fit into one line. If even the icons alone don't, they wrap. */
function namesIn(row: HTMLElement): Names {
  const isOneLine = () => {
    const tops = [...row.querySelectorAll<HTMLElement>(':scope > [data-head]')].map((head) => head.offsetTop);
    return new Set(tops).size <= 1;
  };
  const fitting = NAMES.find((names) => {
    row.dataset.names = names;
    return isOneLine();
  });
  return fitting ?? 'none';
}

/**
 * Returns which names fit into the row of panel heads, and the ref callback of that row. Measures again when a head changes.
 */
export function useNamesThatFit() {
  const [names, setNames] = useState<Names>('all');
  const row = useCallback((element: HTMLElement | null) => {
    const room = element?.parentElement;
    if (!element || !room) return;
    const sizeObserver = new ResizeObserver(() => {
      setNames(namesIn(element));
      // The style sheet places the open panel below this height.
      room.style.setProperty('--below-heads', `${element.offsetTop + element.offsetHeight}px`);
    });
    const observeHeads = () => {
      for (const head of element.querySelectorAll(':scope > [data-head]')) sizeObserver.observe(head);
    };
    const headsObserver = new MutationObserver(observeHeads);
    headsObserver.observe(element, { childList: true });
    observeHeads();
    sizeObserver.observe(room);
    return () => {
      sizeObserver.disconnect();
      headsObserver.disconnect();
    };
  }, []);
  return { row, names };
}
