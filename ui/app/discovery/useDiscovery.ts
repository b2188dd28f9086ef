import { create } from 'zustand';
import type { Place } from '../../core/kit/freePlace';
import { BESIDE_BUTTONS, isPanelOpen, putPanel } from '../../core/session/chartPanels';

export const DISCOVERY_PANEL = 'discovery';

interface Discovery {
  isOpen: boolean;
  /** Where it was dragged to; null until then. */
  at: Place | null;
}

/** The window of the discovery assistant. Folded, it is still open: it keeps its conversation. */
export const useDiscovery = create<Discovery>()(() => ({ isOpen: false, at: null }));

export const moveDiscovery = (at: Place) => useDiscovery.setState({ at });

/** Its conversation ends with it. */
export const closeDiscovery = () => useDiscovery.setState({ isOpen: false, at: null });

export function pressDiscovery() {
  const { isOpen, at } = useDiscovery.getState();
  if (!isOpen) useDiscovery.setState({ isOpen: true });
  else if (isPanelOpen(DISCOVERY_PANEL)) closeDiscovery();
  else putPanel(DISCOVERY_PANEL, at ?? BESIDE_BUTTONS);
}
