import { create } from 'zustand';
import { pressTool } from '../../core/session/chartPanels';

/** State of the demonstrations panel: `isOpen` after a press on one of its buttons. A running demonstration shows the panel too. */
export const useSimulationPanel = create<{ isOpen: boolean }>()(() => ({ isOpen: false }));

export const toggleSimulationPanel = () => useSimulationPanel.setState({ isOpen: pressTool('simulations') });
