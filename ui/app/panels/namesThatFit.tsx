import { createContext, useCallback, useState } from 'react';

/** Whose names the heads show: those of all, of the open one, or none, where all of them are icons. */
export type Names = 'all' | 'open' | 'none';

const NAMES: readonly Names[] = ['all', 'open', 'none'];

export const NamesShown = createContext<Names>('all');

/** As many names as fit into one line. Only a row of icons that is too long takes a second one. */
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

/** `row` is the ref of the heads' row. It measures whenever a head comes, goes or changes its width. */
export function useNamesThatFit() {
  const [names, setNames] = useState<Names>('all');
  const row = useCallback((element: HTMLElement | null) => {
    const room = element?.parentElement;
    if (!element || !room) return;
    const sizes = new ResizeObserver(() => {
      setNames(namesIn(element));
      room.style.setProperty('--below-heads', `${element.offsetTop + element.offsetHeight}px`);
    });
    const observeHeads = () => {
      for (const head of element.querySelectorAll(':scope > [data-head]')) sizes.observe(head);
    };
    const heads = new MutationObserver(observeHeads);
    heads.observe(element, { childList: true });
    observeHeads();
    sizes.observe(room);
    return () => {
      sizes.disconnect();
      heads.disconnect();
    };
  }, []);
  return { row, names };
}
