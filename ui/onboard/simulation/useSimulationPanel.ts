import { create } from 'zustand';
import { pressTool } from '../../core/session/chartPanels';

/** Whether the panel with the demonstrations was opened by one of its buttons. */
export const useSimulationPanel = create<{ isOpen: boolean }>()(() => ({ isOpen: false }));

export const toggleSimulationPanel = () => useSimulationPanel.setState({ isOpen: pressTool('simulations') });
