import { create } from 'zustand';
import type { LatLng } from '../../../common/sphere';
import { collectTyped, takeTyped } from '../kit/typeAhead';

interface SearchDialogStore {
  isOpen: boolean;
  /** Number of times that it was opened. Each time its field is new and empty. */
  openings: number;
  /** Whether the chosen place is added to the active route, instead of shown. */
  isForRoute: boolean;
  /** Whether the sailor was asked for a harbour. Harbours are then listed first. */
  isForHarbour: boolean;
  /** The harbour or town that the sailor has last chosen to see, in a new record each time: subscribe to react to the choice. */
  found: LatLng | null;
}

/** The dialog that finds harbours and everything else on board by name. Any view can open it. */
export const useSearchDialog = create<SearchDialogStore>()(() => ({
  isOpen: false,
  openings: 0,
  isForRoute: false,
  isForHarbour: false,
  found: null,
}));

export function openSearch({ isForRoute = false, isForHarbour = false } = {}) {
  if (useSearchDialog.getState().isOpen) return;
  collectTyped(); // keeps the keys that are pressed until the dialog has loaded
  useSearchDialog.setState(({ openings }) => ({
    isOpen: true,
    openings: openings + 1,
    isForRoute,
    isForHarbour: isForHarbour || isForRoute,
  }));
}

/** Lets Ctrl+K open the search, also before its button and dialog have loaded. Returns the clean-up. */
export function openSearchByKey(): () => void {
  const onKeyDown = (event: KeyboardEvent) => {
    const isShortcut = (event.ctrlKey || event.metaKey) && !event.shiftKey && event.key.toLowerCase() === 'k';
    if (!isShortcut) return;
    event.preventDefault(); // the browser's own search
    openSearch();
  };
  addEventListener('keydown', onKeyDown);
  return () => removeEventListener('keydown', onKeyDown);
}

export function closeSearch() {
  takeTyped(); // drops the keys that were pressed before the dialog had loaded
  useSearchDialog.setState({ isOpen: false });
}
