import { create } from 'zustand';
import { pressTool } from '../../core/session/chartPanels';

/** Whether a button has opened the demonstrations panel. The panel is also shown while a demonstration runs. */
export const useSimulationPanel = create<{ isOpen: boolean }>()(() => ({ isOpen: false }));

export const toggleSimulationPanel = () => useSimulationPanel.setState({ isOpen: pressTool('simulations') });
