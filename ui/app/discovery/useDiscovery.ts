import { create } from 'zustand';
import type { Place } from '../../core/kit/freePlace';
import { BESIDE_BUTTONS, isPanelOpen, putPanel } from '../../core/session/chartPanels';

export const DISCOVERY_PANEL = 'discovery';

interface Discovery {
  isOpen: boolean;
  /** Where the panel was dragged to; null until then. */
  draggedTo: Place | null;
}

/**
 * Whether the discovery assistant, which explains the program, is open. While its panel is folded it stays open and keeps its
 * conversation.
 */
export const useDiscovery = create<Discovery>()(() => ({ isOpen: false, draggedTo: null }));

export const moveDiscovery = (draggedTo: Place) => useDiscovery.setState({ draggedTo });

/** Closes the assistant, which also clears its conversation. */
export const closeDiscovery = () => useDiscovery.setState({ isOpen: false, draggedTo: null });

/** Handles a press on the assistant's button: opens or closes the assistant, or unfolds its panel. */
export function pressDiscovery() {
  const { isOpen, draggedTo } = useDiscovery.getState();
  if (!isOpen) useDiscovery.setState({ isOpen: true });
  else if (isPanelOpen(DISCOVERY_PANEL)) closeDiscovery();
  else putPanel(DISCOVERY_PANEL, draggedTo ?? BESIDE_BUTTONS);
}
