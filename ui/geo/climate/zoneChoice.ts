import { create } from 'zustand';
import { showTab } from '../../core/session/useSidebar';

/** The id of the ocean zone that the sailor has selected; null if none is. */
export const useZoneChoice = create<{ id: string | null }>()(() => ({ id: null }));
export const useChosenZoneId = () => useZoneChoice((s) => s.id);

/** Selects a zone and opens the sidebar's tab with its climate. */
export function chooseZone(id: string) {
  useZoneChoice.setState({ id });
  showTab('zone');
}

export const closeZone = () => useZoneChoice.setState({ id: null });
