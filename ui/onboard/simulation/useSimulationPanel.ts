import { create } from 'zustand';
import { pressTool } from '../../core/session/chartPanels';

/** Whether the sailor has the panel with the demonstrations in use. */
export const useSimulationPanel = create<{ isOpen: boolean }>()(() => ({ isOpen: false }));

export const toggleSimulationPanel = () => useSimulationPanel.setState({ isOpen: pressTool('simulations') });
