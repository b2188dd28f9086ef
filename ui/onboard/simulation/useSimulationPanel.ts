import { create } from 'zustand';
import { pressTool } from '../../core/session/chartPanels';

/** Whether the sailor has opened the demonstrations panel with a button. During a demonstration the panel is shown anyway. */
export const useSimulationPanel = create<{ isOpen: boolean }>()(() => ({ isOpen: false }));

export const toggleSimulationPanel = () => useSimulationPanel.setState({ isOpen: pressTool('simulations') });
