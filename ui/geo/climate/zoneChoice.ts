import { create } from 'zustand';
import { showTab } from '../../core/session/useSidebar';

/** The ocean zone whose climate is shown; null for none, and undefined until the sailor has chosen or closed one. */
export const useZoneChoice = create<{ id: string | null | undefined }>()(() => ({ id: undefined }));

export function chooseZone(id: string) {
  useZoneChoice.setState({ id });
  showTab('zone');
}

export const closeZone = () => useZoneChoice.setState({ id: null });
