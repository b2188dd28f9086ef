import { create } from 'zustand';
import { showTab } from '../../core/session/useSidebar';

/** The id of the selected ocean zone: null after it was closed, undefined before the first selection. */
export const useZoneChoice = create<{ id: string | null | undefined }>()(() => ({ id: undefined }));

/** Selects a zone and opens the sidebar's tab with its climate. */
export function chooseZone(id: string) {
  useZoneChoice.setState({ id });
  showTab('zone');
}

export const closeZone = () => useZoneChoice.setState({ id: null });
