import { create } from 'zustand';
import type { Place } from '../../core/kit/freePlace';
import { BESIDE_BUTTONS, isPanelOpen, putPanel } from '../../core/session/chartPanels';

export const DISCOVERY_PANEL = 'discovery';

interface Discovery {
  isOpen: boolean;
  /** Where its panel opens. */
  place: Place;
}

/**
 * Whether the discovery assistant, which explains the program, is open. While its panel is folded it stays open and keeps its
 * conversation.
 */
export const useDiscovery = create<Discovery>()(() => ({ isOpen: false, place: BESIDE_BUTTONS }));

export const moveDiscovery = (place: Place) => useDiscovery.setState({ place });

/** Closes the assistant, which also clears its conversation. */
export const closeDiscovery = () => useDiscovery.setState({ isOpen: false, place: BESIDE_BUTTONS });

/** Handles a press on the assistant's button: opens or closes the assistant, or unfolds its panel. */
export function pressDiscovery() {
  const { isOpen, place } = useDiscovery.getState();
  if (!isOpen) useDiscovery.setState({ isOpen: true });
  else if (isPanelOpen(DISCOVERY_PANEL)) closeDiscovery();
  else putPanel(DISCOVERY_PANEL, place);
}
